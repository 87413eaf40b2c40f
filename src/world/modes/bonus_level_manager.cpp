/*
 * Takes the player to the arena, runs the fight there and brings him home. LoadBonusLevel builds
 * the island and starts a transition whose callback, Arrive, moves the player over and resets the
 * run through PrepareLevel. From then on OnUpdate spawns zombies, alternates the phases and raises
 * the difficulty for as long as m_canSpawnZombies is set. OnPlayerDeath clears that flag, turns
 * the fall into a victory and brings up the recap; ReturnToWorld then starts the way back, which
 * ends in Leave. m_phaseState decides both the spawners and the spawn interval in use.
 */
#include "world/modes/bonus_level_manager.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "core/camera/camera_shake.h"
#include "core/input/virtual_joystick.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "core/time/behaviour_ext.h"
#include "core/util/collection_helper.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/particles/particle_system.h"
#include "screens/hud/bubble_rv.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/health_bar.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/drones/drone_manager.h"
#include "world/level/level_logic.h"
#include "world/level/zombie_game_level.h"
#include "world/level/zombie_spawner.h"
#include "world/modes/away_mode.h"
#include "world/modes/bonus_level.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(BonusLevelManager, -950);

namespace {

constexpr Vec3 kArenaPosition{0, 0, -2000};
constexpr float kRecapDelay = 2.5f;
constexpr float kHeadStartLevels = 2; ///< The first zombies are this much weaker than the level's own.
constexpr float kTopSpeedFactor = 2;
// Bounds the redraws in GetZombieTypeToSpawn, which would otherwise never end while no type in the
// pool may appear.
constexpr int kTypeDraws = 10;

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

/// How many zombies that are each worth `value` make up `total`.
int CountFor(float total, int value) {
    // A total of 100 at 30 each gives 3.33, so 3 zombies. A value of 0 or less gives none instead
    // of a division by zero.
    return value > 0 ? Math::RoundToInt(total / static_cast<float>(value)) : 0;
}

} // namespace

void BonusLevelManager::Describe(Fields& fields) {
    fields.Required("m_bonusLevelTemplate", m_bonusLevelTemplate);
    fields.Required("m_bonusLevelRecap", m_bonusLevelRecap);
    fields.Required("m_enterBonusWorldTransition", m_enterBonusWorldTransition);
    fields.Required("m_exitBonusWorldTransition", m_exitBonusWorldTransition);
    fields.Required("m_onDeathTransition", m_onDeathTransition);
    fields.Required("m_softPhaseSpawnerAmount", m_softPhaseSpawnerAmount);
    fields.Required("m_softPhaseSpawnInterval", m_softPhaseSpawnInterval);
    fields.Required("m_hardPhaseSpawnInterval", m_hardPhaseSpawnInterval);
    fields.Required("m_softPhaseDuration", m_softPhaseDuration);
    fields.Required("m_hardPhaseDuration", m_hardPhaseDuration);
    fields.Required("m_goldZombieSpawnInterval", m_goldZombieSpawnInterval);
    fields.Required("m_gemZombieSpawnInterval", m_gemZombieSpawnInterval);
    fields.Required("m_zombieLevelUpInterval", m_zombieLevelUpInterval);
    fields.Required("m_timeZombieSpeedStartsIncreasing", m_timeZombieSpeedStartsIncreasing);
    fields.Required("m_zombieSpeedFactorPercentageIncrease", m_zombieSpeedFactorPercentageIncrease);
    fields.Required("m_timeSpawnIntervalStartsIncreasing", m_timeSpawnIntervalStartsIncreasing);
    fields.Required("m_spawnIntervalFactorPercentageIncrease", m_spawnIntervalFactorPercentageIncrease);
    fields.Required("m_maxSimultaneousZombieAmount", m_maxSimultaneousZombieAmount);
    fields.Required("m_endLevelCameraShakeProfile", m_endLevelCameraShakeProfile);
    fields.Optional("m_endLevelSound", m_endLevelSound);
    fields.Required("ZombiesWeights", ZombiesWeights);
    fields.Required("m_zombiesApparitionTime", m_zombiesApparitionTime);
    fields.Required("m_zombiesWorldIndexAppartition", m_zombiesWorldIndexAppartition);
}

