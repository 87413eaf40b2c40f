#include "world/level/level_logic.h"

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/zombie_info.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/parameter_record.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "core/time/stored_moment.h"
#include "core/util/json_utility_arrays.h"
#include "economy/piggy_bank/piggy_bank_manager.h"
#include "economy/skins/player_skin.h"
#include "engine/base/time.h"
#include "services/ads/ad_manager.h"
#include "services/analytics/analytic_manager.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/base/barricade_manager.h"
#include "world/game_logic.h"
#include "world/level/spawn_schedule.h"
#include "world/level/zombie_game_level_polytry.h"
#include "world/modes/away_mode.h"
#include "world/modes/infinite_mode.h"

REGISTER_COMPONENT(LevelLogic, -100);

namespace {

constexpr float kVictoryViewDelay = 0.6f;
constexpr float kInterstitialDelay = 2.75f;

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

Ref<PlayerController> Player() {
    const Ref<GameLogic> game = Shortcuts::Get<GameLogic>();
    return game ? game->Player() : nullptr;
}

bool IsPlayerDead() {
    return Player() && Player()->IsDead();
}

Ref<WeaponBase> EquippedWeapon() {
    return Player() ? Player()->CurrentWeapon() : nullptr;
}

AnalyticManager& Analytics() {
    return *Shortcuts::Get<AnalyticManager>();
}

void ReportToPublisher(const std::string& eventName) {
    DaskoTolva::Bridge().TrackDesignEvent(eventName, 0);
    Log::Info("Analytics {}", eventName);
}

} // namespace

LevelLogic::LevelLogic() = default;
LevelLogic::~LevelLogic() = default;

void LevelLogic::Describe(Fields& fields) {
    fields.Optional("m_victoryScreen", m_victoryScreen);
}

void LevelLogic::OnCreate() {
    Shortcuts::InitSingleton(this);
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &LevelLogic::OnLevelStart});
    states.RegisterOnExitState(EGameState::INGAME, {this, &LevelLogic::OnLevelEnd});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &LevelLogic::OnLobby});
    m_enterLobbyTime = m_goldZombie.last = m_gemZombie.last = DateTime::Now();
}

void LevelLogic::OnStart() {
    m_isLevelBonus = IsLevelBonus(LevelIndex());
    ParseEconomyData(); // Reports now what it cannot read.
    SetupIsTimer();
    std::exchange(OwedPrizes::Load()->Unpaid, {}).Pay();
    SaveManager::Instance().OnBeforeSave.Add(this, &LevelLogic::OnBeforeSave);
}

void LevelLogic::OnUpdate() {
    if (m_canSpawnZombies && m_schedule && HasZombiesLeftToSpawn())
        m_schedule->Advance(Time::Delta());
    if (std::exchange(m_shallEnterVictory, false) && !IsPlayerDead())
        EnterVictory();
}

void LevelLogic::OnBeforeSave() const {
    OwedPrizes::Load()->Unpaid = m_isAlternateRun ? AwayMode::UnclaimedEarnings() : UnpaidEarnings();
}

Earnings LevelLogic::UnpaidEarnings() const {
    GameStateManager& states = Shortcuts::GameStateManager();
    const bool won = states.State() == EGameState::VICTORY;
    // From his first fall on, a player who gives up is paid, and a revive is no reason to take that away.
    const bool hasFallen =
        m_revivedThisLevel || states.State() == EGameState::GAMEOVER || states.IsPending(EGameState::GAMEOVER);
    const bool isDue = won || hasFallen || states.IsPending(EGameState::LOBBY);
    return isDue && !m_isAttemptPaid ? AttemptEarnings(won) : Earnings{};
}

bool LevelLogic::IsInAlternateMode() const {
    return InfiniteMode::IsRunning() || IsCurrentLevelBonus();
}

bool LevelLogic::IsCurrentLevelBonus() const {
    return m_isLevelBonus && Shortcuts::GameParameters().EnableBonusLevel && !InfiniteMode::IsRunning();
}

bool LevelLogic::IsLevelBonus(int levelIndex) const {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const QLevelManager& levels = Shortcuts::LevelManager();
    if (!parameters.ArenaNewPlacement)
        return levels.CurrentLevel() && levels.CurrentLevel()->HasTag("bonus");

    const Ref<BaseLevel> level = levels.GetLevelForIndex(levelIndex);
    if (level && (level->HasTag("boss") || level->HasTag("miniboss")))
        return false;
    const std::int64_t sinceFirst = std::int64_t{levelIndex} - parameters.ArenaFirstLevel.Value();
    const int frequency = parameters.ArenaFrequency;
    return sinceFirst == 0 || (sinceFirst > 0 && frequency != 0 && sinceFirst % frequency == 0);
}

