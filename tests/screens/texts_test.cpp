#include "engine/platform/preferences.h"
#include "screens/screen_test.h"
#include "ui_framework/localisation/i18n.h"

namespace {

using Screens = ScreenTest;

TEST_F(Screens, ShowNoRawKeyOrParameterInEitherLanguage) {
    for (const char* language : {"English", "French"}) {
        Preferences::SetString(I18n::kOverrideLanguageKey, language);
        I18n::UpdateLanguage();
        for (const char* view : {"NextWorldButton", "IngameScreen", "VictoryScreen", "GameOverScreen", "SettingScreen",
                                 "MissionNotificationPopup"}) {
            UIViewManager::ShowView(view, true);
            RunFrames(2);
            for (const std::string& text : Canvases::VisibleTexts())
                EXPECT_EQ(text.find_first_of("{$"), std::string::npos) << view << " in " << language << ": " << text;
            UIViewManager::HideView(view, true);
        }
    }
}

} // namespace
