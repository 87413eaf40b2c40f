#pragma once

#include "core/events/ordered_action.h"
#include "core/levels/base_level.h"

inline namespace QuillLib {

/// The player's place in the list of levels.
struct LevelSaveData final : Described {
    int Level = 0;
    int LevelTryAmount = 0;
    int TotalLevelTime = 0; ///< Seconds.

    static std::shared_ptr<LevelSaveData> Load();
    void Describe(Fields& fields) override;
};

/// Knows which level is next, loads its asset, counts the tries and moves on after a victory. It builds nothing itself.
/// Reached through `Shortcuts::LevelManager()`.
class QLevelManager : public Referable {
public:
    static void RunOnStart();
    static void InitLevelManager();

    std::shared_ptr<QuillLib::LevelSaveData> LevelSaveData = QuillLib::LevelSaveData::Load();
    OrderedAction<const Ref<BaseLevel>&> OnLevelLoad;
    /// Raised before the level is dropped; there may be none.
    OrderedAction<const Ref<BaseLevel>&> OnLevelUnload;

    /// From 0: the level being played, or the one to play next.
    int CurrentLevelIndex() const { return LevelSaveData->Level; }
    void SetCurrentLevelIndex(int index) { LevelSaveData->Level = index; }
    int LevelTryAmount() const { return LevelSaveData->LevelTryAmount; }
    void SetLevelTryAmount(int amount) { LevelSaveData->LevelTryAmount = amount; }
    int LevelTotalTime() const;
    void SetLevelTotalTime(int seconds) { LevelSaveData->TotalLevelTime = seconds; }
    const Ref<BaseLevel>& CurrentLevel() const { return m_currentLevel; }
    void SetCurrentLevel(const Ref<BaseLevel>& level) { m_currentLevel = level; }
    float LevelTime() const { return m_levelTime; }
    void SetLevelTime(float seconds) { m_levelTime = seconds; }
    bool IsLevelLoaded() const { return m_isLevelLoaded; }
    void SetIsLevelLoaded(bool loaded) { m_isLevelLoaded = loaded; }
    /// While disabled it ignores changes of state.
    bool Disabled() const { return m_disabled; }
    void SetDisabled(bool disabled) { m_disabled = disabled; }
    /// Level analytics stop fifty levels past the end of the list.
    bool ReportsCurrentLevel() const;

    /// Empty without levels.
    Ref<BaseLevel> GetLevelForIndex(int levelIndex) const;
    Ref<BaseLevel> GetLevelToLoad() const { return GetLevelForIndex(CurrentLevelIndex()); }
    /// Does nothing until the level before it has been unloaded.
    void LoadLevel(const Ref<BaseLevel>& level);
    void LoadCurrentLevel() { LoadLevel(GetLevelToLoad()); }
    void UnloadLevel();

    /// These three throw for a currency that the settings do not track.
    float GetLevelCurrencyAmount(const Ref<GCurrency>& currency) const;
    void AddMoney(const Ref<GCurrency>& currency, float amount);
    void MultiplyLevelCurrency(const Ref<GCurrency>& currency, float multiplier);

    void OnStateChanged(EGameState newState, EGameState oldState);

private:
    void ResetTally();
    void OnNewLevel() const;
    void OnGameOver() const;
    void OnVictory() const;

    Ref<BaseLevel> m_currentLevel;
    std::map<std::string, float> m_currencyInGameAmount; ///< By the currency's asset name.
    float m_levelTime = 0;
    bool m_isLevelLoaded = false;
    bool m_disabled = false;
};

} // namespace QuillLib
