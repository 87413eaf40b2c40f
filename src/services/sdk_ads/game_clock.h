#pragma once

#include "engine/async/task.h"

namespace Dasko::Sdk::Ads {

/// The ads' time: real seconds, which neither a pause nor the time scale touches.
struct RuntimeGameClock {
    static double TimeSinceStartup();
    /// Calls back after every interval until the token is cancelled.
    static Task<> ScheduleCallback(double interval, std::function<void()> callback, CancellationToken token);
};

/// A member whose token ends its owner's tasks when the owner goes.
class Lifetime : public CancellationSource {
public:
    Lifetime() = default;
    Lifetime(const Lifetime&) = delete;
    Lifetime& operator=(const Lifetime&) = delete;
    ~Lifetime() { Cancel(); }
};

} // namespace Dasko::Sdk::Ads
