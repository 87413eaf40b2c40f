/*
 * Kick sets the recoil to full, and OnUpdate then lets it fade to rest over m_seconds; a new kick
 * restarts it from full.
 */
#include "combat/weapons/recoil.h"

#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"

REGISTER_COMPONENT(Recoil);

void Recoil::Kick() {
    m_amount = 1;
    if (m_body)
        m_body->SetTrigger("Shoot");
}

void Recoil::Describe(Fields& fields) {
    fields.Optional("m_distance", m_distance);
    fields.Optional("m_angle", m_angle);
    fields.Optional("m_seconds", m_seconds);
}

void Recoil::OnStart() {
    m_body = GetComponentInParent<Animator>();
}

void Recoil::OnUpdate() {
    if (m_amount <= 0)
        return;
    m_amount = Math::MoveTowards(m_amount, 0, Time::Delta() / m_seconds);
    // Squaring makes the return fast at first and gentle at the end. Halfway, 0.5 becomes 0.25: by
    // default 0.025 back and 1 degree up. The frame that reaches 0 still writes the rest pose.
    const float eased = m_amount * m_amount;
    Owner().SetLocalPosition({0, 0, -m_distance * eased});
    Owner().SetLocalEulerAngles({-m_angle * eased, 0, 0});
}