void BonusLevelManager::OnLoaded() {
    // MayAppear indexes both tables by zombie type without a bounds check, so a short table has to
    // be refused here, at loading.
    if (std::ssize(m_zombiesApparitionTime) != EnumCount<EZombieType>() ||
        std::ssize(m_zombiesWorldIndexAppartition) != EnumCount<EZombieType>())
        throw AssetError("each apparition table needs one entry for each zombie type");
}

void BonusLevelManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void BonusLevelManager::OnStart() {
    if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>())
        player->OnDamageTaken.Add(this, &BonusLevelManager::OnPlayerHurt);
}

bool BonusLevelManager::LoadBonusLevel() {
    if (!AwayMode::CanEnter())
        return false;
    // Set before the transition starts, so IsInBonusLevel already holds while the player is still
    // on his way. PrepareLevel turns the spawning on later.
    m_isInBonusLevel = true;
    // Held until ReturnToWorld releases it; the two calls have to stay paired.
    LobbyFloor::Take(this, LobbyFloor::Claim::Cover);
    m_tankOffered = false;
    ++Shortcuts::SaveData().ArenaEnterCount;
    // The rest of the game goes by this flag, and the player may have declined before he changed his mind.
    Shortcuts::Get<LevelLogic>()->ForceSetLevelBonus(true);

    // Created ahead of the transition because Arrive reads the spawn point from this instance, as
    // UpdateValidSpawners does its spawners.
    m_bonusLevelInstance = Instantiate(m_bonusLevelTemplate, kArenaPosition);
    Shortcuts::Get<DroneManager>()->UnspawnDrone();
    // Stays blocked until the end of Arrive, so the player cannot move while he is being
    // transferred.
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
    StartRoutine(AwayMode::PlayTransition(m_enterBonusWorldTransition, Delegate<>(this, &BonusLevelManager::Arrive)));
    OnBonusLevelLoaded(m_bonusLevelInstance);
    return true;
}

void BonusLevelManager::Arrive() {
    UIViewManager::HideView(AwayMode::kArenaOfferView, true);
    const Vec3 spawn = m_bonusLevelInstance->SpawnTransform()->Position();
    Player().SetupNewSpawn(spawn);
    Shortcuts::Get<DroneManager>()->SpawnDrone();
    AwayMode::BringBots(spawn, false);
    // Guarded so that a failure in here, for example in a formula, does not keep the lines below
    // from setting the state and giving the input back.
    Log::Guard("BonusLevelManager", [this] { PrepareLevel(); });

    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
    if (Shortcuts::GameParameters().PanicPowerArena)
        PlayerController::EnablePanicButton();
}

// Resets what belongs to one visit. The order matters in two places: the phase is set before
// UpdateValidSpawners, which reads it, and m_currentLevel before SetDifficulty, which dereferences
// it.
void BonusLevelManager::PrepareLevel() {
    m_canSpawnZombies = true;
    m_livingZombies = 0;
    m_waveTimer = m_phaseTimer = 0;
    m_phaseState = BonusLevelPhaseState::SOFT;
    // Working copies, because LevelUp multiplies them during the visit. The described values stay
    // as they were for the next one.
    m_currentSoftPhaseSpawnInterval = m_softPhaseSpawnInterval;
    m_currentHardPhaseSpawnInterval = m_hardPhaseSpawnInterval;

    m_earnedCoins = m_earnedGems = m_killCount = 0;
    m_waveCount = 1;
    // The events are raised for the starting values too, so listeners drop the totals of the last
    // visit.
    OnEarnedCoinsChanged(m_earnedCoins);
    OnEarnedGemsChanged(m_earnedGems);
    OnKillCountChanged(m_killCount);
    OnWaveCountChanged(m_waveCount);

    UpdateValidSpawners();
    m_spawnedZombies.clear();
    m_currentLevel = Shortcuts::LevelManager().CurrentLevel().As<ZombieLevel>();
    LimitTreasure();
    SetDifficulty();
}

