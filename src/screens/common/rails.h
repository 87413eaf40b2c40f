#pragma once

#include "engine/canvas/canvas_element.h"
#include "engine/math/math.h"

class Canvas;
class CanvasGroup;

inline namespace QuillLib {
class UIView;
}

/// A panel or an offer that comes among the lobby's buttons without dimming them. Which of them it reaches depends on
/// the screen's width. It counts while it can be seen.
class RailCover : public Component {
public:
    /// Whether one lies on that object of a screen canvas, or nearly. Those of its own view do not count.
    static bool AnyReaches(Object& target);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    float m_margin = 60; ///< Canvas units that a label, a badge or a close button stands out by.
    Ref<UIView> m_view;
};

/// A button, a sheet or a panel that lies over the floor, for the sake of the signs there and of the threat arrows. A
/// thumb on its bare part steers.
class OverFloor : public CanvasElement {
public:
    /// One that can be seen and lies on that part of the screen, in pixels.
    static Ref<OverFloor> FindOn(const Rect& pixels);
    bool LiesOn(const Rect& pixels) const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    Ref<CanvasGroup> m_group; ///< Needed only by those that fade.

private:
    void Affect(CanvasState& state) const override { state.picturesBlockTouches = false; }

    Ref<UIView> m_view;
};

/// A place in a rail, the hunt's bar, the coin gauge or the tutorial's hand. It fades away under a `RailCover`, so that
/// no half of it sticks out.
class RailPlace : public OverFloor {
private:
    void OnUpdate() override;
};

/// A panel or a trap's dial, which floats in the world. From a victory until the lobby it is out of sight, since the
/// camera shows the last kill and the new rooms. A panel's view stays open, so a player who still stands there then has
/// it again.
class AwayInVictory : public Component {
private:
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

    Ref<CanvasGroup> m_group;
};

/// The lobby's main button. A player who stands wants it, and one who walks wants to read the floor: it then gives way
/// to a sign.
class YieldsToSigns : public OverFloor {
private:
    void OnUpdate() override;
};

/// A sign on the floor, which grows faint where a button lies on it: neither could be read.
class FloorSign : public Component {
public:
    /// Whether one lies under that part of the screen, in pixels.
    static bool AnyLiesUnder(const Rect& pixels);
    /// What makes it faint, if anything does.
    Ref<OverFloor> Cover() const { return OverFloor::FindOn(Pixels()); }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

    /// The part that has to be free.
    Rect Pixels() const;

    float m_rim = 0.17f; ///< The share of its width, at each side, that may be covered.
    Ref<CanvasGroup> m_group;
    Ref<Canvas> m_canvas;
};
