#include "remote_config/tuning/player_measures.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/platform/preferences.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode.h"

void MeasureRewardedVideos() {
    GameSaveData& save = Shortcuts::SaveData();
    const int lifetime = Preferences::GetInt(kLifetimeRewardedVideosKey);
    // The count is not part of the save, so it can have been reset without it.
    save.RVWatched = std::max(0, lifetime - save.RVWatchedAtLastMeasure);
    save.RVWatchedAtLastMeasure = lifetime;
}

int CurrentLevelNumber() {
    return Shortcuts::LevelManager().CurrentLevelIndex() + 1;
}

bool IsInAlternateMode() {
    // The level flow may hear of the lobby after us, and would then still speak of the last level.
    const bool beforeArena = Shortcuts::GameParameters().EnableBonusLevel &&
                             Shortcuts::Get<LevelLogic>()->IsLevelBonus(CurrentLevelNumber() - 1);
    return beforeArena || InfiniteMode::IsRunning();
}
