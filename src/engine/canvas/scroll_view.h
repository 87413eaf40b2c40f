#pragma once

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/pointer.h"

class Canvas;

/// A window on a larger rectangle, its content, which a finger drags and flings. The content stretches past its ends
/// and springs back. It is moved by its position alone, so code may move it too. Time here is unscaled.
class ScrollView final : public CanvasElement, public DragHandler {
public:
    enum class Direction { Horizontal, Vertical, Both };

    /// With the normalized position.
    Event<Vec2> OnScrolled;

    /// Authored as "content"; the first child otherwise.
    RectTransform& Content() const;
    /// 0 shows the content's left or bottom end, and 1 its right or top end.
    Vec2 NormalizedPosition() const;
    void SetVerticalPosition(float fraction) { SetPositionOnAxis(1, fraction); }
    void SetPositionOnAxis(int axis, float fraction);
    /// Brings something in a vertical list that share of the window's height below its top, or as near as the list's
    /// ends allow.
    void ScrollTo(const Object& entry, float shareFromTop);
    /// The same, at a calm pace that the eye can follow. A touch ends it.
    void GlideTo(const Object& entry, float shareFromTop);

    /// Of the content, in units a second.
    Vec2 Velocity() const { return m_velocity; }
    void StopMovement();
    bool IsDragging() const { return m_dragging; }
    bool Draggable() const { return m_draggable; }
    void SetDraggable(bool draggable);
    bool ScrollsOn(int axis) const { return m_direction == Direction::Both || static_cast<int>(m_direction) == axis; }

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override;
    void OnDisable() override;
    void OnLateUpdate() override;
    std::optional<Rect> TouchArea(const CanvasState& state) const override;
    bool WantsDrag(Vec2 direction) const override;
    void OnDragPossible(const PointerEvent&) override { StopMovement(); }
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent&) override { m_dragging = false; }
    void OnWheel(float notches) override;

    /// The content's positions that leave no gap at either end; one position on an axis where it is the smaller.
    Rect Travel() const;
    Vec2 Offset() const;
    Vec2 PositionInWindow(const Object& object) const;
    /// The vertical offset at which `entry` stands there, after a fresh layout.
    float OffsetThatShows(const Object& entry, float shareFromTop);
    void MoveTo(Vec2 offset);
    void Coast(float seconds);
    void Glide(float goal, float seconds);

    mutable Ref<RectTransform> m_content;
    Direction m_direction = Direction::Vertical;
    bool m_elastic = true;
    bool m_inertia = true;
    bool m_clips = true;
    bool m_draggable = true;

    Ref<Canvas> m_canvas;
    bool m_dragging = false;
    Vec2 m_grip{0}; ///< The content's position less the finger's.
    Vec2 m_velocity{0};
    std::optional<float> m_glideGoal; ///< A vertical offset.
    Vec2 m_lastOffset{0};
};

/// Lets code read and set where a scroll view stands, as one value.
class Scrollbar final : public Component {
public:
    /// The view's normalized position, held within 0 to 1.
    float Value() const;
    void SetValue(float value);

private:
    void Describe(Fields& fields) override;
    int Axis() const { return m_view->ScrollsOn(1) ? 1 : 0; }

    Ref<ScrollView> m_view;
};
