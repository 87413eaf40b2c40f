#pragma once

#include "engine/scene/engine.h"

#include <map>
#include <sys/types.h>

struct NotificationChannel {
    std::string Id;
    std::string Name;
    std::string Description;
    std::optional<std::string> Group;
    int Importance = 3; ///< From 0, none, to 4, high.
    bool CanBypassDnd = false;
    bool CanShowBadge = false;
    bool EnableLights = false;
    bool EnableVibration = false;
    std::vector<std::int64_t> VibrationPattern;
    int LockScreenVisibility = 0;
};

struct LocalNotification {
    std::string Title;
    std::string Text;
    std::string SmallIcon;
    std::string LargeIcon;
    DateTime FireTime; ///< Local.
};

/// Notifications that wait for their time inside this process, so none outlives the game. One that falls due goes to
/// the desktop's notification service, or to the log when there is none; without a window it is only recorded.
class LocalNotifications final : public EngineSystem {
public:
    static LocalNotifications& Get() { return Engine::System<LocalNotifications>(); }

    void RegisterChannel(NotificationChannel channel);
    /// Gives an id also to one that is dropped, for a time in the past or an unknown channel.
    int Schedule(LocalNotification notification, const std::string& channelId);
    void Cancel(int id) { m_pending.erase(id); }
    void CancelAll() { m_pending.clear(); }

    /// Every frame does this; so does the window while it runs none.
    void DeliverDue();

    const std::map<int, LocalNotification>& Pending() const { return m_pending; }
    const std::vector<LocalNotification>& Delivered() const { return m_delivered; }

private:
    void Run(FrameStage stage) override;
    void SendToDesktop(const LocalNotification& notification);
    void CollectSenders();

    std::map<std::string, NotificationChannel> m_channels;
    std::map<int, LocalNotification> m_pending;
    std::vector<LocalNotification> m_delivered;
    std::map<pid_t, LocalNotification> m_senders; ///< The processes that are still handing one over.
    int m_lastId = 0;
};
