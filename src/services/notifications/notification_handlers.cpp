/*
 * Passes notifications to the platform's scheduler, or just makes up an id where there is none.
 * The Android handler describes its single channel on construction, registers it in `Init` and
 * names it in each schedule, so `Init` belongs before the first one. The scheduler's number
 * travels as text.
 */
#include "services/notifications/notification_handlers.h"

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/platform/device.h"

inline namespace QuillLib {

AndroidNotificationHandler::AndroidNotificationHandler() {
    m_channel.Id = "channel_id";
    m_channel.Name = "Default Channel";
    m_channel.Description = "Generic notifications";
}

void AndroidNotificationHandler::Init() {
    LocalNotifications::Get().RegisterChannel(m_channel);
}

std::string AndroidNotificationHandler::ScheduleNotification(DateTime sendTime, const NotificationSendData& data) {
    return std::to_string(LocalNotifications::Get().Schedule(
        {data.title(), data.text(), data.smallIcon, data.largeIcon, sendTime}, m_channel.Id));
}

void AndroidNotificationHandler::CancelSingleNotification(const std::string& id) {
    // An id of 42 was handed out as "42" and is turned back here. Text that is not a number
    // cancels nothing.
    if (const std::optional<int> number = Strings::ParseInt(id))
        LocalNotifications::Get().Cancel(*number);
    else
        Log::Error("Failed to parse notification id {}", id);
}

void AndroidNotificationHandler::CancelAllNotification() {
    LocalNotifications::Get().CancelAll();
}

std::string GenericNotificationHandler::ScheduleNotification(DateTime, const NotificationSendData&) {
    return Device::NewUuid();
}

} // namespace QuillLib
