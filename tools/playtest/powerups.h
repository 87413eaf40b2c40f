#pragma once

class Driver;

/// Says "no thanks" to the choice of a powerup, which holds its level paused. Does nothing when none is due.
void DeclinePowerup(Driver& driver);
