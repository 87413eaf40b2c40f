#pragma once

#include "buttons.h"

class Driver;

// What a player does about the bonus arena and infinite mode.

/// After a tap on Start. When that has brought up the arena's offer, enters it, or declines and taps Start again.
void AnswerArenaOffer(Driver& driver, bool accept);
/// The free upgrade that he would take, while a run offers some.
std::optional<VisibleButton> FindUpgradeChoice();
/// He lies dead in a run, where the state stays INGAME.
bool HasFallenInRun();
/// The nearest heart or stick of dynamite that lies in sight.
std::optional<Vec3> FindPickup();