// Turns the reward caps for the level into numbers of zombies. A formula result of 200 in a world
// with multiplier 2 allows 400 coins; with 5 coins for a gold zombie and a VIP multiplier of 1
// each is worth 10, which makes 40 zombies. A VIP multiplier of 2 makes each worth 20 and leaves
// 20 zombies, so the cap on coins holds either way.
void BonusLevelManager::LimitTreasure() {
    const ZombieConfiguration& zombies = LevelLogic::ZombieConfiguration();
    const float world = Shortcuts::Get<WorldManager>()->GetCoinMultiplier();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const float vip = parameters.VipCoinMultiplier;
    const int level = Shortcuts::LevelManager().CurrentLevelIndex();

    m_maxGoldZombies =
        CountFor(FormulaOf(parameters.BonusLevelMaxCoinRewardFormula).Set("level", level).EvaluateFloat() * world,
                 Math::RoundToInt(world * static_cast<float>(zombies.gold.coin) * vip));
    // The world multiplier plays no part for gems. A result of 30 with a gem zombie worth 2 and a
    // VIP multiplier of 1.5 gives 30 / 3, so 10 zombies.
    m_maxGemZombies = CountFor(FormulaOf(parameters.BonusLevelMaxGemRewardFormula).Set("level", level).EvaluateFloat(),
                               Math::RoundToInt(vip * static_cast<float>(zombies.gem.coin)));
}

void BonusLevelManager::SetDifficulty() {
    const int level = Shortcuts::LevelManager().CurrentLevelIndex();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    // The level index gives a difficulty, the level's own factor scales it, and the second formula
    // turns the product into a zombie level.
    const float difficulty = FormulaOf(parameters.LevelDifficultyFormula).Set("level", level).EvaluateFloat() *
                             m_currentLevel->LevelDifficultyFactor;
    m_currentZombieSpeedFactor = m_currentLevel->ZombieSpeedFactor;
    // If the formula gives 12, the arena opens at 10 and reaches 12 after two calls of LevelUp.
    m_currentZombieLevel =
        FormulaOf(parameters.ZombieLevelFormula).Set("difficulty", difficulty).EvaluateFloat() - kHeadStartLevels;
    Shortcuts::Get<CrowdController>()->InitLevel(m_currentZombieLevel, *m_currentLevel);
}

void BonusLevelManager::OnUpdate() {
    const float interval = GetSpawnInterval();
    // An interval of 0 would take nothing off m_spawnTimer in the loop below and fill the arena up
    // to its cap within one frame. The return comes before every timer, so phases, treasure and
    // levels stand still as well.
    if (!m_canSpawnZombies || interval <= 0)
        return;
    // Runs on through all waves of the visit. The thresholds in MayAppear and LevelUp are compared
    // with it.
    m_waveTimer += Time::Delta();

    // The timer runs on while the arena is full, so zombies come in a burst when there is room again.
    m_spawnTimer += Time::Delta();
    // Subtracting the interval instead of zeroing the timer keeps the remainder: with an interval
    // of 0.5, a timer at 1.3 spawns two zombies and leaves 0.3 for the next frame.
    while (m_spawnTimer > interval && static_cast<float>(m_livingZombies) < m_maxSimultaneousZombieAmount) {
        m_spawnTimer -= interval;
        SpawnZombie();
    }

    // May switch the phase, but the interval was read above, so the new phase's own interval
    // applies from the next frame.
    AdvancePhase();
    // Gold and gem zombies come on timers of their own and do not wait for room under the cap.
    // They still count as living, so they take up room for the ordinary ones.
    AdvanceTreasure(EZombieType::GOLD, m_goldSpawnTimer, m_goldZombieSpawnInterval, m_maxGoldZombies);
    AdvanceTreasure(EZombieType::GEM, m_gemSpawnTimer, m_gemZombieSpawnInterval, m_maxGemZombies);
    m_zombieLevelUpTimer += Time::Delta();
    if (m_zombieLevelUpTimer > m_zombieLevelUpInterval)
        LevelUp();
}

void BonusLevelManager::AdvancePhase() {
    m_phaseTimer += Time::Delta();
    if (m_phaseTimer <= GetCurrentPhaseDuration())
        return;
    // Time beyond the end of the phase is dropped, not carried into the next one.
    m_phaseTimer = 0;
    SwitchState();
    // Back in SOFT means that a HARD phase has just ended, which completes a wave. The switch from
    // SOFT to HARD leaves the count alone.
    if (m_phaseState == BonusLevelPhaseState::SOFT) {
        ++Shortcuts::SaveData().ArenaWaveFinishedCount;
        OnWaveCountChanged(++m_waveCount);
    }
}

