#include "world/modes/infinite_mode_wave_logic.h"

#include "combat/player/player_controller.h"
#include "combat/powerups/powerups_manager.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/items/inventory.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/modes/infinite_wave.h"
#include "world/modes/infinite_world.h"

REGISTER_COMPONENT(InfiniteModeWaveLogic, -950);

namespace {

constexpr float kUpgradeDelay = 1;
constexpr int kMaxLoops = 500;
constexpr float kShareOffTheSides = 0.75f;
// A zombie that is farther than this from the player comes back in on the other side.
constexpr float kReachAside = 21;
constexpr float kReachAhead = 45;
constexpr float kReachBehind = 30;

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

/// A broken formula is logged and pays nothing, and the run goes on.
int RewardOf(const Formula& formula) {
    int reward = 0;
    Log::Guard("InfiniteModeWaveLogic", [&] { reward = formula.EvaluateInt(); });
    return reward;
}

float EitherSide(float extent) {
    return Random::Value() > 0.5f ? extent : -extent;
}

} // namespace

void InfiniteModeWaveLogic::Bounds::Describe(Fields& fields) {
    fields.Optional("centre", centre);
    fields.Required("extents", extents);
}

void InfiniteModeWaveLogic::Describe(Fields& fields) {
    fields.Required("m_infiniteWaveList", m_infiniteWaveList);
    fields.Required("m_spawnBounds", m_spawnBounds);
    fields.Optional("m_zombieSpeedFactorPercentageIncrease", m_zombieSpeedFactorPercentageIncrease);
}

void InfiniteModeWaveLogic::OnCreate() {
    Shortcuts::InitSingleton(this);
}

bool InfiniteModeWaveLogic::IsBossWave() const {
    return m_currentWave && Strings::EqualsIgnoringCase(m_currentWave->LevelTag(), "boss");
}

float InfiniteModeWaveLogic::GetCompletionPercent() const {
    return TotalZombies > 0 ? static_cast<float>(KilledZombies) / static_cast<float>(TotalZombies) : 0;
}

int InfiniteModeWaveLogic::GetGemsForWave() {
    return RewardOf(m_gemsPerWaveFormula.Set("wave_index", m_waveIndex));
}

void InfiniteModeWaveLogic::Setup(const Ref<InfiniteWorld>& world, bool isDifficultMode) {
    m_infiniteWorld = world;
    m_currentModeConfiguration = InfiniteMode::InfiniteModeData().Of(isDifficultMode);
    m_levelDifficultyFormula = Formula(m_currentModeConfiguration.levelDifficultyFormula);
    m_zombieLevelFormula = Formula(m_currentModeConfiguration.zombieLevelFormula);
    m_gemsPerWaveFormula = Formula(m_currentModeConfiguration.gemsPerBossWaveFormula);
    m_coinsPerWaveFormula = Formula(m_currentModeConfiguration.coinRewardPerWaveFormula);

    m_waveIndex = 0;
    m_currentSpeedFactor = 1;
    KillCount = EarnedWeaponTokens = EarnedGems = EarnedCoins = 0;
    m_isUpgradeDue = false;
    m_upgradeOffer.Stop();
    ScheduleNextPickup();
}

void InfiniteModeWaveLogic::StartCurrentWave() {
    m_currentWave = m_infiniteWaveList->Waves[GetWaveIndexToLoad()];
    SetDifficulty();
    DrawZombies();
    KilledZombies = SpawnedZombies = 0;
    m_spawnTimer = 0;
    m_spawnZombieInterval = m_currentWave->ZombieSpawnTime / static_cast<float>(std::max(TotalZombies, 1));
    m_canSpawnZombies = true;
    OnWaveStart(m_waveIndex);
}

