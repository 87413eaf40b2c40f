#include "world/drones/repair_drone.h"

#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/particles/particle_system.h"
#include "world/base/barricade.h"
#include "world/drones/drone_hover.h"

REGISTER_COMPONENT(RepairDrone);

namespace {

constexpr float kAppearSeconds = 0.5f;
constexpr float kVanishSeconds = 0.3f;
constexpr float kArrivalDistanceSqr = 0.5f;

} // namespace

void RepairDrone::Describe(Fields& fields) {
    fields.Optional("m_preferredHeight", m_preferredHeight);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
    fields.Optional("m_speed", m_speed);
    fields.Required("m_visual", m_visual);
    fields.Required("m_appearFX", m_appearFX);
    fields.Required("m_repairFX", m_repairFX);
    fields.Optional("m_repairSound", m_repairSound);
    fields.Optional("m_isIdle", m_isIdle);
}

void RepairDrone::OnCreate() {
    m_visualBaseScale = m_visual->LocalScale();
    m_repairFX->OnStopped.Add(this, &RepairDrone::ReturnToPool);
}

void RepairDrone::Setup(const Ref<Barricade>& barricade) {
    m_targetBarricade = barricade;
    m_currentTarget = barricade->Position();
    m_velocity = Vec3(0);
    m_appearFX->Play();
    Tween::Scale(m_visual, m_visualBaseScale, kAppearSeconds).From(0).Ease(Ease::OutBack).OnComplete([this] {
        m_canMove = true;
    });
}

void RepairDrone::OnUpdate() {
    if (m_isIdle) {
        HoverAt(Position());
    } else if (m_canMove) {
        const Vec3 way = Math::Flat(m_currentTarget - Position());
        if (glm::dot(way, way) < kArrivalDistanceSqr)
            Arrive();
        else
            Fly();
    }
}

void RepairDrone::HoverAt(Vec3 place) {
    Owner().SetPosition({place.x, m_preferredHeight + DroneHover::Bob(Time::Now()), place.z});
}

void RepairDrone::Fly() {
    const Vec3 next =
        Math::SmoothDamp(Position(), m_currentTarget, m_velocity, DroneHover::kSmoothSeconds, Time::Delta(), m_speed);
    HoverAt(next);
    DroneHover::TurnAlong(Owner(), Math::Flat(m_currentTarget - next), m_rotationSpeed);
}

void RepairDrone::Arrive() {
    m_canMove = false;
    Tween::Scale(m_visual, 0, kVanishSeconds).Ease(Ease::InCubic);
    m_repairFX->Play();
    Audio::PlayAt(m_repairSound, Position());
    // Meanwhile the barricade may have been mended, built over, or left behind with its world.
    if (m_targetBarricade && m_targetBarricade->Owner().IsActive() && m_targetBarricade->CanBeRepaired())
        m_targetBarricade->Repair(false);
}

void RepairDrone::ReturnToPool() {
    MasterPool::ReturnObject(Shortcuts::Get<MasterPoolReference>()->RepairDroneTemplate, this);
}
