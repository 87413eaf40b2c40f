/*
 * Sets out what the notification manager asks of a device, with one handler over the platform's
 * scheduler and one that schedules nothing. A caller passes title, text and optional icons
 * together and gets back an id as text, whose form is up to the handler. Both handlers grant
 * authorization at once, before the request returns.
 */
#pragma once

#include "engine/platform/local_notifications.h"

#include <functional>

inline namespace QuillLib {

class NotificationSendData {
public:
    // The constructor leaves both icons empty; a caller that wants one sets it afterwards.
    std::string smallIcon;
    std::string largeIcon;

    NotificationSendData(std::string title, std::string text) : m_title(std::move(title)), m_text(std::move(text)) {}

    const std::string& title() const { return m_title; }
    const std::string& text() const { return m_text; }

private:
    std::string m_title;
    std::string m_text;
};

/// What a device does about notifications.
class INotificationHandler {
public:
    // The manager deletes its handler through this type.
    virtual ~INotificationHandler() = default;

    virtual void Init() = 0;
    /// Returns the notification's id.
    virtual std::string ScheduleNotification(DateTime sendTime, const NotificationSendData& data) = 0;
    // Both handlers below call `callback` without testing it, and an empty `std::function` throws
    // when called. The manager wraps its caller's callback in a lambda, so what arrives from there
    // can be called.
    virtual void RequestAuthorization(std::function<void(bool)> callback) = 0;
    // Expects an id that the same handler returned.
    virtual void CancelSingleNotification(const std::string& id) = 0;
    virtual void CancelAllNotification() = 0;
};

/// Uses the platform's scheduler, over one channel. The platform needs no permission.
class AndroidNotificationHandler final : public INotificationHandler {
public:
    AndroidNotificationHandler();

    void Init() override;
    std::string ScheduleNotification(DateTime sendTime, const NotificationSendData& data) override;
    void RequestAuthorization(std::function<void(bool)> callback) override { callback(true); }
    void CancelSingleNotification(const std::string& id) override;
    void CancelAllNotification() override;

private:
    // Registration and scheduling both read the channel from here, which keeps their ids the same.
    NotificationChannel m_channel;
};

/// For a platform without a scheduler.
class GenericNotificationHandler final : public INotificationHandler {
public:
    void Init() override {}
    std::string ScheduleNotification(DateTime sendTime, const NotificationSendData& data) override;
    void RequestAuthorization(std::function<void(bool)> callback) override { callback(true); }
    void CancelSingleNotification(const std::string& /*id*/) override {}
    void CancelAllNotification() override {}
};

} // namespace QuillLib
