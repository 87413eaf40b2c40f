#pragma once

#include "core/levels/base_level.h"
#include "core/settings_asset.h"
#include "core/states/game_state.h"

inline namespace QuillLib {

/// One change of the game's state.
struct EGameStatePair {
    EGameState from = EGameState::LOADING;
    EGameState to = EGameState::LOADING;

    bool operator==(const EGameStatePair&) const = default;
    void Describe(Fields& fields);
};

/// The list of levels, and what each change of state means to the level manager.
class LevelSettings : public SettingsAssetSingleton<LevelSettings> {
public:
    bool UseLevelSystem = true;
    Ref<QuillLib::LevelList> LevelList;
    int LoopLevelIndex = 0; ///< Past the last level, those from here on repeat.
    std::vector<Ref<GCurrency>> CurrenciesToTrack;
    std::vector<EGameStatePair> LevelStartStates;
    std::vector<EGameStatePair> LoadLevelStates;
    std::vector<EGameStatePair> UnloadLevelStates;
    std::vector<EGameStatePair> LevelVictoryStates;
    std::vector<EGameStatePair> LevelDefeatStates;
    std::vector<EGameStatePair> ThemeRotationTickStates;

    int LevelCount() const { return LevelList ? static_cast<int>(LevelList->Levels.size()) : 0; }

private:
    void Describe(Fields& fields) override;
};

} // namespace QuillLib
