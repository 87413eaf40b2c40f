#pragma once

#include "engine/scene/component.h"

class CanvasGroup;

/// A panel or an offer that comes among the lobby's buttons without dimming them. Which of them it reaches depends on
/// the screen's width. It counts while its view is visible.
class RailCover : public Component {
public:
    /// Whether one lies on that object of a screen canvas, or nearly. Those of its own view do not count.
    static bool AnyReaches(Object& target);

private:
    void OnEnable() override;
    void OnDisable() override;
};

/// A place in a rail, or the hunt's bar. It fades away under a `RailCover`, so that no half of a button sticks out.
class RailPlace : public Component {
private:
    void OnCreate() override;
    void OnUpdate() override;

    Ref<CanvasGroup> m_group;
};
