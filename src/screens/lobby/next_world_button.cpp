#include "screens/lobby/next_world_button.h"

#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "ui_framework/views/ui_view.h"
#include "world/tutorial/ftue_arrow.h"
#include "world/worlds/story_board_manager.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(NextWorldButton);

namespace {

constexpr int kSecondWorldLevelIndex = 10;
constexpr std::string_view kTutorialTag = "NextWorld";

/// Not for a player who closed the game before his flight. He is in the second world already.
bool IsLeavingFirstWorld() {
    return Shortcuts::LevelManager().CurrentLevelIndex() == kSecondWorldLevelIndex && WorldManager::IsFlightDue();
}

bool HasTravelledBefore() {
    const std::vector<std::string>& tags = Shortcuts::SaveData().FTUETags;
    return std::ranges::find(tags, kTutorialTag) != tags.end();
}

} // namespace

void NextWorldButton::StartNextWorld() {
    // The journey takes a while, and must not be begun twice.
    GetUIView()->Hide();
    // From here on, or the lobby would flash up between the story's page and the flight.
    LobbyFloor::Take(this, LobbyFloor::Claim::Absence);
    const auto stories = Shortcuts::Get<StoryBoardManager>();
    if (stories && IsLeavingFirstWorld() && Shortcuts::GameParameters().EnableStoryBoards.Value())
        stories->ShowFirstWorldEndStoryBoard(Delegate<>(this, &NextWorldButton::LeaveWorld));
    else
        LeaveWorld();
}

void NextWorldButton::Describe(Fields& fields) {
    fields.Required("m_startOutlines", m_startOutlines);
    fields.Operation("StartNextWorld", this, &NextWorldButton::StartNextWorld);
}

void NextWorldButton::OnCreate() {
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &NextWorldButton::OnEnterLobby});
}

void NextWorldButton::OnFullyShown() {
    m_startOutlines->Play();
}

void NextWorldButton::OnHiding() {
    m_startOutlines->Stop(ParticleStop::StopEmittingAndClear);
}

void NextWorldButton::OnEnterLobby() {
    if (IsLeavingFirstWorld() && !HasTravelledBefore())
        ftueArrow = FTUEArrow::SpawnArrow("start_button");
}

void NextWorldButton::LeaveWorld() {
    if (ftueArrow && ftueArrow->Owner().IsActiveSelf()) {
        ftueArrow->Owner().SetActive(false);
        if (!HasTravelledBefore())
            Shortcuts::SaveData().FTUETags.emplace_back(kTutorialTag);
    }
    Shortcuts::Get<PlayerController>()->StartExitWorldAnimation();
    LobbyFloor::Release(this);
}
