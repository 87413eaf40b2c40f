/*
 * Answers status queries about what the game has handed to the device and to live ops: local
 * notifications, player attributes and the last opened address. Each answer is built anew from the
 * services when asked, and nothing is kept here.
 */
#include "engine/platform/device.h"
#include "engine/platform/local_notifications.h"
#include "registry.h"
#include "services/live_ops/live_ops_events_sdk.h"

#include <nlohmann/json.hpp>

namespace {

using nlohmann::json;

json Describe(const LocalNotification& notification) {
    return {{"title", notification.Title}, {"text", notification.Text}, {"time", notification.FireTime.ToString()}};
}

json Notifications() {
    // Both lists exist from the start, so that having no notifications reads as an empty array and
    // not as a missing key.
    json status = {{"pending", json::array()}, {"delivered", json::array()}};
    for (const auto& [id, notification] : LocalNotifications::Get().Pending())
        status["pending"].push_back(Describe(notification));
    for (const LocalNotification& notification : LocalNotifications::Get().Delivered())
        status["delivered"].push_back(Describe(notification));
    return status;
}

json LiveOpsAttributes() {
    json status = json::object();
    for (const auto& [name, value] : LiveOpsEventsSdk::Get().PlayerAttributes())
        status[name] = std::visit([](auto plain) { return json(plain); }, value);
    return status;
}

} // namespace

REGISTER_STATUS("notifications", Notifications);
REGISTER_STATUS("liveOps", LiveOpsAttributes);
REGISTER_STATUS("openedAddress", [] { return Device::LastOpenedAddress(); });
