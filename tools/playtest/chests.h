#pragma once

#include "engine/math/math.h"

class Driver;

/// A chest's panel or its opening has paused the game.
bool IsHeldByChest();
/// Closes the panel of a chest that the player has brushed on his way to somewhere else. False when there was none.
bool PassChest(Driver& driver, Vec3 goal);
