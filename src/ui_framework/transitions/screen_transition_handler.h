#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// How the screen is covered and uncovered.
struct ScreenTransitionDefinition {
    std::function<void()> DisappearAction; ///< Runs when uncovering starts.

    // TODO: the durations, the colour, the kind and the mask.
    void Describe(Fields&) {}
};

/// Covers the screen while the game swaps what lies behind it.
class ScreenTransitionHandler : public Component {
public:
    /// False when the transition does not play; none of its callbacks runs then.
    // TODO: there is no overlay yet.
    bool Show(const ScreenTransitionDefinition& /*definition*/) { return false; }
};

} // namespace QuillLib
