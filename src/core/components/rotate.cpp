#include "core/components/rotate.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"

REGISTER_COMPONENT(Rotate);

void Rotate::Describe(Fields& fields) {
    fields.Optional("m_rotationAxis", m_rotationAxis);
    fields.Optional("m_speed", m_speed);
    fields.Optional("m_rotationSpace", m_rotationSpace);
    fields.Optional("m_unscaledTime", m_unscaledTime);
}

void Rotate::OnUpdate() {
    const Quat turn =
        Math::AngleAxis(m_speed * (m_unscaledTime ? Time::UnscaledDelta() : Time::Delta()), m_rotationAxis);
    if (m_rotationSpace == Space::Local)
        Owner().SetLocalRotation(glm::normalize(Owner().LocalRotation() * turn));
    else
        Owner().SetRotation(glm::normalize(turn * Owner().Rotation()));
}
