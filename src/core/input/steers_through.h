#pragma once

#include "engine/canvas/pointer.h"
#include "engine/scene/component.h"

/// On controls that lie where the thumb steers: a finger that comes down on them and then moves on steers the player,
/// as if they were not there.
class SteersThrough : public Component, public DragHandler {
private:
    bool WantsDrag(Vec2 travelled) const override;
    void OnDragBegin(const PointerEvent& event) override;
};
