#include "world/level/zombie_spawner.h"

#include "combat/zombies/crowd_controller.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/math/random.h"
#include "ui_framework/widgets/spawn_alert_icon.h"
#include "world/base/barricade.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(ZombieSpawner);
REGISTER_COMPONENT(ZombieSpawnerArc);

void ZombieSpawner::Describe(Fields& fields) {
    fields.Optional("m_barricade", m_barricade);
    fields.Optional("m_alertIcon", m_alertIcon);
}

void ZombieSpawner::OnEnable() {
    if (m_barricade)
        m_barricade->OnDisableBarricade.Add(this, &ZombieSpawner::OnDisableBarricade);
    Shortcuts::Get<LevelLogic>()->RegisterSpawner(this);
    Shortcuts::GameStateManager().RegisterOnExitState(EGameState::INGAME, {this, &ZombieSpawner::OnGameEnd});
}

void ZombieSpawner::OnDisable() {
    if (m_barricade)
        m_barricade->OnDisableBarricade.Remove(this, &ZombieSpawner::OnDisableBarricade);
    if (const Ref<LevelLogic> logic = Shortcuts::Get<LevelLogic>())
        logic->UnregisterSpawner(this);
    if (const Ref<GameStateManager> states = Shortcuts::Get<GameStateManager>())
        states->UnregisterOnExitState(EGameState::INGAME, {this, &ZombieSpawner::OnGameEnd});
}

void ZombieSpawner::OnDisableBarricade() {
    if (Owner().IsActive())
        Owner().SetActive(false);
}

void ZombieSpawner::SpawnZombie(EZombieType zombieType, int wave) {
    ReleaseAt(Position(), zombieType, wave);
}

std::shared_ptr<ZombieInfo> ZombieSpawner::ReleaseAt(Vec3 position, EZombieType zombieType, int wave) {
    const Ref<Object> zombie =
        CrowdController::SpawnZombieObject(zombieType, position, Math::Euler(0, Random::Value() * 360, 0));
    return Shortcuts::Get<CrowdController>()->RegisterZombie(zombie, m_barricade, zombieType, wave);
}

void ZombieSpawnerArc::Describe(Fields& fields) {
    ZombieSpawner::Describe(fields);
    fields.Optional("m_radius", m_radius);
    fields.Optional("m_angle", m_angle);
    fields.Optional("m_anglesRange", m_anglesRange);
    fields.Optional("m_newSpawnPosition", m_newSpawnPosition);
    fields.Optional("m_modifySpawnPosition", m_modifySpawnPosition);
}

void ZombieSpawnerArc::OnStart() {
    if (m_modifySpawnPosition && Shortcuts::GameParameters().DynamicSpawnPosition)
        Owner().SetLocalPosition(m_newSpawnPosition);
}

void ZombieSpawnerArc::SpawnZombie(EZombieType zombieType, int wave) {
    Vec3 centre = Position();
    float radius = m_radius;
    // A digger starts half way in.
    if (zombieType == EZombieType::DIGGER && GetBarricade()) {
        centre = (centre + GetBarricade()->Position()) / 2.0f;
        radius /= 2;
    }
    const float angle = m_angle + Random::Range(-m_anglesRange / 2, m_anglesRange / 2);
    const Vec3 point = centre + Math::Euler(0, angle, 0) * Math::kForward * radius;
    TrackableZombies().push_back(ReleaseAt(point, zombieType, wave));

    if (AlertIcon() && !Shortcuts::Get<LevelLogic>()->IsInAlternateMode())
        AlertIcon()->RaiseAlert();
}