int InfiniteModeWaveLogic::GetWaveIndexToLoad() const {
    const int count = static_cast<int>(m_infiniteWaveList->Waves.size());
    if (count == 1 || m_waveIndex < count)
        return std::min(m_waveIndex, count - 1);

    const int loopStart = Math::Clamp(m_infiniteWaveList->LoopLevelIndex, 0, count - 1);
    const int loopLength = count - loopStart;
    const int pastTheEnd = m_waveIndex - count;
    if (m_infiniteWaveList->LoopLevelIndex >= count || pastTheEnd / loopLength > kMaxLoops)
        Log::Error("Infinite loop in InfiniteModeWaveLogic.GetWaveIndexToLoad(). Fix your data");
    return loopStart + pastTheEnd % loopLength;
}

void InfiniteModeWaveLogic::SetDifficulty() {
    m_currentSpeedFactor += m_zombieSpeedFactorPercentageIncrease;
    const float speedFactor = m_currentSpeedFactor * m_currentWave->ZombieSpeedFactor;
    CrowdController& crowd = *Shortcuts::Get<CrowdController>();
    const bool isSet = Log::Guard("InfiniteModeWaveLogic", [&] {
        const float difficulty =
            m_levelDifficultyFormula.Set("level", m_waveIndex).EvaluateFloat() * m_currentWave->LevelDifficultyFactor;
        crowd.InitInfiniteWaveLevel(m_zombieLevelFormula.Set("difficulty", difficulty).EvaluateFloat(), speedFactor,
                                    m_currentModeConfiguration);
    });
    // A run ends only by the player's death, so even with a broken formula its zombies must be able to reach him.
    if (!isSet)
        crowd.InitLevel(static_cast<float>(m_waveIndex), speedFactor);
}

void InfiniteModeWaveLogic::DrawZombies() {
    // The same wave of every run is drawn alike, and leaves the rest of the game's luck alone.
    RandomGenerator chance(m_waveIndex);
    m_zombiesToSpawn.clear();
    for (int type = 0; const ZombieSpawnInfo& info : m_currentWave->ZombieSpawnInfos) {
        if (chance.Value() <= info.SpawnProbability)
            m_zombiesToSpawn.insert(m_zombiesToSpawn.end(), info.Amount, static_cast<EZombieType>(type));
        ++type;
    }
    TotalZombies = static_cast<int>(m_zombiesToSpawn.size());
}

void InfiniteModeWaveLogic::ResumeSpawn() {
    m_canSpawnZombies = true;
    m_isUpgradeDue = false;
}

void InfiniteModeWaveLogic::OnUpdate() {
    if (!InfiniteMode::IsRunning() || !m_currentWave)
        return;
    if (m_canSpawnZombies && HasZombiesLeftToSpawn()) {
        m_spawnTimer += Time::Delta();
        while (m_spawnTimer > m_spawnZombieInterval && HasZombiesLeftToSpawn()) {
            m_spawnTimer -= m_spawnZombieInterval;
            SpawnZombie();
        }
    }
    if (KilledZombies >= TotalZombies)
        CompleteWave();
}

void InfiniteModeWaveLogic::SpawnZombie() {
    ++SpawnedZombies;
    const auto entry = m_zombiesToSpawn.begin() + Random::Range(0, static_cast<int>(m_zombiesToSpawn.size()));
    const EZombieType type = *entry;
    m_zombiesToSpawn.erase(entry);

    const Vec3 position = GetZombieSpawnPosition();
    const Ref<Object> zombie =
        CrowdController::SpawnZombieObject(type, position, Math::Euler(0, Random::Value() * 360, 0));
    Shortcuts::Get<CrowdController>()->RegisterZombie(zombie, m_infiniteWorld->Barricade(), type, 0);
}

Vec3 InfiniteModeWaveLogic::GetZombieSpawnPosition() const {
    const Vec3 extents = m_spawnBounds.extents;
    const Vec3 offset = Random::Value() > kShareOffTheSides
                            ? Vec3{EitherSide(extents.x), 0, Random::Range(-extents.z, extents.z)}
                            : Vec3{Random::Range(-extents.x, extents.x), 0, EitherSide(extents.z)};
    return Math::Flat(Player().Position() + m_spawnBounds.centre + offset);
}

