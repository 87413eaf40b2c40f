// The intro and the tutorial: following them, and going round them.

#include "tutorial.h"

#include "buttons.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/platform/screen.h"
#include "pilot.h"
#include "shopper.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/intro/world_scenario.h"
#include "world/tutorial/ftue_arrow.h"
#include "world/tutorial/ftue_guide.h"
#include "world/tutorial/ftue_manager.h"
#include "world/worlds/world_level.h"
#include "world/worlds/world_manager.h"

#include <nlohmann/json.hpp>

namespace {

// A view that is on its way out no longer counts, though it is still visible.
bool IsShowing(std::string_view viewName) {
    const Ref<UIView> view = UIViewManager::GetGetAliveView(viewName);
    return view && view->IsVisible() && !view->IsHiding();
}

// Takes the first arrow whose guide is leading, and gives the guide's position, not the arrow's.
// Arrows without a guide are passed over.
std::optional<Vec3> PlacePointedAt() {
    for (const auto& [id, arrow] : FTUEArrow::FTUEArrows) {
        if (const Ref<FTUEGuide> guide = arrow->GetComponent<FTUEGuide>(); guide && guide->IsLeading())
            return guide->Position();
    }
    return std::nullopt;
}

void SetTutorialDone(Driver& driver, Arguments&) {
    const Ref<WorldLevel>& world = Shortcuts::Get<WorldManager>()->CurrentWorldInstance();
    // The world has a scenario only at times, so its absence is no failure.
    if (const Ref<WorldScenario> intro = world->GetComponentInChildren<WorldScenario>())
        intro->CutShort();
    Shortcuts::Get<FTUEManager>()->CutShort();
    Shortcuts::SaveData().FirstInventoryFTUE = true;
    // Comes after the tutorial is cut short and the flag is set, so that both are in the save.
    SaveManager::Instance().SaveGame();
    // Waits a second at most. The result is ignored, so a panel that stays up does not fail the
    // command.
    driver.WaitUntil([] { return !UIViewManager::GetView("StoryPanel")->IsVisible(); }, 1);
    driver.Settle();
}

/// Plays until the save has that tag, or the last one.
void PlayTutorial(Driver& driver, Arguments& arguments) {
    constexpr double kLongestSeconds = 900;
    const std::string tag = arguments.IsEmpty() ? "" : arguments.Word();
    // Counted in real time, so the limit is reached even while the game's own clock stands still.
    const double end = Time::RealNow() + kLongestSeconds;
    while (!FTUEManager::HasTag(tag) && !FTUEManager::IsCompleted()) {
        if (Time::RealNow() > end)
            Fail("the tutorial is stuck");
        if (Shortcuts::GameStateManager().State() == EGameState::INGAME) {
            Fight(driver, 2);
        } else if (!FollowTutorial(driver)) {
            // Reached only when the tutorial offers nothing to do. The names are in order of
            // preference and one tap ends the search, so "NoThanks" goes before "Claim" when both
            // can be pressed.
            for (const char* name : {"NoThanks", "Close", "Continue", "Skip", "Claim", "Start"}) {
                if (const std::optional<VisibleButton> button = FindPressable(name)) {
                    driver.Tap(button->point);
                    break;
                }
            }
        }
        // Gives the game time to answer before the next look at it.
        driver.Wait(0.3);
    }
}

nlohmann::json ArrowsShown() {
    nlohmann::json ids = nlohmann::json::array();
    for (const auto& [id, arrow] : FTUEArrow::FTUEArrows) {
        // The collection also holds arrows that are switched off at the moment.
        if (arrow->Owner().IsActive())
            ids.push_back(id);
    }
    return ids;
}

} // namespace

bool TapHighlight(Driver& driver) {
    const Ref<FTUEHighlight> highlight = Shortcuts::Get<FTUEHighlight>();
    if (!highlight || !highlight->IsVisible())
        return false;
    // The rectangle is in canvas units and the tap in screen pixels, hence the scale factor.
    driver.Tap(highlight->CurrentRect().Centre() * highlight->GetComponent<Canvas>()->ScaleFactor());
    return true;
}

// The order matters: the lesson in moving comes first, then a highlight, and only then a walk to
// the arrow. False hands the turn back to the caller, which may try other buttons.
bool FollowTutorial(Driver& driver) {
    if (FTUEManager::IsCompleted() || Shortcuts::Get<InputBlocker>()->IsInputBlocked())
        return false;
    if (IsShowing("MoveFTUE")) {
        const Vec2 screen = Screen::Size();
        // On a screen of 1000 by 2000, the finger goes from (500, 600) to (500, 800).
        driver.Drag(screen * Vec2(0.5f, 0.3f), screen * Vec2(0.5f, 0.4f), 0.5);
        return true;
    }
    if (TapHighlight(driver))
        return true;
    const std::optional<Vec3> place = PlacePointedAt();
    // There is no walking while game time is stopped, and an open panel has to be closed first.
    // PlayTutorial presses both of these buttons when this returns false.
    if (!place || Time::Scale() == 0 || FindPressable("Close") || FindPressable("NoThanks"))
        return false;
    // The arrow waits there while he earns the rest.
    if (Shopper::IsRoomTooDear(*place))
        return false;
    WalkTo(driver, *place, 10);
    return true;
}

void CutIntroAfterTutorial() {
    if (FTUEManager::IsCompleted())
        Shortcuts::GameParameters().CutIntroCinematic.SetValueFromABTest(true);
}

REGISTER_COMMAND("set tutorial done", SetTutorialDone);
// Clears both flags in the live save data but, unlike "set tutorial done", does not itself write
// the save.
REGISTER_COMMAND("set merchant guide", [](Driver&, Arguments&) {
    Shortcuts::SaveData().FirstWeaponUpgraded = Shortcuts::SaveData().FirstTimeWeaponUIClosed = false;
});
REGISTER_COMMAND("tutorial", PlayTutorial);

REGISTER_GAME_STATUS("intro", [] { return WorldScenario::IsPlayingScenario(); });
REGISTER_GAME_STATUS("arrows", ArrowsShown);
