#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "economy/rewards/owed_prizes.h"
#include "engine/async/routine.h"
#include "engine/math/math.h"
#include "ui_framework/transitions/screen_transition_handler.h"

#include <span>

/// What the two fights away from the base share: the bonus arena and infinite mode.
namespace AwayMode {

inline constexpr std::string_view kArenaOfferView = "StartBonusLevelPopupScreen";
inline constexpr std::string_view kRunChoiceView = "InfiniteStartChoicePopup";
inline constexpr std::string_view kRunEntryView = "InfiniteModePopupPopupScreen";

/// From the moment that either is entered, before the screen is covered.
bool IsUnderWay();
/// One of the popups that lead to an infinite run is up.
bool IsRunOnOffer();
/// What the fight that is under way has earned, until its recap pays.
Earnings UnclaimedEarnings();
/// Only from the lobby, and only one at a time.
bool CanEnter();

/// Waits for a transition that is still playing, since the handler would refuse this one.
Routine PlayTransition(ScreenTransitionDefinition transition, std::function<void()> onCovered);

/// The player's spawn point in the current world.
Vec3 Home();
/// Puts them beside a player who stands at `spawn`.
void BringBots(Vec3 spawn, bool heal);

/// The zombies that are alive now, with nothing left to drop.
std::vector<ZombiePtr> StripZombies();
/// Kills those that still live, the last first.
void KillZombies(std::span<const ZombiePtr> zombies);

/// Sends the tank's bubble to a player who is about to fall. False when it is not the moment.
bool TryOfferTank();

} // namespace AwayMode
