#pragma once

#include "engine/canvas/insets.h"
#include "engine/scene/component.h"

#include <array>
#include <optional>

/// The points of the parent's rectangle that a rectangle hangs from, as fractions of it. On an axis where they differ
/// it stretches with the parent.
struct Anchors {
    Vec2 min{0.5f};
    Vec2 max{0.5f};
    bool named = false; ///< Authored by a name such as "bottom", which sets edge against edge.
};

/// Gives an object a rectangle inside that of its nearest ancestor that has one. The object's origin is the pivot, and
/// its local position remains the truth: move it by any means and the anchored position follows, while a change of the
/// parent's rectangle carries the object along at once.
class RectTransform final : public Component {
public:
    /// The object's own, or a new one that fills its parent.
    static RectTransform& Of(Object& object);

    /// In the object's own space.
    Rect LocalRect() const;
    Vec2 Size() const { return LocalRect().Size(); }
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    /// These set the resulting size, whatever the anchors.
    void SetSize(Vec2 size);
    void SetWidth(float width) { SetSizeOnAxis(0, width); }
    void SetSizeOnAxis(int axis, float length);

    /// The size less the distance between the anchors.
    Vec2 SizeDelta() const { return m_sizeDelta.value_or(Vec2(0)); }
    void SetSizeDelta(Vec2 sizeDelta);
    /// The pivot, measured from the anchors.
    Vec2 AnchoredPosition() const;
    void SetAnchoredPosition(Vec2 position);

    // Changing anchors or pivot keeps the anchored position and the size delta.
    Vec2 AnchorMin() const { return m_anchors.value_or(Anchors{}).min; }
    Vec2 AnchorMax() const { return m_anchors.value_or(Anchors{}).max; }
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 Pivot() const { return m_pivot.value_or(Alignment{}).at; }
    void SetPivot(Vec2 pivot);

    /// The bottom left corner from the lower anchor, and the top right corner from the upper one.
    void SetOffsets(Vec2 min, Vec2 max);

    /// Bottom left, top left, top right, bottom right.
    std::array<Vec3, 4> WorldCorners() const;
    /// The pixels that it covers, whatever the kind of its canvas.
    Rect ScreenRect() const;
    /// The point of the object's own plane that lies under a pixel.
    Vec2 ScreenToLocal(Vec2 screenPoint) const;

    // What layouts stand on.
    /// The size that was asked for on an axis; 0 where it stretches or was left open.
    float WantedSize(int axis) const;
    /// Puts it in `slot`, in its parent's space. It is moved only when the slot changes, so it can still be animated.
    void Drive(const Rect& slot);
    void ReleaseDrive();

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override { EnsurePlaced(); }
    void OnEnable() override { TellParentLayout(); }
    void OnDisable() override { TellParentLayout(); }
    void OnParentChanged() override;

    void TellParentLayout() const;
    void EnsurePlaced() const;
    /// Follows the parent's rectangle as it is now, and passes a change on to the children.
    void Place() const;
    static void PlaceChildren(const Object& object);
    Rect ParentRect() const;

    std::optional<Anchors> m_anchors;
    std::optional<Alignment> m_pivot;
    std::optional<Vec2> m_sizeDelta;
    // Authored only: loading folds these two into the position and the size.
    Vec2 m_offset{0};
    std::optional<Insets> m_margin;

    mutable std::optional<Rect> m_slot;
    mutable Rect m_rect;
    mutable Vec2 m_anchorPoint{0}; ///< The local position at which the anchored position is zero.
    mutable Ref<Object> m_placedUnder;
    mutable bool m_placed = false;
};
