/*
 * Keeps each zombie record in two places, a list in spawning order and a map from scene object to
 * record, and the two must change together. An Init call first sets the base stats of the level;
 * RegisterZombie then copies them into each new record, so later changes to the base do not reach
 * zombies already registered through it. A death runs from OnZombieKilled, which counts it and
 * tells the killer and the listeners, to UnregisterZombie, which gives the object back to its
 * pool. Entering the lobby clears the whole crowd without counting kills.
 */
#include "combat/zombies/crowd_controller.h"

#include "combat/layer_helper.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_shake.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "remote_config/tuning/game_parameter_ab_applier.h"
#include "world/base/barricade.h"
#include "world/level/zombie_game_level.h"
#include "world/modes/infinite_mode.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(CrowdController);

namespace {

constexpr std::size_t kExpectedZombies = 500;
constexpr float kSpeedSpread = 0.2f;

// The value of the enum is the index, so the templates must stand in the order of EZombieType. A
// type beyond the end of the list throws.
const Ref<Object>& TemplateOf(EZombieType type) {
    return Shortcuts::Get<MasterPoolReference>()->ZombieTemplates().at(static_cast<std::size_t>(type));
}

const WorldDefinition& CurrentWorld() {
    return *Shortcuts::Get<WorldManager>()->CurrentWorldDefinition();
}

/// By the world's remote health formula if there is one that works, or else by its own.
float HealthIn(const WorldDefinition& world, float zombieLevel) {
    const auto& remote = GameParameterABApplier::ZombieHealths();
    if (const auto entry = remote.find(world.WorldIndex); entry != remote.end()) {
        try {
            return Formula(entry->second).Set("zombie_level", zombieLevel).EvaluateFloat();
        } catch (const FormulaError&) {
            // A broken remote formula must not stop the level.
        }
    }
    // Reached when the world has no remote entry and also when that entry failed. An error in this
    // formula is not caught here.
    return Formula(world.ZombieHealthFormula).Set("zombie_level", zombieLevel).EvaluateFloat();
}

float CoinsOf(float zombieLevel) {
    return FormulaOf(Shortcuts::GameParameters().ZombieCoinFormula).Set("zombie_level", zombieLevel).EvaluateFloat();
}

} // namespace

void CrowdController::Describe(Fields& fields) {
    fields.Optional("KamikazeExplosionSound", KamikazeExplosionSound);
    fields.Optional("FrozenZombieExplosionSound", FrozenZombieExplosionSound);
    fields.Optional("GoldGemZombieKill", GoldGemZombieKill);
    fields.Optional("SpitterShotSound", SpitterShotSound);
    fields.Required("KamikazeShakeProfile", KamikazeShakeProfile);
    fields.Required("KamikazeExplosionLayerMask", KamikazeExplosionLayerMask);
    fields.Required("FrozenExplosionLayerMask", FrozenExplosionLayerMask);
    fields.Required("m_shakeProfile", m_shakeProfile);
}

void CrowdController::OnCreate() {
    Shortcuts::InitSingleton(this);
    // Up to this many zombies can be added before the list has to move its storage.
    m_zombies.reserve(kExpectedZombies);
    m_zombiesByObject.reserve(kExpectedZombies);
    m_zombieToDespawn.reserve(kExpectedZombies);

    std::vector<int>& kills = Shortcuts::SaveData().ZombieTypeKillCount;
    // Only ever grows the list: a save that knows fewer types gets zeros for the rest, and a
    // longer one keeps its counts. OnZombieKilled indexes it by type and throws if it is too
    // short.
    kills.resize(std::max<std::size_t>(kills.size(), EnumCount<EZombieType>()));
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &CrowdController::OnLobby});
}

void CrowdController::OnStart() {
    const Ref<MasterPoolReference> pools = Shortcuts::Get<MasterPoolReference>();
    if (pools && std::ssize(pools->ZombieTemplates()) != EnumCount<EZombieType>())
        Log::Error("The pools need one zombie template for each type, in the order of EZombieType");
}

