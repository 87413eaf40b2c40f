#pragma once

#include "engine/base/date_time.h"

#include <algorithm>

/// A moment that was saved or remembered, and that something counts from or waits for. At most `wait` can lie between
/// now and it: one that is further ahead is from before the clock went back, and is put there. So no wait lasts longer
/// than it can have been. Read it through this every time, since the clock can go back while the game is open.
///
///     const DateTime recharged = StoredMoment(save.LastTankUseTime).AddSeconds(cooldown);
inline DateTime StoredMoment(DateTime& stored, TimeSpan wait = {}) {
    return stored = std::min(stored, DateTime::Now() + wait);
}
