#pragma once

#include "engine/scene/component.h"

#include <optional>

inline namespace QuillLib {

/// A fight stands still while its player is away: from when the window loses the focus until it has it again or a
/// finger comes down.
class AwayPause : public Component {
public:
    static void RunOnStart();

private:
    void OnApplicationFocus(bool focused) override;
    void OnLateUpdate() override;

    std::optional<int> m_pressesOnLeaving; ///< None while the window has the focus, or has never had it.
    bool m_isHolding = false;
};

} // namespace QuillLib
