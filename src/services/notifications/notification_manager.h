#pragma once

#include "engine/scene/component.h"
#include "services/notifications/notification_handlers.h"

inline namespace QuillLib {

struct NotificationSaveData : Described {
    bool HasAlreadyAsked = false;
    bool NotificationsEnabled = false;

    static std::shared_ptr<NotificationSaveData> Load();
    void Describe(Fields& fields) override;
};

/// Schedules local notifications, and remembers whether the player has allowed them.
class NotificationManager : public Component {
public:
    static void RunOnStart();

    const QuillLib::NotificationSaveData& NotificationSaveData() const { return *m_saveData; }
    bool HasAlreadyAskedAuthorization() const { return m_saveData->HasAlreadyAsked; }
    bool NotificationsEnabled() const { return m_saveData->NotificationsEnabled; }

    /// The player is asked once: a later request is answered false, and leaves his choice as it is.
    void RequestAuthorization(std::function<void(bool)> callback = nullptr);
    void RefuseAuthorization() { RecordAnswer(false); }

    /// Returns its id. It is for the caller to heed `NotificationsEnabled`.
    std::string ScheduleNotification(DateTime sendTime, const NotificationSendData& data);
    void CancelSingleNotification(const std::string& id) { m_notificationHandler->CancelSingleNotification(id); }
    void CancelAllNotification() { m_notificationHandler->CancelAllNotification(); }

private:
    void OnCreate() override;
    void RecordAnswer(bool allowed);

    std::unique_ptr<INotificationHandler> m_notificationHandler = std::make_unique<AndroidNotificationHandler>();
    std::shared_ptr<QuillLib::NotificationSaveData> m_saveData;
};

} // namespace QuillLib
