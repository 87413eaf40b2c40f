/*
 * Runs the companion drone: it glides toward its current target, turns, leans its animation, and
 * mounts a new module whenever the manager's equip event fires. The first module comes from the
 * save in OnStart. Despawn only deactivates the object, and Spawn brings back scale, module and
 * position. Target, velocity and previous position are shared by placing and moving, so a jump has
 * to reset them together.
 */
#include "world/drones/drone.h"

#include "combat/h_math_utils.h"
#include "combat/player/player_controller.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/particles/particle_system.h"
#include "world/drones/drone_hover.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_base.h"

REGISTER_COMPONENT(Drone);

namespace {

constexpr float kDespawnSeconds = 0.3f;
constexpr float kLeanSeconds = 0.1f;
constexpr float kFaceFadeShare = 0.2f;
constexpr int kFaceLayer = 1;

} // namespace

void Drone::Describe(Fields& fields) {
    fields.Required("m_idleTarget", m_idleTarget);
    fields.Optional("m_speed", m_speed);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
    fields.Required("m_droneAnimator", m_droneAnimator);
    fields.Required("m_appearFX", m_appearFX);
}

void Drone::OnCreate() {
    Shortcuts::InitSingleton(this);
    Speed = m_speed;
    m_currentTarget = m_idleTarget;
}

void Drone::OnStart() {
    SpawnModule(Shortcuts::SaveData().DroneData.EquippedModule);
    Shortcuts::Get<DroneManager>()->OnEquippedModuleChanged.Add(this, &Drone::OnSwapModule);
    AppearBesidePlayer();
}

void Drone::OnDisable() {
    // The animator starts over when it comes back.
    m_lastDroneFace = DroneFace::IDLE;
}

void Drone::OnDestroy() {
    if (m_currentDroneModule && m_currentDroneModule->IsCreated())
        m_currentDroneModule->OnDespawn();
}

void Drone::SpawnModule(EDroneModuleType type) {
    if (m_currentDroneModule) {
        // A module mounted while the drone was hidden, and replaced before it came back, never had
        // Init, so it gets no OnDespawn either.
        if (m_currentDroneModule->IsCreated())
            m_currentDroneModule->OnDespawn();
        m_currentDroneModule->Owner().Destroy();
    }
    m_currentEDroneModuleType = type;
    m_currentDroneModule = Instantiate(Shortcuts::Get<DroneManager>()->GetDroneModuleTemplate(type), Owner());
    // A module that is mounted while the drone is away has not been created yet; `Spawn` sees to it.
    if (m_currentDroneModule->IsCreated())
        m_currentDroneModule->Init({});
}

void Drone::Spawn() {
    // A shrink may still be running, and its completion would deactivate the drone again just
    // after it came back.
    Tween::KillAll(Owner());
    Owner().SetLocalScale(Shortcuts::Get<DroneManager>()->DroneTemplate->Owner().LocalScale());
    // This is read before SetActive, because activation creates the waiting module and the answer
    // would then be lost.
    const bool awaitsInit = m_currentDroneModule && !m_currentDroneModule->IsCreated();
    Owner().SetActive(true);
    if (awaitsInit)
        m_currentDroneModule->Init({});
    AppearBesidePlayer();
}

void Drone::Despawn() {
    Tween::Scale(Owner(), 0, kDespawnSeconds).Ease(Ease::InBack).OnComplete([this] { Owner().SetActive(false); });
}

void Drone::AppearBesidePlayer() {
    SetIdleTarget();
    Owner().SetPosition(m_currentTarget);
    // Without this, the next frame would take the jump for a flight and lean the drone into it.
    m_prevPosition = m_currentTarget;
    m_velocity = Vec3(0);
    m_appearFX->Play();
}

void Drone::SetIdleTarget() {
    m_currentTarget = Shortcuts::Get<PlayerController>()->Position() + m_idleTarget;
}

void Drone::SetLookTarget(Vec3 target) {
    m_currentLookTarget = target;
    m_lookAtTarget = true;
}

void Drone::OnUpdate() {
    const Vec3 next = Move();
    const Vec3 focus = m_lookAtTarget ? m_currentLookTarget : m_currentTarget;
    DroneHover::TurnAlong(Owner(), Math::Flat(focus - next), m_rotationSpeed);

    const Vec3 course = HMathUtils::FastNormalized(next - m_prevPosition);
    // The dot product is about 1 when flying straight ahead and about -1 when flying backwards.
    m_droneAnimator->SetFloat(PARAMETER_FORWARD, glm::dot(course, Owner().Forward()), kLeanSeconds, Time::Delta());
    m_prevPosition = next;
}

Vec3 Drone::Move() {
    if (m_overridePosition)
        return Position();
    const Vec3 next =
        Math::SmoothDamp(Position(), m_currentTarget, m_velocity, DroneHover::kSmoothSeconds, Time::Delta(), Speed);
    // Normally the smoothed height is dropped, so a target's height has no effect: with a
    // preferred height of 2, the drone stays between 1.9 and 2.1.
    Owner().SetPosition(m_overrideHeight ? next : Math::WithY(next, PreferredHeight() + DroneHover::Bob(Time::Now())));
    return next;
}

void Drone::SetDroneFace(DroneFace face) {
    // The face is stored while it is compared, so asking for the same one in every frame starts no
    // new fade.
    if (std::exchange(m_lastDroneFace, face) == face)
        return;
    if (face != DroneFace::IDLE && face != DroneFace::FIGHTING)
        throw std::out_of_range("face");
    m_droneAnimator->CrossFadeNormalized(face == DroneFace::FIGHTING ? DRONE_FIGHTING_ANIMATION
                                                                     : DRONE_IDLE_BLINK_ANIMATION,
                                         kFaceFadeShare, kFaceLayer);
}

void Drone::OnKillZombie(ZombieInfo& /*zombie*/) {
    ++Shortcuts::SaveData().DroneKillCount;
    // The kill goes to the module mounted now, even if the shot came from the one before it.
    ++DroneManager::ModuleData(m_currentEDroneModuleType).KillCount;
}
