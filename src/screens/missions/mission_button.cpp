/*
 * Shows the lobby's mission button and guides the player to it when a finished mission waits. The
 * check runs when missions are loaded and on returning to the lobby; if it passes, LobbyFloor is
 * asked for a turn, and that turn starts the Guide routine. Guide shares IsFtueFlowInProgress with
 * the mission cards, which carry the guidance on inside the screen and end it at the claim.
 */
#include "screens/missions/mission_button.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "economy/missions/mission_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/canvas/rect_transform.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/widgets/widget_tweens.h"

REGISTER_COMPONENT(MissionButton);

namespace {

constexpr float kHighlightMargin = 80;

} // namespace

bool MissionButton::AreMissionsShown() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    // The bound is inclusive: with a value of 5, the missions are there at index 5 already.
    return parameters.EnableDailyMissions &&
           Shortcuts::LevelManager().CurrentLevelIndex() >= parameters.ShowAfterLevelIndex;
}

// Also used by MissionWidget for its collect button, so both steps of the guidance look alike.
void MissionButton::PointAt(Object& button) {
    Shortcuts::Get<FTUEHighlight>()->ShowOn(RectTransform::Of(button),
                                            {kHighlightMargin, kHighlightMargin, kHighlightMargin, kHighlightMargin},
                                            true, "", true);
}

void MissionButton::Describe(Fields& fields) {
    fields.Required("m_visibility", m_visibility);
    fields.Operation("OnMissionButtonClicked", this, &MissionButton::OnMissionButtonClicked);
}

void MissionButton::OnCreate() {
    // Covers missions that load while the button already exists; OnLobby does the same check on
    // later returns.
    if (!MissionManager::IsDailyMode())
        MissionManager::OnMissionsLoaded.Add(this, &MissionButton::CheckForFTUE);
}

void MissionButton::OnStart() {
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &MissionButton::OnLobby});
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &MissionButton::OnIngame});
    Owner().SetActive(AreMissionsShown());
}

void MissionButton::OnLobby(EGameState, EGameState oldState) {
    // The entry from loading is left to OnStart, which sets whether the button is active, and to
    // OnMissionsLoaded, which makes the check.
    if (oldState == EGameState::LOADING)
        return;
    if (!AreMissionsShown())
        return Owner().SetActive(false);
    m_visibility->Show();
    if (!MissionManager::IsDailyMode())
        CheckForFTUE(false);
}

void MissionButton::OnIngame() {
    // The start zone can begin a level in mid-guidance.
    m_guidance.Stop();
    // Stopping the routine does not run the loop step that ends the highlight, so it must be taken
    // down by hand.
    EndHighlight();
    m_visibility->Hide();
}

void MissionButton::CheckForFTUE(bool /*isStateGameStart*/) {
    // Tested here before asking and also handed over with the request, as things may change before
    // the turn comes. The test of m_guidance keeps a second Guide from starting beside a running
    // one.
    const auto isDue = [this] {
        return AreMissionsShown() && Shortcuts::Get<MissionManager>()->HasFinishedQuestWaiting() &&
               !Shortcuts::SaveData().MissionFTUEShown && !m_guidance && Owner().IsActive();
    };
    // A mission that is finished later in this lobby has its notice first.
    if (isDue())
        LobbyFloor::Ask(LobbyFloor::Turn::MissionGuide, this, isDue, [this] { m_guidance = StartRoutine(Guide()); });
}

Routine MissionButton::Guide() {
    // Stays set when this routine is stopped: MissionWidget::OnShow reads it to go on with the
    // guidance, and the claim of the guided card clears it.
    Shortcuts::Get<MissionManager>()->IsFtueFlowInProgress = true;
    // A highlight on a covered button could never be answered. A popup may be up already, and the highlight's margin
    // lets a tap through to the neighbours in the rail.
    for (;; EndHighlight()) {
        // Waits for any other highlight to go, too, since there is one shared FTUEHighlight. Once
        // the button is covered, the loop's step removes the highlight and the wait starts over.
        // The loop has no end of its own; a click or the start of a level stops it.
        co_await Until([this] { return !Shortcuts::Get<FTUEHighlight>()->IsVisible() && CanBePressed(); });
        m_isShowingFTUE = true;
        PointAt(Owner());
        co_await Until([this] { return !CanBePressed(); });
    }
}

bool MissionButton::CanBePressed() const {
    // Looks through the buttons now on screen, and one pressable button belonging to this object
    // is enough.
    return std::ranges::any_of(Canvases::Buttons(), [this](const Canvases::ButtonOnScreen& button) {
        return button.CanPress() && button.object->IsChildOf(Owner());
    });
}

void MissionButton::OnMissionButtonClicked() {
    m_guidance.Stop();
    EndHighlight();
}

void MissionButton::EndHighlight() {
    // The flag makes repeated calls harmless and leaves alone a highlight that this button did not
    // put up.
    if (std::exchange(m_isShowingFTUE, false))
        Shortcuts::Get<FTUEHighlight>()->Hide();
}
