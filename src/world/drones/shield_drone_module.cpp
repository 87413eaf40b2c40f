#include "world/drones/shield_drone_module.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/util/application_helper.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "world/drones/drone.h"
#include "world/drones/drone_hover.h"

REGISTER_COMPONENT(ShieldDroneModule);

namespace {

constexpr float kFlightSpeed = 50;
constexpr float kHeadHeight = 2;
constexpr float kWallClearance = 0.4f; ///< About a zombie's radius.

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

} // namespace

void ShieldDroneModule::Describe(Fields& fields) {
    DroneModuleBase::Describe(fields);
    fields.Required("m_targetPlayerPositionOffset", m_targetPlayerPositionOffset);
    fields.Optional("m_shieldAnimSpinSpeed", m_shieldAnimSpinSpeed);
    fields.Optional("m_animDuration", m_animDuration);
    fields.Required("m_shieldTransform", m_shieldTransform);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
    fields.Required("m_waveFX", m_waveFX);
    fields.Required("m_knockbackRadius", m_knockbackRadius);
    fields.Required("m_knockbackForce", m_knockbackForce);
    fields.Required("m_knockbackMask", m_knockbackMask);
    fields.Required("m_wallMask", m_wallMask);
}

void ShieldDroneModule::OnLoaded() {
    if (m_animDuration <= 0)
        throw std::invalid_argument("m_animDuration must be above 0");
}

void ShieldDroneModule::Init(const std::any& /*data*/) {
    Drone->OverrideHeight();
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &ShieldDroneModule::OnEnterLobby});
    Player().OnShieldChanged.Add(this, &ShieldDroneModule::ShieldChanged);
    // Swapping modules in a fight must not be a way to a fresh shield.
    if (states.State() == EGameState::INGAME) {
        RefreshStats();
        ResetCooldown();
    }
}

void ShieldDroneModule::OnDespawn() {
    const Ref<PlayerController> player = Shortcuts::Get<PlayerController>();
    if (!player || ApplicationHelper::IsQuitting())
        return;
    m_waveFX->Stop();
    Shortcuts::GameStateManager().UnregisterOnEnterState(EGameState::LOBBY, {this, &ShieldDroneModule::OnEnterLobby});
    player->OnShieldChanged.Remove(this, &ShieldDroneModule::ShieldChanged);
    player->DestroyShield();
    Drone->StopOverridingPosition();
    Drone->StopOverridingHeight();
    Drone->StopOverridingSpeed();
}

void ShieldDroneModule::RefreshStats() {
    m_shieldCooldown = FormulaOf(Shortcuts::GameParameters().DroneShieldCooldownUpgradeFormula)
                           .Set("drone_level", Level())
                           .EvaluateFloat();
}

bool ShieldDroneModule::IsProtecting() const {
    return m_isShielding || Player().IsShielded();
}

bool ShieldDroneModule::DoAction() {
    if (Player().IsDead())
        return false;
    if (!m_waitForCooldownReset) {
        SetupShield();
        return false;
    }
    m_waitForCooldownReset = IsProtecting();
    return !m_waitForCooldownReset;
}

void ShieldDroneModule::OnEnterLobby() {
    if (!IsProtecting())
        SetupShield();
}

void ShieldDroneModule::SetupShield() {
    m_shieldAnimAngle = 0;
    m_animCompletionTimer = 0;
    m_waitForCooldownReset = true;
    m_isShielding = true;
    Drone->OverrideSpeed(kFlightSpeed);
}

void ShieldDroneModule::DoBehaviour() {
    const Vec3 player = Player().Position();
    if (m_isShielding)
        Fly(player);
    else
        Drone->SetIdleTarget();

    // At work the shield faces away from the player's head; at rest it is carried on the drone's back.
    const Vec3 facing = IsProtecting() ? Position() - (player + Math::kUp * kHeadHeight) : -Drone->Owner().Forward();
    DroneHover::TurnAlong(*m_shieldTransform, facing, m_rotationSpeed);
}

void ShieldDroneModule::Fly(Vec3 playerPosition) {
    m_animCompletionTimer += Time::Delta();
    const float progress = Math::Clamp01(m_animCompletionTimer / m_animDuration);
    const Vec3 orbit = Math::AngleAxis(m_shieldAnimAngle, Math::kUp) * Drone->IdleTarget();
    Drone->SetTarget(playerPosition + glm::mix(orbit, m_targetPlayerPositionOffset, progress));
    m_shieldAnimAngle += Time::Delta() * m_shieldAnimSpinSpeed;
    if (progress < 1)
        return;
    Drone->StopOverridingSpeed();
    Player().ApplyShield();
    m_isShielding = false;
}

void ShieldDroneModule::ShieldChanged(bool isShielded) {
    if (isShielded)
        return m_waveFX->Play();
    m_waveFX->Stop(ParticleStop::StopEmittingAndClear);
    KnockZombiesBack();
}

void ShieldDroneModule::KnockZombiesBack() {
    const Vec3 centre = Player().CurrentPosition();
    const int count = Physics::OverlapSphere(centre, m_knockbackRadius, m_knockbackColliders, m_knockbackMask);
    for (const Ref<Collider>& collider : std::span(m_knockbackColliders).first(count)) {
        if (const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->Find(*collider)) {
            const Vec3 away = Math::Normalized(Math::Flat(zombie->Position() - centre));
            zombie->AddKnockbackForce(away, ForceShortOfWalls(*zombie, away));
        }
    }
}

// A push is spent in a single physics step, which would carry the zombie straight through a wall.
float ShieldDroneModule::ForceShortOfWalls(const ZombieInfo& zombie, Vec3 direction) const {
    const float reach = zombie.Speed() * m_knockbackForce * Time::kPhysicsStep + kWallClearance;
    const std::optional<CastHit> wall =
        Physics::Raycast(zombie.Position() + Math::kUp, direction, reach, m_wallMask, Triggers::Ignore);
    if (!wall)
        return m_knockbackForce;
    return wall->distance > kWallClearance
               ? m_knockbackForce * (wall->distance - kWallClearance) / (reach - kWallClearance)
               : 0;
}
