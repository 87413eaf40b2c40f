/*
 * Creates the notification manager, loads the player's stored answer and hands scheduling to the
 * platform handler. The save record decides whether he may still be asked, and takes his answer.
 * `OnCreate` must run before that answer is read or recorded, as the record pointer is null until
 * then.
 */
#include "services/notifications/notification_manager.h"

#include "core/holder.h"
#include "core/save/save_slot_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"

inline namespace QuillLib {

REGISTER_TYPE(NotificationSaveData);
REGISTER_COMPONENT(NotificationManager, -9000);

std::shared_ptr<NotificationSaveData> NotificationSaveData::Load() {
    return LoadModuleRecord<NotificationSaveData>();
}

void NotificationSaveData::Describe(Fields& fields) {
    fields.Optional("HasAlreadyAsked", HasAlreadyAsked);
    fields.Optional("NotificationsEnabled", NotificationsEnabled);
}

void NotificationManager::RunOnStart() {
    QuillLibCoreShortcuts::InitSingleton(CreateHolder<NotificationManager>("Notification Manager").Get());
}

void NotificationManager::OnCreate() {
    m_saveData = QuillLib::NotificationSaveData::Load();
    m_notificationHandler->Init();
}

void NotificationManager::RequestAuthorization(std::function<void(bool)> callback) {
    if (HasAlreadyAskedAuthorization()) {
        if (callback)
            callback(false);
        return;
    }
    // The lambda keeps `this`, so the manager must outlive a request that is still waiting for its
    // answer.
    m_notificationHandler->RequestAuthorization([this, callback = std::move(callback)](bool allowed) {
        // Recorded first, so that the callback already finds the new choice in the manager.
        RecordAnswer(allowed);
        if (callback)
            callback(allowed);
    });
}

// `RefuseAuthorization` comes here without asking the platform, so a refusal uses up the one
// request as well.
void NotificationManager::RecordAnswer(bool allowed) {
    m_saveData->HasAlreadyAsked = true;
    m_saveData->NotificationsEnabled = allowed;
}

std::string NotificationManager::ScheduleNotification(DateTime sendTime, const NotificationSendData& data) {
    return m_notificationHandler->ScheduleNotification(sendTime, data);
}

} // namespace QuillLib
