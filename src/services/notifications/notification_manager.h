#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Schedules local notifications, once the player has allowed them.
// TODO: there are no notifications yet, and nothing creates or registers this manager.
class NotificationManager : public Component {
public:
    void RequestAuthorization(const std::function<void(bool)>& callback) {
        m_hasAsked = true;
        callback(false);
    }
    void RefuseAuthorization() { m_hasAsked = true; }
    bool HasAlreadyAskedAuthorization() const { return m_hasAsked; }

private:
    bool m_hasAsked = false;
};

} // namespace QuillLib
