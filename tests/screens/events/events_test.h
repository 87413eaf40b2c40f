#pragma once

#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "screens/screen_test.h"
#include "ui_framework/widgets/input_blocker.h"

class EventsTest : public ScreenTest {
protected:
    static GameSaveData& Save() { return Shortcuts::SaveData(); }
    static bool IsInputBlocked() { return Shortcuts::Get<InputBlocker>()->IsInputBlocked(); }

    /// Quits, and starts again with these parameters (JSON members) in place of the shipped ones.
    void RestartWith(std::string_view parameters) {
        WriteAsset("settings/game_parameters.json",
                   fmt::format(R"({{"patch": true, "RatingPopupEnabled": false, "SurveyPopupEnabled": false,
                       "PowerupsEnabled": false, "EnableBonusLevel": false, {}}})",
                               parameters));
        RestartGame();
        Resume();
    }

    void SaveAndCrash() {
        SaveManager::Instance().SaveGame();
        CrashAndRestartGame();
        Resume();
    }

    /// As far as the state VICTORY.
    void Win(int levelIndex) {
        StartLevel(levelIndex);
        Enter(VICTORY);
    }

private:
    void Resume() {
        BootGame();
        Shortcuts::Get<AdManager>()->RewardedAdsDisabled = true;
        RunFrames(3);
    }
};
