// The player's flight from one world to the next.

#include "combat/player/player_controller.h"

// TODO: there is no flight yet.

void PlayerController::StartExitWorldAnimation() {}

void PlayerController::GoToNextWorldFromWorldRecapScreen() {}

void PlayerController::OnHelicopterAttached() {}

void PlayerController::OnHelicopterDeparted() {}

void PlayerController::OnHelicopterDetached() {}
