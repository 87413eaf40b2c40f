// The player's flight from one world to the next.

#include "combat/player/player_controller.h"

#include "core/shortcuts.h"
#include "world/worlds/world_manager.h"

// TODO: there is no flight yet, so the player arrives at once.

void PlayerController::StartExitWorldAnimation() {
    WorldManager& worlds = *Shortcuts::Get<WorldManager>();
    worlds.SwitchToNewWorld(worlds.AboutToJoinWorld());
}

void PlayerController::GoToNextWorldFromWorldRecapScreen() {}

void PlayerController::OnHelicopterAttached() {}

void PlayerController::OnHelicopterDeparted() {}

void PlayerController::OnHelicopterDetached() {}