void CrowdController::InitLevel(float zombieSpawnLevel, const ZombieLevel& zombieGameLevel) {
    InitLevel(zombieSpawnLevel, zombieGameLevel.ZombieSpeedFactor);
}

void CrowdController::InitLevel(float zombieSpawnLevel, float zombieSpeedFactor) {
    const WorldDefinition& world = CurrentWorld();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const int level = Shortcuts::LevelManager().CurrentLevelIndex();
    // In the arena, too, the level that the player has reached says how tough the zombies are.
    const Ref<ZombieLevel> reached = Shortcuts::LevelManager().GetLevelToLoad().As<ZombieLevel>();
    // Must come before the speed is worked out below, because SpeedFactorOfLevel reads this field.
    m_zombieSpawnLevel = zombieSpawnLevel;
    // World health times a factor that depends on the level: 200 from the world and a factor of
    // 1.5 give 300. If the level to load is not a ZombieLevel, its own factor counts as 1.
    m_baseZombieHealth =
        HealthIn(world, zombieSpawnLevel) * FormulaOf(parameters.ZombieHealthFactorFormula)
                                                .Set("zombie_level", zombieSpawnLevel)
                                                .Set("level", level)
                                                .Set("level_factor", reached ? reached->ZombieHealthFactor : 1)
                                                .EvaluateFloat();
    m_baseZombieCoin = CoinsOf(zombieSpawnLevel);
    m_baseZombieSpeed = world.MaxZombieSpeed * zombieSpeedFactor * SpeedFactorOfLevel();
    m_baseZombieBarricadeDamageMultiplier =
        FormulaOf(parameters.ZombieBarricadeDamageFactorFormula).Set("level", level).EvaluateFloat();
    m_baseZombieAttack = world.ZombieDamageFactor;
}

// Health comes from the mode's formula alone, without the factor that InitLevel applies, and
// attack is a flat 1. Coins and the speed factor use the same formulas as in other levels.
void CrowdController::InitInfiniteWaveLevel(float zombieSpawnLevel, float zombieSpeedFactor,
                                            const InfiniteModeConfiguration& modeConfig) {
    m_zombieSpawnLevel = zombieSpawnLevel;
    m_baseZombieHealth = Formula(modeConfig.zombieHealthFormula).Set("zombie_level", zombieSpawnLevel).EvaluateFloat();
    m_baseZombieCoin = CoinsOf(zombieSpawnLevel);
    m_baseZombieSpeed = modeConfig.zombieBaseSpeed * zombieSpeedFactor * SpeedFactorOfLevel();
    m_baseZombieAttack = 1;
}

// Replaces the speed only. The spawn level of the last Init call still goes into the factor, so
// this has to follow one.
void CrowdController::SetBonusLevelBaseZombieSpeedFactor(float speed) {
    m_baseZombieSpeed = CurrentWorld().MaxZombieSpeed * speed * SpeedFactorOfLevel();
}

float CrowdController::SpeedFactorOfLevel() {
    return FormulaOf(Shortcuts::GameParameters().ZombieSpeedFactorFormula)
        .Set("zombie_level", m_zombieSpawnLevel)
        .Set("level", Shortcuts::LevelManager().CurrentLevelIndex())
        .EvaluateFloat();
}

float CrowdController::GetKamikazeDamage(float zombieLevel) {
    return FormulaOf(Shortcuts::GameParameters().KamikazeDamageFormula)
        .Set("zombie_level", zombieLevel)
        .EvaluateFloat();
}

// The map is keyed by the object's address, so this costs no walk through the crowd.
ZombiePtr CrowdController::Find(const Object& zombieObject) const {
    const auto entry = m_zombiesByObject.find(&zombieObject);
    return entry == m_zombiesByObject.end() ? nullptr : entry->second;
}

ZombiePtr CrowdController::ZombieOf(const Collider& collider) {
    // Testing the layer first spares the singleton and map lookups for whatever is not a zombie.
    return LayerHelper::IsZombieLayer(collider.Layer()) ? Shortcuts::Get<CrowdController>()->Find(collider) : nullptr;
}

Ref<Object> CrowdController::SpawnZombieObject(EZombieType zombieType, Vec3 position, const Quat& rotation) {
    return MasterPool::SpawnObject(TemplateOf(zombieType), position, rotation);
}

