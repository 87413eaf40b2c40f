#pragma once

#include "engine/math/math.h"

class Collector;
class Driver;

// Plays the character as a person would: from what there is to see, with one thumb on the joystick.

/// To that point, or as near as the scenery allows. Gives up after `seconds`, or when the game's state changes.
/// Returns how far from the point the player ends.
float WalkTo(Driver& driver, Vec3 goal, double seconds);

enum class Skill {
    Expert, ///< Reacts at once, steers true, and works out where the zombies will be.
    Casual, ///< Decides every 0.4 s from where things are now, and steers up to 15 degrees off.
};

/// Until the state leaves INGAME: finds a spot from which to shoot, and backs away from what comes near.
/// In a run it also takes the upgrades and the pickups, and ends when the player falls.
/// With a collector he also calls for the help that the HUD offers. False when the level still runs after `seconds`.
bool Fight(Driver& driver, double seconds, Skill skill = Skill::Expert, Collector* collector = nullptr);
