/*
 * Reads the engine's real time and runs a repeating callback, first called after one full
 * interval.
 */
#include "services/sdk_ads/game_clock.h"

#include "engine/base/log.h"
#include "engine/base/time.h"

namespace Dasko::Sdk::Ads {

double RuntimeGameClock::TimeSinceStartup() {
    return Time::RealNow();
}

Task<> RuntimeGameClock::ScheduleCallback(double interval, std::function<void()> callback, CancellationToken token) {
    for (;;) {
        co_await Delay(interval, token);
        // An exception from the callback is logged and the rounds go on. The delay stays outside,
        // so cancellation still ends the loop.
        try {
            callback();
        } catch (const std::exception&) {
            Log::Exception("RuntimeGameClock");
        }
    }
}

} // namespace Dasko::Sdk::Ads