void BonusLevelManager::SwitchState() {
    using enum BonusLevelPhaseState;
    m_phaseState = m_phaseState == SOFT ? HARD : SOFT;
    UpdateValidSpawners();
}

// Picks the spawners for the phase that has just been set, so it has to run after each change of
// m_phaseState. With 8 spawners and an amount of 3, SOFT gets 3 random ones and HARD gets all 8.
void BonusLevelManager::UpdateValidSpawners() {
    std::vector<Ref<ZombieSpawner>>& spawners = m_bonusLevelInstance->ZombieSpawners();
    auto count = std::ssize(spawners);
    if (m_phaseState == BonusLevelPhaseState::SOFT) {
        // Shuffles the island's own list in place, as `spawners` is a reference; the first `count`
        // entries are then a random choice without repeats.
        CollectionHelper::Shuffle(spawners);
        // An amount of 0 or less is raised to 1, and one above the number of spawners is cut to
        // it, which keeps the range below within the list.
        count = std::min<std::ptrdiff_t>(count, std::max(m_softPhaseSpawnerAmount, 1));
    }
    m_validSpawners.assign(spawners.begin(), spawners.begin() + count);
}

void BonusLevelManager::AdvanceTreasure(EZombieType type, float& timer, float interval, int limit) {
    timer += Time::Delta();
    // The timer is reset only by a spawn. While the type may not appear yet it keeps growing, and
    // the first zombie comes in the first frame that allows it. The limit is on all spawned
    // zombies of the type in this visit, dead ones and those drawn by weight included.
    if (timer > interval && MayAppear(type) && m_spawnedZombies[type] < limit) {
        timer = 0;
        SpawnZombie(type);
    }
}

// Raises the zombie level at once, but speed and spawn intervals only after m_waveTimer has passed
// their own thresholds.
void BonusLevelManager::LevelUp() {
    m_zombieLevelUpTimer = 0;
    ++m_currentZombieLevel;
    // The limit is tested before the multiplication, so the last step may go past it: with a
    // factor of 1.1, 1.9 becomes 2.09 and then stays.
    if (m_waveTimer > m_timeZombieSpeedStartsIncreasing && m_currentZombieSpeedFactor < kTopSpeedFactor)
        m_currentZombieSpeedFactor *= m_zombieSpeedFactorPercentageIncrease;
    if (m_waveTimer > m_timeSpawnIntervalStartsIncreasing) {
        // A factor below 1 makes zombies come faster: 0.9 takes an interval of 0.5 to 0.45. Both
        // phases are scaled together, whichever is running.
        m_currentSoftPhaseSpawnInterval *= m_spawnIntervalFactorPercentageIncrease;
        m_currentHardPhaseSpawnInterval *= m_spawnIntervalFactorPercentageIncrease;
    }
    CrowdController& crowd = *Shortcuts::Get<CrowdController>();
    crowd.InitLevel(m_currentZombieLevel, *m_currentLevel);
    crowd.SetBonusLevelBaseZombieSpeedFactor(m_currentZombieSpeedFactor);
}

bool BonusLevelManager::MayAppear(EZombieType type) const {
    const auto index = static_cast<std::size_t>(type);
    return m_waveTimer > m_zombiesApparitionTime[index] &&
           Shortcuts::Get<WorldManager>()->GetCurrentWorldIndex() >= m_zombiesWorldIndexAppartition[index];
}

// Draws again when a type may not appear yet. If half of the draws are barred, all ten fail about
// once in a thousand calls; NORMAL is then returned without asking MayAppear, so there is a result
// even when nothing else is allowed.
EZombieType BonusLevelManager::GetZombieTypeToSpawn() const {
    for (int draw = 0; draw < kTypeDraws; ++draw) {
        if (const EZombieType type = ZombiesWeights.PickRandom(); MayAppear(type))
            return type;
    }
    return EZombieType::NORMAL;
}

void BonusLevelManager::SpawnZombie(EZombieType type) {
    // With no valid spawner `at` throws, before either counter below has moved.
    m_validSpawners.at(Random::Range(0, static_cast<int>(m_validSpawners.size())))->SpawnZombie(type, 0);
    ++m_spawnedZombies[type];
    ++m_livingZombies;
}

float BonusLevelManager::GetSpawnInterval() const {
    return m_phaseState == BonusLevelPhaseState::SOFT ? m_currentSoftPhaseSpawnInterval
                                                      : m_currentHardPhaseSpawnInterval;
}

