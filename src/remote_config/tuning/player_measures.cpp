#include "remote_config/tuning/player_measures.h"

#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/platform/preferences.h"
#include "world/modes/away_mode.h"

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
    // Not the level flow's answer, which is yes as soon as the arena is on offer: that level would never be judged.
    return AwayMode::IsUnderWay();
}
