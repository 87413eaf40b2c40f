#include "engine/render/laser_beam.h"

#include "engine/assets/fields.h"
#include "engine/render/line_renderer.h"

REGISTER_COMPONENT(LaserBeam);

void LaserBeam::SetFiring(bool firing) {
    m_firing = firing;
    if (!firing)
        m_hit.reset();
    Redraw();
}

void LaserBeam::Redraw() {
    // The ray that found the hit may run beside the muzzle, or lower, so only its reach is taken.
    const Vec3 forward = Owner().Forward();
    const Vec3 end = Position() + forward * (m_hit ? std::max(glm::dot(*m_hit - Position(), forward), 0.0f) : length);
    m_line->points = {Position(), end};
    m_line->SetEnabled(m_firing);
    if (m_muzzle)
        m_muzzle->SetActive(m_firing);
    if (m_impact) {
        m_impact->SetPosition(end);
        m_impact->SetActive(m_firing && m_hit);
    }
}

LineRenderer& LaserBeam::Line() const {
    return *m_line;
}

void LaserBeam::Describe(Fields& fields) {
    fields.Required("line", m_line);
    fields.Optional("muzzle", m_muzzle);
    fields.Optional("impact", m_impact);
    fields.Optional("length", length);
}

void LaserBeam::OnCreate() {
    Redraw();
}

void LaserBeam::OnLateUpdate() {
    // Animation has moved the muzzle since the weapon aimed.
    if (m_firing)
        Redraw();
}
