#pragma once

#include "engine/scene/component.h"

/// What energy and lives share: a stock that comes back by one unit at the end of each refill period.
class RefillManager : public Component {
public:
    Event<float> OnRefillTimeChanged;

protected:
    /// Moves the time to the next refill on by the time that the player was away. The units that fell due are not
    /// added, and a stock of -1, which was never set up, has no timer.
    static void CatchUp(int stock, float& cooldown, float refillDuration);
};