float BonusLevelManager::GetCurrentPhaseDuration() const {
    return m_phaseState == BonusLevelPhaseState::SOFT ? m_softPhaseDuration : m_hardPhaseDuration;
}

void BonusLevelManager::OnZombieKilled() {
    // Goes by the flag that LoadBonusLevel forces on, so kills in other levels leave the arena's
    // counters alone.
    if (!Shortcuts::Get<LevelLogic>()->IsCurrentLevelBonus())
        return;
    // Makes room under the cap that OnUpdate checks before it spawns.
    --m_livingZombies;
    ++Shortcuts::SaveData().ArenaKillCount;
    OnKillCountChanged(++m_killCount);
}

void BonusLevelManager::OnPlayerHurt() {
    // With `TankInArena` the tank waits on the island instead.
    if (m_isInBonusLevel && !m_tankOffered && !Shortcuts::GameParameters().TankInArena)
        m_tankOffered = AwayMode::TryOfferTank();
}

void BonusLevelManager::OnPlayerDeath() {
    // Ends the spawning and doubles as the guard: a second call in the same visit finds the flag
    // cleared and does nothing.
    if (!std::exchange(m_canSpawnZombies, false))
        return;
    // Keeps the player from being killed while the transition runs. The callback below removes the
    // token under the same key.
    Player().IsImmortal.AddToken(this);

    ParticleSystem& explosion = *m_bonusLevelInstance->EndLevelExplosionFx();
    explosion.Owner().SetPosition(Player().Position());
    explosion.Play();
    m_endLevelCameraShakeProfile->AddTrauma(1);
    Audio::Play(m_endLevelSound);
    if (const Ref<BubbleRV> bubble = Shortcuts::Get<BubbleRV>())
        bubble->Hide();

    // StripZombies runs right here, as the capture is initialised, while the zombies it returns
    // are killed only when the transition calls back.
    const auto win = [this, zombies = AwayMode::StripZombies()] {
        Shortcuts::GameStateManager().SetState(EGameState::VICTORY);
        AwayMode::KillZombies(zombies);
        Player().IsImmortal.RemoveToken(this);
    };
    StartRoutine(AwayMode::PlayTransition(m_onDeathTransition, Delegate<>(this, win)));

    // Timed from the fall and independent of the transition above.
    BehaviourExt::InvokeAfter(this, kRecapDelay, [this] {
        Shortcuts::Get<VirtualJoystick>()->ReleaseJoystick();
        UIViewManager::ShowView(m_bonusLevelRecap->Name());
    });
}

Earnings BonusLevelManager::UnclaimedEarnings() const {
    // ReturnToWorld clears m_isInBonusLevel before its transition starts, so the earnings stop
    // being reported as unclaimed from that moment.
    const bool isOver = Shortcuts::GameStateManager().State() == EGameState::VICTORY;
    return m_isInBonusLevel && isOver ? Earnings{m_earnedCoins, m_earnedGems} : Earnings{};
}

void BonusLevelManager::ReturnToWorld() {
    // A second call during the way back finds the flag cleared, so Leave is not started twice for
    // one visit.
    if (!std::exchange(m_isInBonusLevel, false))
        return;
    LobbyFloor::Release(this);
    Shortcuts::Get<DroneManager>()->UnspawnDrone();
    StartRoutine(AwayMode::PlayTransition(m_exitBonusWorldTransition, Delegate<>(this, &BonusLevelManager::Leave)));
    OnBonusLevelExit();
}

void BonusLevelManager::Leave() {
    Player().SetupNewSpawn(AwayMode::Home());
    if (const Ref<HealthBar>& bar = Player().HealthBar())
        bar->ResetScale();
    AwayMode::BringBots(AwayMode::Home(), false);
    Shortcuts::Get<DroneManager>()->SpawnDrone();
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
    // Comes after the player and the bots have been moved home, so the ground is not taken from
    // under them.
    m_bonusLevelInstance->Owner().Destroy();
    TryPlayInterstatialAd();
}

void BonusLevelManager::TryPlayInterstatialAd() {
    if (Shortcuts::GameParameters().EnableInterstitialOnBonusLevelExit)
        LevelLogic::PlayInterstitialAfterLevel();
}
