#include "world/drones/weapon_drone_module.h"

#include "combat/h_math_utils.h"
#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "world/drones/drone.h"
#include "world/drones/drone_hover.h"

REGISTER_COMPONENT(WeaponDroneModule);

namespace {

using enum EWeaponDroneState;

constexpr float kAttackDistance = 3;
constexpr float kAimHeight = 1.5f;

/// How far aside a drone at that place must go so as not to hide the player. The camera looks down, so the place that
/// hides him is not above him, but before him.
Vec3 WayOffPlayer(Vec3 place) {
    constexpr float kBefore = 0.7f;
    constexpr float kClearance = 1.8f;
    const Vec3 hiding = Shortcuts::Get<PlayerController>()->Position() - Math::kForward * kBefore;
    const Vec3 aside = Math::Flat(place - hiding);
    return HMathUtils::FastNormalized(aside) * std::max(kClearance - glm::length(aside), 0.0f);
}

} // namespace

void WeaponDroneModule::Describe(Fields& fields) {
    DroneModuleBase::Describe(fields);
    fields.Required("m_weapon", m_weapon);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
    fields.Optional("m_detectionRange", m_detectionRange);
    fields.Optional("m_maxDistanceFromPlayer", m_maxDistanceFromPlayer);
    fields.Optional("m_returnHomeDistance", m_returnHomeDistance);
    fields.Optional("m_focusZombiesCloseToPlayer", m_focusZombiesCloseToPlayer);
}

void WeaponDroneModule::OnCreate() {
    DroneModuleBase::OnCreate();
    m_sqrMaxDistFromPlayer = m_maxDistanceFromPlayer * m_maxDistanceFromPlayer;
    m_sqrReturnHomeDist = m_returnHomeDistance * m_returnHomeDistance;
    m_weapon->Setup(Drone, Drone);
}

void WeaponDroneModule::OnDespawn() {
    Drone->StopLookingAtTarget();
    Drone->SetDroneFace(DroneFace::IDLE);
}

void WeaponDroneModule::RefreshStats() {
    const auto evaluate = [this](const GameParameter<std::string>& formula) {
        return FormulaOf(formula)
            .Set("drone_level", Level())
            .Set("wave_level", Shortcuts::LevelManager().CurrentLevelIndex())
            .Set("zombie_health", Shortcuts::Get<CrowdController>()->BaseZombieHealth())
            .EvaluateFloat();
    };
    m_fireRate = evaluate(Shortcuts::GameParameters().DroneFireRateFormula);
    m_damage = evaluate(Shortcuts::GameParameters().DroneDamageFormula);
    m_weapon->ApplyDroneLevelStats(Level());
}

float WeaponDroneModule::GetActionInterval() const {
    return 1 / (m_fireRate * m_weapon->FireRateFactor());
}

void WeaponDroneModule::DoBehaviour() {
    const Vec3 player = Shortcuts::Get<PlayerController>()->Position();
    m_currentTarget = FindTarget(m_focusZombiesCloseToPlayer ? player : Position());
    m_state = NextState(player);
    Drone->SetDroneFace(m_state == IDLE ? DroneFace::IDLE : DroneFace::FIGHTING);
    // A beam, once fired, burns until it is told to stop.
    if (m_state == IDLE)
        m_weapon->StopAttacking();
    Steer();
    Aim();
}

ZombiePtr WeaponDroneModule::FindTarget(Vec3 origin) const {
    const ZombiePtr* nearest = nullptr;
    float nearestSqr = m_detectionRange * m_detectionRange;
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        if (zombie->WillDie() || zombie->NoTarget)
            continue;
        if (const float distanceSqr = Math::SqrLength(zombie->Position() - origin); distanceSqr <= nearestSqr) {
            nearestSqr = distanceSqr;
            nearest = &zombie;
        }
    }
    return nearest ? *nearest : nullptr;
}

EWeaponDroneState WeaponDroneModule::NextState(Vec3 playerPosition) const {
    if (!m_currentTarget || Shortcuts::GameStateManager().State() != EGameState::INGAME)
        return IDLE;
    const float distanceSqr = Math::SqrLength(Position() - playerPosition);
    const bool isStillOnItsWay = m_state == GO_HOME && distanceSqr >= m_sqrReturnHomeDist;
    return distanceSqr > m_sqrMaxDistFromPlayer || isStillOnItsWay ? GO_HOME : ATTACK;
}

void WeaponDroneModule::Steer() {
    if (m_currentTarget)
        Drone->SetLookTarget(m_currentTarget->Position());
    else
        Drone->StopLookingAtTarget();

    if (m_state != ATTACK)
        return Drone->SetIdleTarget();
    const Vec3 overhead = m_currentTarget->Position() + Math::kUp * Drone->PreferredHeight();
    const Vec3 place = overhead + HMathUtils::FastNormalized(Drone->Position() - overhead) * kAttackDistance;
    // It trails its target. So where the player runs its way, it must be sent further than a clear place.
    Drone->SetTarget(place + WayOffPlayer(place) + WayOffPlayer(Drone->Position()));
}

void WeaponDroneModule::Aim() {
    const Vec3 way =
        m_state == IDLE ? Owner().Forward() : m_currentTarget->Position() + Math::kUp * kAimHeight - Position();
    DroneHover::TurnAlong(m_weapon->WeaponObject(), way, m_rotationSpeed);
}

bool WeaponDroneModule::DoAction() {
    if (m_state == IDLE || !m_currentTarget || m_currentTarget->IsDead())
        return false;
    const float reachSqr =
        m_weapon->ShootRange * m_weapon->ShootRange * Shortcuts::GameParameters().DroneShootRangeFactor.Value();
    if (Math::SqrLength(m_currentTarget->Position() - Position()) >= reachSqr) {
        m_weapon->StopAttacking();
        return false;
    }
    m_weapon->ShootNPC(m_currentTarget, m_damage);
    return true;
}
