#pragma once

#include "engine/scene/component.h"

class CanvasGroup;

/// A panel that stands among the rails without dimming them. How many of their places it reaches depends on the
/// screen's width.
class RailCover : public Component {
public:
    /// Whether one lies on that part of the screen, or nearly.
    static bool AnyReaches(const Rect& pixels);

private:
    void OnEnable() override;
    void OnDisable() override;
};

/// A place in a rail. It fades away under a `RailCover`, so that no half of a button sticks out.
class RailPlace : public Component {
private:
    void OnCreate() override;
    void OnUpdate() override;

    Ref<CanvasGroup> m_group;
};
