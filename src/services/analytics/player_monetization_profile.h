#pragma once

#include "engine/async/task.h"
#include "services/analytics/analytics_types.h"

namespace Dasko::Sdk {

/// Where the SDK would sum up what a player has earned the game. It is awaited at the start and for each ad's revenue,
/// but keeps nothing: no feature of the game asks it.
class PlayerMonetizationProfile {
public:
    static Task<> Initialize() { co_return; }
    static Task<> TrackAdRevenue(AdRevenueData /*data*/) { co_return; }
};

} // namespace Dasko::Sdk