void InfiniteModeWaveLogic::OnPhysicsStep() {
    if (!InfiniteMode::IsRunning())
        return;
    const Vec3 player = Player().Position();
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        const Vec3 toPlayer = player - zombie->Position();
        Vec3 step(0);
        if (std::abs(toPlayer.x) > kReachAside)
            step.x = std::copysign(2 * kReachAside, toPlayer.x);
        if (toPlayer.z < -kReachAhead || toPlayer.z > kReachBehind)
            step.z = std::copysign(kReachAhead + kReachBehind, toPlayer.z);
        if (step != Vec3(0))
            zombie->ZombieObject->SetPosition(zombie->Position() + step);
    }
}

void InfiniteModeWaveLogic::CompleteWave() {
    ++m_waveIndex;
    ++Shortcuts::SaveData().InfiniteWaveFinishedCount;
    UpdateRewardsEarned();
    StartCurrentWave();

    const int interval = m_currentModeConfiguration.upgradeWaveInterval;
    if (interval != 0 && m_waveIndex % interval == 0) {
        StopSpawn();
        m_isUpgradeDue = true;
        m_upgradeOffer.Stop();
        m_upgradeOffer = StartRoutine(OfferUpgrade());
    }
}

Routine InfiniteModeWaveLogic::OfferUpgrade() {
    co_await Seconds(kUpgradeDelay);
    const auto isDue = [this] { return m_isUpgradeDue && InfiniteMode::IsRunning(); };
    // The wave's last blast or puddle can kill the player, and the choice then waits until he is up again.
    for (;;) {
        while (isDue() && Player().IsDead())
            co_await NextFrame();
        if (!isDue())
            co_return;
        if (const Ref<PowerupsManager> powerups = Shortcuts::Get<PowerupsManager>())
            powerups->HidePanicButtonInfiniteMode();
        UIViewManager::ShowView(kUpgradeView);

        while (isDue() && !Player().IsDead())
            co_await NextFrame();
        if (m_isUpgradeDue)
            UIViewManager::HideView(kUpgradeView, true);
    }
}

void InfiniteModeWaveLogic::UpdateRewardsEarned() {
    AddGems(m_currentModeConfiguration.gemRewardPerWave);
    AddCoins(RewardOf(m_coinsPerWaveFormula.Set("level", m_waveIndex)));
}

void InfiniteModeWaveLogic::AddGems(int amount) {
    OnEarnedGemsChanged(EarnedGems += amount);
    Log::Info("Infinite Mode Reward Gems {0}", EarnedGems);
}

void InfiniteModeWaveLogic::AddCoins(int amount) {
    OnEarnedCoinsChanged(EarnedCoins += amount);
    Log::Info("Infinite Mode Reward Coins {0}", EarnedCoins);
}

void InfiniteModeWaveLogic::CollectRewards() const {
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), static_cast<float>(EarnedCoins));
    Shortcuts::Inventory().AddMoney(Shortcuts::HardCurrency(), static_cast<float>(EarnedGems));
}

void InfiniteModeWaveLogic::OnZombieKilled(const ZombieInfo& zombie) {
    if (!InfiniteMode::IsRunning())
        return;
    ++KilledZombies;
    ++KillCount;
    if (zombie.ZombieType == EZombieType::FAT && Time::Now() > m_timeUntilNextPickupDrop) {
        ScheduleNextPickup();
        const MasterPoolReference& pools = *Shortcuts::Get<MasterPoolReference>();
        const bool heals = Player().Health() < Player().MaxHealth() && Random::Value() < 0.5f;
        MasterPool::SpawnObject(heals ? pools.HealthPickup : pools.DynamitePickup, zombie.Position());
    }
    OnKillCountChanged(KillCount);
}

void InfiniteModeWaveLogic::ScheduleNextPickup() {
    m_timeUntilNextPickupDrop = Time::Now() + Random::Range(m_currentModeConfiguration.pickupDropMinTime,
                                                            m_currentModeConfiguration.pickupDropMaxTime);
}
