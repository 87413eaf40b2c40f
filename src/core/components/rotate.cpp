/*
 * Turns an object about an axis by speed times frame time, with settings read from asset fields.
 */
#include "core/components/rotate.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"

REGISTER_COMPONENT(Rotate);

void SteadyTurn::Describe(Fields& fields) {
    fields.Optional("m_rotationAxis", Axis);
    fields.Optional("m_speed", Speed);
    fields.Optional("m_rotationSpace", AxisSpace);
    fields.Optional("m_unscaledTime", IsUnscaled);
}

void SteadyTurn::Advance(Object& object) const {
    const Quat turn = Math::AngleAxis(Speed * (IsUnscaled ? Time::UnscaledDelta() : Time::Delta()), Axis);
    // A factor on the right turns about the object's own axes, on the left about the world's;
    // normalizing stops rounding drift.
    if (AxisSpace == Space::Self)
        object.SetLocalRotation(glm::normalize(object.LocalRotation() * turn));
    else
        object.SetRotation(glm::normalize(turn * object.Rotation()));
}
