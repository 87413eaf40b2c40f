#pragma once

class Driver;

/// True once the choice of a powerup is at rest on the screen; false when none is due.
bool WaitForPowerupChoice(Driver& driver);
/// Says "no thanks" to the choice of a powerup, which holds its level paused. Does nothing when none is due.
void DeclinePowerup(Driver& driver);