const ZombieConfiguration& LevelLogic::ZombieConfiguration() {
    return RecordOf<::ZombieConfiguration>(Shortcuts::GameParameters().ZombieConfiguration);
}

void LevelLogic::OnLevelStart(EGameState /*newState*/, EGameState oldState) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    GameSaveData& save = Shortcuts::SaveData();
    if (LevelIndex() + 1 == parameters.ClusteringMaxLevel)
        save.IsSkilledPlayer = save.DeathCount <= parameters.ClusteringMaxDeath;
    SetupIsTimer();
    Analytics().TrackDesignEvent(fmt::format("Lobby:Duration:{0}", LevelIndex()),
                                 static_cast<float>((DateTime::Now() - StoredMoment(m_enterLobbyTime)).TotalSeconds()));

    m_isAlternateRun = IsInAlternateMode();
    if (m_isAlternateRun) {
        m_isLevelPolytry = false;
    } else if (oldState == EGameState::GAMEOVER) {
        m_canSpawnZombies = true;
        m_revivedThisLevel = true;
        // The last zombie may have died while the player lay dead.
        TestForVictory();
    } else {
        StartAttempt();
    }
}

void LevelLogic::StartAttempt() {
    GetCurrentLevelEconomyData();
    BossKilledThisLevelAttempt = 0;
    m_isAttemptPaid = false;
    m_revivedThisLevel = false;
    m_shallEnterVictory = false;
    m_schedule = nullptr;
    if (const Ref<WeaponBase> weapon = EquippedWeapon())
        Analytics().TrackDesignEvent(fmt::format("Level:Weapon:{0}", weapon->WeaponObject().Name()));
    ReportWaveStart(1);

    // A level's plan is the same at every attempt, and leaves the rest of the game's luck alone.
    const RandomGenerator luck = Random::State();
    Random::Seed(LevelIndex());
    Log::Guard("LevelLogic", [this] {
        const BaseLevel& level = *Shortcuts::LevelManager().CurrentLevel();
        const auto* waves = dynamic_cast<const ZombieGameLevelPolytry*>(&level);
        m_isLevelPolytry = waves != nullptr;
        if (waves)
            FetchPolytryLevelData(*waves);
        else
            FetchLevelData(dynamic_cast<const ZombieGameLevel&>(level));
    });
    Random::SetState(luck);
}

void LevelLogic::ReportWaveStart(int wave) const {
    if (const Ref<WeaponBase> weapon = EquippedWeapon())
        ReportToPublisher(fmt::format("Level_weapon:{}:{}:{}", LevelIndex(), wave, EnumName(weapon->WeaponType())));
}

void LevelLogic::OnZombieKilled(const ZombieInfo& zombieInfo) {
    ++KilledZombies;
    if (m_isLevelPolytry)
        CountWaveKill(zombieInfo.WaveIndex);
    if (!IsPlayerDead())
        TestForVictory();
}

void LevelLogic::CountWaveKill(int wave) {
    if (wave < 1 || wave > std::ssize(zombiesInWaves) || --zombiesInWaves[wave - 1] != 0)
        return;
    ReportToPublisher(fmt::format("Wave_Completed:{}:{}", LevelIndex(), wave));
    OnWaveEnded(wave);
    if (Shortcuts::GameParameters().EnableInterstitialBetweenWaves && KilledZombies < TotalZombies)
        Shortcuts::Get<AdManager>()->ShowInterstitial();
}

void LevelLogic::TestForVictory() {
    // Kills come from physics steps and other hooks, so the change of state waits for this component's frame.
    if (KilledZombies >= TotalZombies && !m_isAlternateRun)
        m_shallEnterVictory = true;
}

void LevelLogic::EnterVictory() {
    GameStateManager& states = Shortcuts::GameStateManager();
    if (states.State() != EGameState::INGAME)
        return;
    states.SetState(EGameState::VICTORY);
    if (!m_victoryScreen.Name.empty())
        BehaviourExt::InvokeAfter(this, kVictoryViewDelay, [this] { UIViewManager::ShowView(m_victoryScreen); });
    if (Shortcuts::GameParameters().PreferInterstitialBeforeVictory)
        TryPlayInterstitial();
    else
        BehaviourExt::InvokeAfter(this, kInterstitialDelay, TryPlayInterstitial);
}

