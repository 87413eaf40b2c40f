#include "screens/missions/mission_button.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/missions/mission_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/canvas/rect_transform.h"
#include "screens/popups/popup_manager.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/widgets/input_blocker.h"
#include "ui_framework/widgets/widget_tweens.h"

REGISTER_COMPONENT(MissionButton);

namespace {

constexpr float kDelayAtStartUp = 0.5f;
constexpr float kDelayAfterLevel = 4; ///< Leaves time to the screens that end a level.
constexpr float kHighlightMargin = 80;

} // namespace

bool MissionButton::AreMissionsShown() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    return parameters.EnableDailyMissions &&
           Shortcuts::LevelManager().CurrentLevelIndex() >= parameters.ShowAfterLevelIndex;
}

void MissionButton::PointAt(Object& button) {
    Shortcuts::Get<FTUEHighlight>()->ShowAt(FTUEHighlight::RectTransformToScreenSpace(RectTransform::Of(button)),
                                            {kHighlightMargin, kHighlightMargin, kHighlightMargin, kHighlightMargin},
                                            true, "", true);
}

void MissionButton::Describe(Fields& fields) {
    fields.Required("m_visibility", m_visibility);
    fields.Operation("OnMissionButtonClicked", this, &MissionButton::OnMissionButtonClicked);
}

void MissionButton::OnCreate() {
    if (!MissionManager::IsDailyMode())
        MissionManager::OnMissionsLoaded.Add(this, &MissionButton::CheckForFTUE);
}

void MissionButton::OnStart() {
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &MissionButton::OnLobby},
                                                       PopupManager::kAfterPopups);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &MissionButton::OnIngame});
    Owner().SetActive(AreMissionsShown());
}

void MissionButton::OnLobby(EGameState, EGameState oldState) {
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
    EndHighlight();
    m_visibility->Hide();
}

void MissionButton::CheckForFTUE(bool isStateGameStart) {
    if (AreMissionsShown() && Shortcuts::Get<MissionManager>()->HasFinishedQuestWaiting() &&
        !Shortcuts::SaveData().MissionFTUEShown && !m_guidance && Shortcuts::Get<PopupManager>()->TakeLobby())
        m_guidance = StartRoutine(Guide(isStateGameStart ? kDelayAtStartUp : kDelayAfterLevel));
}

Routine MissionButton::Guide(float delay) {
    Shortcuts::Get<MissionManager>()->IsFtueFlowInProgress = true;
    {
        const ScopedInputBlock block;
        co_await RealSeconds(delay);
    }
    // A highlight on a covered button could never be answered. A popup may be up already, and the highlight's margin
    // lets a tap through to the neighbours in the rail.
    for (;; EndHighlight()) {
        co_await Until([this] { return !Shortcuts::Get<FTUEHighlight>()->IsVisible() && CanBePressed(); });
        m_isShowingFTUE = true;
        PointAt(Owner());
        co_await Until([this] { return !CanBePressed(); });
    }
}

bool MissionButton::CanBePressed() const {
    return std::ranges::any_of(Canvases::Buttons(), [this](const Canvases::ButtonOnScreen& button) {
        return button.CanPress() && button.object->IsChildOf(Owner());
    });
}

void MissionButton::OnMissionButtonClicked() {
    m_guidance.Stop();
    EndHighlight();
}

void MissionButton::EndHighlight() {
    if (std::exchange(m_isShowingFTUE, false))
        Shortcuts::Get<FTUEHighlight>()->Hide();
}
