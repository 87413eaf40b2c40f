#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Schedules local notifications, once the player has allowed them.
// TODO: there are no notifications yet, and nothing creates or registers this manager.
class NotificationManager : public Component {
public:
    void RequestAuthorization(const std::function<void(bool)>& callback) { callback(false); }
    void RefuseAuthorization() {}
};

} // namespace QuillLib
