#include "world/intro/scenario_zombies.h"

#include "combat/h_math_utils.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "engine/animation/crowd_animator.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/physics/rigidbody.h"
#include "world/intro/world_scenario.h"

REGISTER_COMPONENT(ScenarioZombie);
REGISTER_COMPONENT(ScenarioZombieSpawn);
REGISTER_COMPONENT(ScenarioZombieCluster);

namespace {

constexpr float kTurnRate = 0.9f * 7; ///< The share of the remaining turn made in a second.

} // namespace

void ScenarioZombie::Init(ZombiePtr zombie, const Ref<ScenarioWaypoint>& waypoint) {
    m_zombieInfo = std::move(zombie);
    m_currentWaypoint = waypoint;
    if (const Ref<CrowdAnimator>& animator = m_zombieInfo->CrowdAnimation) {
        const int run = m_zombieInfo->ZOMBIE_RUN_ANIM_ID();
        animator->Play(run);
        // Or the whole horde would march in step.
        animator->SetCurrentFrame(Random::Value() * animator->ClipLength(run) * CrowdAnimator::kFramesPerSecond);
    }
}

void ScenarioZombie::OnPhysicsStep() {
    if (!m_currentWaypoint)
        return;
    const Vec3 direction = HMathUtils::FastNormalized(m_currentWaypoint->Position() - Position());
    m_zombieInfo->Rigidbody->SetVelocity(direction * m_zombieInfo->Speed());
    m_zombieInfo->TurnToward(m_currentWaypoint->Position(), Time::kPhysicsStep * kTurnRate);
}

void ScenarioZombieSpawn::Describe(Fields& fields) {
    fields.Optional("m_zombieType", m_zombieType);
    fields.Required("m_baseSpeed", m_baseSpeed);
    fields.Required("m_baseHealth", m_baseHealth);
    fields.Optional("m_firstWaypoint", m_firstWaypoint);
}

void ScenarioZombieSpawn::SpawnZombie() {
    const Ref<Object> object =
        CrowdController::SpawnZombieObject(m_zombieType, Position(), Math::Euler(0, Random::Range(0.0f, 360.0f), 0));
    const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->RegisterZombie(object, nullptr, m_zombieType, 0);
    zombie->IsFakeZombie = true;
    zombie->SetSpeed(m_baseSpeed * zombie->GetSpeedFactor());
    zombie->Health = zombie->MaxHealth = zombie->LastHealth = m_baseHealth * zombie->GetHealthFactor();
    zombie->PreventHealthBar = true;
    object->AddComponent<ScenarioZombie>()->Init(zombie, m_firstWaypoint);
    m_lastSpawnZombie = zombie;
}

void ScenarioZombieCluster::Describe(Fields& fields) {
    fields.Operation("Spawn", this, &ScenarioZombieCluster::Spawn);
}

void ScenarioZombieCluster::Spawn() {
    for (const Ref<ScenarioZombieSpawn>& spawn : GetComponentsInChildren<ScenarioZombieSpawn>())
        spawn->SpawnZombie();
}

std::vector<ZombiePtr> ScenarioZombieCluster::GetSpawnedZombies() const {
    std::vector<ZombiePtr> zombies;
    for (const Ref<ScenarioZombieSpawn>& spawn : GetComponentsInChildren<ScenarioZombieSpawn>()) {
        if (const ZombiePtr& zombie = spawn->LastSpawnZombie(); zombie && !zombie->IsDead() && !zombie->IsDespawned())
            zombies.push_back(zombie);
    }
    return zombies;
}
