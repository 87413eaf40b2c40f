#pragma once

#include "engine/math/math.h"

#include <optional>
#include <string>
#include <vector>

/// A button that shows on the screen, on a canvas or in the debug GUI.
struct VisibleButton {
    std::string path;
    Vec2 point{0}; ///< Where to tap it, in pixels.
    bool interactable = true;
    std::string coveredBy; ///< What a tap would hit instead; empty when it is free.

    bool CanPress() const { return interactable && coveredBy.empty(); }
};

/// From front to back.
std::vector<VisibleButton> VisibleButtons();
/// The frontmost button whose path ends in `name` and that a finger can press now.
std::optional<VisibleButton> FindPressable(std::string_view name);
