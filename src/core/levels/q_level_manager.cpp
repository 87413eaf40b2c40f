/*
 * Drives the player's progress through the levels from changes of the game's state. OnStateChanged
 * compares each change with the pairs in LevelSettings and ends, unloads, loads or starts a level
 * accordingly, sending analytics on the way. Index, tries and total time live in the saved
 * LevelSaveData, while the current level, its time and the currency tally belong to the manager
 * object. RunOnStart has to run before InitLevelManager, which subscribes the manager and fills
 * the tally.
 */
#include "core/levels/q_level_manager.h"

#include "core/items/currency.h"
#include "core/levels/level_settings.h"
#include "core/save/save_manager.h"
#include "core/save/save_slot_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/themes/theme_manager.h"

inline namespace QuillLib {

REGISTER_TYPE(LevelSaveData);

namespace {

constexpr int kStatePriority = 10'000; ///< Everyone else sees the level that the new state is about.
constexpr int kReportedLevelsPastTheList = 50;
constexpr int kMaxLoops = 500;
constexpr float kStartUpSeconds = 2;
constexpr std::array kAttributedLevels{5, 10, 15, 20, 30, 40, 50};

const LevelSettings& Settings() {
    return *QuillLibCoreShortcuts::Get<LevelSettings>();
}

AnalyticManager& Analytics() {
    return *QuillLibCoreShortcuts::Get<AnalyticManager>();
}

} // namespace

std::shared_ptr<LevelSaveData> LevelSaveData::Load() {
    return LoadModuleRecord<LevelSaveData>();
}

void LevelSaveData::Describe(Fields& fields) {
    fields.Optional("Level", Level);
    fields.Optional("LevelTryAmount", LevelTryAmount);
    fields.Optional("TotalLevelTime", TotalLevelTime);
}

void QLevelManager::RunOnStart() {
    // Only the first call creates the manager. Later calls keep the object and its save record,
    // and just reset the run state below.
    if (!Singleton<QLevelManager>::Exists()) {
        const Ref<QLevelManager> created = CreateForRun<QLevelManager>();
        Singleton<QLevelManager>::Initialise(created, false);
        // A loaded save brings a new record; without this the manager would go on counting in the
        // old one.
        SaveManager::Instance().OnSaveLoaded.Add(
            created, [created] { created->LevelSaveData = QuillLib::LevelSaveData::Load(); });
    }
    QLevelManager& manager = QuillLibShortcuts::LevelManager();
    manager.m_isLevelLoaded = false;
    manager.m_disabled = false;
    manager.m_currentLevel = nullptr;
    // This drops the listeners of both events, so anyone interested has to subscribe after
    // RunOnStart.
    manager.OnLevelLoad = {};
    manager.OnLevelUnload = {};
    manager.m_currencyInGameAmount.clear();
}

void QLevelManager::InitLevelManager() {
    QLevelManager& manager = QuillLibShortcuts::LevelManager();
    if (const Ref<GameStateManager> states = QuillLibCoreShortcuts::Get<GameStateManager>())
        states->OnStateChanged.Add(&manager, &QLevelManager::OnStateChanged, kStatePriority);
    // RunOnStart left the tally empty, and the currency methods throw until each tracked currency
    // has an entry.
    manager.ResetTally();
}

// Adds the time of this try to the saved seconds and drops the fraction: 12.7 and 30 give 42.
int QLevelManager::LevelTotalTime() const {
    return Math::TruncateToInt(std::floor(m_levelTime + static_cast<float>(LevelSaveData->TotalLevelTime)));
}

// With 20 levels in the list, indices 0 to 69 are reported and 70 is not.
bool QLevelManager::ReportsCurrentLevel() const {
    return CurrentLevelIndex() < Settings().LevelCount() + kReportedLevelsPastTheList;
}

// Past the end of the list, the levels from LoopLevelIndex on repeat. With 10 levels and a loop
// index of 4 the loop is 6 long: index 13 is 3 past the end and gives level 7, and index 16 is 6
// past it and starts again at level 4.
Ref<BaseLevel> QLevelManager::GetLevelForIndex(int levelIndex) const {
    const int count = Settings().LevelCount();
    if (count == 0)
        return nullptr;
    const std::vector<Ref<BaseLevel>>& levels = Settings().LevelList->Levels;
    // A negative index gives the first level, and a list of one always gives its only level.
    if (count == 1 || levelIndex < count)
        return levels[Math::Clamp(levelIndex, 0, count - 1)];

    // The clamp keeps the loop at least one level long, so the divisions below never divide by
    // zero.
    const int loopStart = Math::Clamp(Settings().LoopLevelIndex, 0, count - 1);
    const int loopLength = count - loopStart;
    const int pastTheEnd = levelIndex - count;
    if (Settings().LoopLevelIndex >= count || pastTheEnd / loopLength >= kMaxLoops)
        Log::Error("Infinite loop in LevelManager.GetLevelToLoad(). Fix your data");
    return levels[loopStart + pastTheEnd % loopLength];
}

void QLevelManager::LoadLevel(const Ref<BaseLevel>& level) {
    // An empty list yields a null level. After an unload the current level is null too, so the two
    // are equal and nothing is dereferenced.
    if (level == m_currentLevel || m_isLevelLoaded)
        return;
    m_currentLevel = level;
    // The waves are parsed before the listeners run, so they see a complete level. IsLevelLoaded
    // turns true only after them.
    level->ParseZombieWaves();
    OnLevelLoad.Invoke(level);
    m_isLevelLoaded = true;

    ThemeManager& themes = *QuillLibCoreShortcuts::Get<ThemeManager>();
    if (level->LevelTheme())
        themes.SetNewTheme(level->LevelTheme(), false);
    else
        themes.LoadPersistantTheme();
}

void QLevelManager::UnloadLevel() {
    // Early in the run there is nothing to unload, and listeners are not told. Later they are told
    // even when the level is null.
    if (!m_currentLevel && Time::Now() < kStartUpSeconds)
        return;
    OnLevelUnload.Invoke(m_currentLevel);
    m_isLevelLoaded = false;
    m_currentLevel = nullptr;
}

float QLevelManager::GetLevelCurrencyAmount(const Ref<GCurrency>& currency) const {
    return m_currencyInGameAmount.at(currency->AssetName());
}

void QLevelManager::AddMoney(const Ref<GCurrency>& currency, float amount) {
    m_currencyInGameAmount.at(currency->AssetName()) += amount;
}

// Only a positive amount is scaled: -10 stays -10 whatever the multiplier.
void QLevelManager::MultiplyLevelCurrency(const Ref<GCurrency>& currency, float multiplier) {
    float& amount = m_currencyInGameAmount.at(currency->AssetName());
    if (amount > 0)
        amount *= multiplier;
}

// Gives every tracked currency an entry of 0, which the lookups with at() rely on.
void QLevelManager::ResetTally() {
    m_currencyInGameAmount.clear();
    for (const Ref<GCurrency>& currency : Settings().CurrenciesToTrack)
        m_currencyInGameAmount[currency->AssetName()] = 0;
}

// The order of the checks matters when one change is in several lists. A victory moves the index
// on before loading, so the next level is picked, and unloading comes before loading because
// LoadLevel refuses while a level is loaded.
void QLevelManager::OnStateChanged(EGameState newState, EGameState oldState) {
    if (m_disabled)
        return;
    const LevelSettings& settings = Settings();
    // The parameters come new state first, but a pair is stored as from and to.
    const auto isIn = [change = EGameStatePair{oldState, newState}](const std::vector<EGameStatePair>& pairs) {
        return std::ranges::find(pairs, change) != pairs.end();
    };

    if (isIn(settings.LevelDefeatStates)) {
        // The report reads the level time, so it has to go out before the reset.
        OnGameOver();
        m_levelTime = 0;
    }
    if (isIn(settings.LevelVictoryStates)) {
        // The report needs the index, tries and time of the level just won, all of which change
        // right after it.
        OnVictory();
        LevelSaveData->LevelTryAmount = 0;
        LevelSaveData->TotalLevelTime = 0;
        ++LevelSaveData->Level;
        m_levelTime = 0;
    }
    if (isIn(settings.UnloadLevelStates))
        UnloadLevel();
    if (isIn(settings.LoadLevelStates))
        LoadCurrentLevel();
    if (isIn(settings.ThemeRotationTickStates))
        QuillLibCoreShortcuts::Get<ThemeManager>()->TickThemeRotation();
    if (isIn(settings.LevelStartStates)) {
        m_levelTime = 0;
        // Counted before OnNewLevel, which takes a count of 1 for the first try.
        ++LevelSaveData->LevelTryAmount;
        ResetTally();
        OnNewLevel();
    }
}

void QLevelManager::OnNewLevel() const {
    if (!ReportsCurrentLevel())
        return;
    const int number = CurrentLevelIndex() + 1;
    // Reaching a level is reported on its first try only, with the total game time so far; a start
    // is reported on each try.
    if (LevelTryAmount() == 1) {
        const int seconds = Math::RoundToInt(Analytics().AnalyticsSaveData().TotalGameTime);
        Analytics().TrackDesignEvent(fmt::format("Levels:Reached:{0}", number), static_cast<float>(seconds));
    }
    Analytics().TrackDesignEvent(fmt::format("Levels:Started:{0}", number));
    Analytics().TrackProgressionEvent(AnalyticManager::ProgressionStatus::Start, fmt::format("Level_{0}", number));
}

void QLevelManager::OnGameOver() const {
    if (!ReportsCurrentLevel())
        return;
    // Names in analytics count from 1, so index 0 is "Level_1".
    const int number = CurrentLevelIndex() + 1;
    Analytics().TrackDesignEvent(fmt::format("Levels:Failed:{0}", number), static_cast<float>(LevelTotalTime()));
    Analytics().TrackProgressionEvent(AnalyticManager::ProgressionStatus::Fail, fmt::format("Level_{0}", number));
}

void QLevelManager::OnVictory() const {
    if (!ReportsCurrentLevel())
        return;
    const int number = CurrentLevelIndex() + 1;
    Analytics().TrackDesignEvent(fmt::format("Levels:Duration:{0}", number), static_cast<float>(LevelTotalTime()));
    Analytics().TrackDesignEvent(fmt::format("Levels:Attempts:{0}", number), static_cast<float>(LevelTryAmount()));
    Analytics().TrackProgressionEvent(AnalyticManager::ProgressionStatus::Complete, fmt::format("Level_{0}", number));
    if (std::ranges::count(kAttributedLevels, CurrentLevelIndex()) > 0)
        Analytics().TrackAttributionEvent(fmt::format("Level_achieved_{0}", CurrentLevelIndex()));
}

} // namespace QuillLib
