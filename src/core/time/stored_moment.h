#pragma once

#include "engine/base/date_time.h"

#include <algorithm>

/// A moment of the save that something counts from, or waits for. At most `wait` can lie between now and it: one that
/// is further ahead was stored while the clock was wrong, and is put there. So no wait ever lasts longer than it
/// should.
///
///     const DateTime recharged = StoredMoment(save.LastTankUseTime).AddSeconds(cooldown);
inline DateTime StoredMoment(DateTime& stored, TimeSpan wait = {}) {
    return stored = std::min(stored, DateTime::Now() + wait);
}
