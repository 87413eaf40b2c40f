/*
 * Keeps scheduled notifications by id and, at the input stage of a frame, moves those that are due
 * to the delivered list. While the engine draws on the real clock, each also goes to a notify-send
 * process. Later passes collect the finished processes and log the notification of one that
 * failed.
 */
#include "engine/platform/local_notifications.h"

#include "engine/base/log.h"
#include "engine/platform/device.h"

#include <algorithm>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

void SendToLog(const LocalNotification& notification) {
    Log::Warning("Notification: {}: {}", notification.Title, notification.Text);
}

} // namespace

void LocalNotifications::RegisterChannel(NotificationChannel channel) {
    const std::string id = channel.Id;
    m_channels.insert_or_assign(id, std::move(channel));
}

int LocalNotifications::Schedule(LocalNotification notification, const std::string& channelId) {
    // Counted up even for a dropped notification, so no id is given twice and cancelling a dropped
    // one erases nothing.
    ++m_lastId;
    if (m_channels.contains(channelId) && notification.FireTime >= DateTime::Now())
        m_pending.emplace(m_lastId, std::move(notification));
    return m_lastId;
}

void LocalNotifications::Run(FrameStage stage) {
    if (stage == FrameStage::Input)
        DeliverDue();
}

void LocalNotifications::DeliverDue() {
    CollectSenders();
    const auto fireTime = [](const auto& entry) { return entry.second.FireTime; };
    while (!m_pending.empty()) {
        // Earliest first, whatever the order of scheduling; at equal times the lower id wins, as
        // the map is sorted by id.
        const auto next = std::ranges::min_element(m_pending, {}, fireTime);
        if (next->second.FireTime > DateTime::Now())
            return;
        m_delivered.push_back(std::move(m_pending.extract(next).mapped()));
        // Only the window's loop has the engine draw on the real clock.
        if (Engine::Get().IsDrawing() && !Engine::Get().Options().virtualStart)
            SendToDesktop(m_delivered.back());
    }
}

void LocalNotifications::SendToDesktop(const LocalNotification& notification) {
    // No shell reads these, and nothing after "--" is taken for an option.
    std::string words[] = {"notify-send", "--app-name=" + Device::AppName(), "--", notification.Title,
                           notification.Text};
    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    // The argument list must end in a null pointer. Its entries point into words, which has to
    // outlive the spawn.
    arguments.push_back(nullptr);

    pid_t sender = 0;
    if (posix_spawnp(&sender, arguments.front(), nullptr, nullptr, arguments.data(), environ) == 0)
        m_senders.emplace(sender, notification);
    else
        SendToLog(notification);
}

void LocalNotifications::CollectSenders() {
    std::erase_if(m_senders, [](const auto& sender) {
        int status = 0;
        // With WNOHANG, 0 means that the process is still running, so its entry stays for a later
        // pass.
        if (waitpid(sender.first, &status, WNOHANG) == 0)
            return false;
        if (status != 0)
            SendToLog(sender.second);
        return true;
    });
}