void LevelLogic::OnLevelEnd(EGameState newState, EGameState /*oldState*/) {
    m_canSpawnZombies = false;
    if (newState == EGameState::VICTORY)
        Shortcuts::SaveData().BossKilledThisLevel = 0;
}

void LevelLogic::OnLobby(EGameState /*newState*/, EGameState oldState) {
    LevelEndReward(oldState);
    if (oldState == EGameState::VICTORY && Shortcuts::LevelManager().ReportsCurrentLevel()) {
        const GInventory& inventory = Shortcuts::Inventory();
        Analytics().TrackDesignEvent(fmt::format("Levels:Money:{0}", LevelIndex()),
                                     inventory.GetMoney(Shortcuts::MainCurrency()));
        Analytics().TrackDesignEvent(fmt::format("Levels:Gems:{0}", LevelIndex()),
                                     inventory.GetMoney(Shortcuts::HardCurrency()));
    }
    if (!m_isAlternateRun && CoinEarnedThisLevel > 0) {
        Analytics().TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Source, "soft_currency",
                                       static_cast<float>(CoinEarnedThisLevel), "continuity", "levelEnd");
    }
    m_isLevelBonus = IsLevelBonus(LevelIndex());
    if (Shortcuts::GameParameters().BarricadeRepairAuto)
        Shortcuts::Get<BarricadeManager>()->RepairAll();
    m_enterLobbyTime = DateTime::Now();
}

void LevelLogic::LevelEndReward(EGameState oldState) {
    if (!m_isAlternateRun && !std::exchange(m_isAttemptPaid, true))
        AttemptEarnings(oldState == EGameState::VICTORY).Pay();
}

Earnings LevelLogic::AttemptEarnings(bool levelWon) const {
    return {GetCurrentLevelCoinsEarned(levelWon), PaysLevelGems() ? GetCurrentLevelGemsEarned(levelWon) : 0};
}

bool LevelLogic::PaysLevelGems() {
    const int firstUnpaid = Shortcuts::GameParameters().RemoveGemLevelRewards;
    return firstUnpaid <= 0 || LevelIndex() + 1 < firstUnpaid;
}

const std::vector<LevelEconomyData>& LevelLogic::ParseEconomyData() {
    const GameParameter<std::string>& parameter = Shortcuts::GameParameters().LevelEconomyData;
    return parameter.Remember([&parameter]() -> std::vector<LevelEconomyData> {
        try {
            return JsonUtilityArrays::FromJson<LevelEconomyData>(parameter.Value());
        } catch (const AssetError& error) {
            Log::Error("Game parameter economy data invalid! Using default values. Error Details: {}", error.what());
            return {};
        }
    });
}

void LevelLogic::GetCurrentLevelEconomyData() {
    const std::vector<LevelEconomyData>& rows = ParseEconomyData();
    const auto row = std::ranges::find(rows, LevelIndex(), &LevelEconomyData::level);
    m_currentLevelEconomyData = row == rows.end() ? std::nullopt : std::optional(*row);
    m_usingCustomEconomyData = m_currentLevelEconomyData && m_currentLevelEconomyData->goldReward != 0;
}

int LevelLogic::GetCurrentLevelCoinsEarned(bool levelWon) const {
    if (!m_usingCustomEconomyData || !m_currentLevelEconomyData)
        return CoinEarnedThisLevel;
    const int reward = Math::RoundToInt(static_cast<float>(m_currentLevelEconomyData->goldReward) *
                                        Shortcuts::Get<PlayerSkin>()->GetCoinMultiplier());
    if (levelWon)
        return reward;
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const float completion = Shortcuts::LevelManager().CurrentLevel()->GetCompletionPercent();
    const int consolation =
        Math::TruncateToInt(completion * static_cast<float>(reward) * parameters.CoinsLoseRatio.Value() +
                            parameters.CoinsMinimumLose.Value());
    return std::min(consolation, reward); // Nobody does better by losing on purpose.
}

int LevelLogic::GetCurrentLevelGemsEarned(bool levelWon) const {
    if (m_usingCustomEconomyData && m_currentLevelEconomyData)
        return levelWon ? m_currentLevelEconomyData->gemReward : 0;
    return Shortcuts::Get<PiggyBankManager>()->GetEarnedGemsThisLevelRaw();
}