ZombiePtr CrowdController::RegisterZombie(const Ref<Object>& zombieObject, const Ref<Barricade>& barricade,
                                          EZombieType zombieType, int wave) {
    const auto zombie = std::make_shared<ZombieInfo>(zombieObject, zombieType);
    zombie->WaveIndex = wave;
    zombie->Barricade = barricade;
    zombie->Level = m_zombieSpawnLevel;
    // Spreads the crowd out: a base speed of 2 gives each zombie something from 1.6 to 2.4.
    zombie->SetSpeed(m_baseZombieSpeed * Random::Range(1 - kSpeedSpread, 1 + kSpeedSpread));
    zombie->Init(m_baseZombieHealth, m_baseZombieAttack, m_baseZombieCoin);
    // The record is complete by now, and it is already in the list and the map when listeners hear
    // of a boss.
    AddZombie(zombie);
    if (zombie->LeadsLevel())
        OnBossArrivedEvent(*zombie);
    return zombie;
}

void CrowdController::AddZombie(const ZombiePtr& zombieInfo) {
    // The map's operator creates an empty entry for a new object, so the exchange returns null and
    // nothing is replaced. If the object still had a record, that one is despawned and leaves the
    // list, while the object itself stays in play for the new record.
    if (const ZombiePtr replaced = std::exchange(m_zombiesByObject[zombieInfo->ZombieObject.Get()], zombieInfo)) {
        Log::Info("wtf");
        replaced->OnDespawn();
        std::erase(m_zombies, replaced);
    }
    m_zombies.push_back(zombieInfo);
}

void CrowdController::OnZombieKilled(ZombieInfo& zombieInfo, const Ref<IZombieKiller>& killer) {
    GameSaveData& save = Shortcuts::SaveData();
    ++save.KillCount;
    ++save.ZombieTypeKillCount.at(static_cast<std::size_t>(zombieInfo.ZombieType));
    ++Shortcuts::Get<WorldManager>()->CurrentWorldData().KillCount;
    if (killer)
        killer->OnKillZombie(zombieInfo);
    // Killer and listeners come before UnregisterZombie, which may put the object back into its
    // pool.
    OnZombieKilledEvent(zombieInfo, killer);
    UnregisterZombie(zombieInfo, true);
}

void CrowdController::UnregisterZombie(ZombieInfo& zombieInfo, bool removeFromList) {
    // Holds a strong reference, because the erasures below may drop the last others while the
    // zombie is still in use.
    const ZombiePtr zombie = zombieInfo.shared_from_this();
    // A zombie that is already despawned skips this block, so its object is not returned twice; it
    // can still be taken off the list below.
    if (!zombie->IsDespawned()) {
        zombie->OnDespawn();
        m_zombiesByObject.erase(zombie->ZombieObject.Get());
        // An object that did not come from a pool is left where it is.
        if (zombie->IsPooled)
            MasterPool::ReturnObject(TemplateOf(zombie->ZombieType), zombie->ZombieObject);
    }
    if (removeFromList)
        std::erase(m_zombies, zombie);
}

void CrowdController::OnLobby() {
    // Passes false because erasing from the list would upset this loop; the list is emptied in one
    // go afterwards.
    for (const ZombiePtr& zombie : m_zombies)
        UnregisterZombie(*zombie, false);
    m_zombies.clear();
}

void CrowdController::OnPlayerChangeRoom() {
    // Only sets a flag; no path is worked out here.
    for (const ZombiePtr& zombie : m_zombies)
        zombie->IsPlayerPathDirty = true;
}

void CrowdController::SetAllZombiesToIdle() {
    for (const ZombiePtr& zombie : m_zombies)
        zombie->ChangeState(ZombieInfo::EZombieState::IDLE);
}

void CrowdController::ResetAllZombiesState() {
    // Applies to the whole list, including zombies that were registered without a barricade and
    // were waiting in NONE.
    for (const ZombiePtr& zombie : m_zombies)
        zombie->ChangeState(ZombieInfo::EZombieState::RUN);
}
