#pragma once

#include "engine/animation/tween.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"

class Renderer;

/// A mark painted on a room's floor. In a fight it pales to little more than the floor's own colour, so that whoever
/// fights there stands out.
class FloorPaint : public Component {
private:
    void OnStart() override;

    void Pale(float share);

    Ref<Renderer> m_paint;
    Color m_floor;
    float m_paled = 0;
    Tween m_paling;
};
