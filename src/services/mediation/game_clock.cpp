/*
 * Subtracts the real time spent paused from the engine's unscaled clock. Init must subscribe the
 * engine system that keeps the total, or no pause is counted.
 */
#include "services/mediation/game_clock.h"

#include "engine/base/time.h"
#include "engine/scene/engine.h"

namespace Dasko::Sdk::MediationMax {
namespace {

struct PausedTime final : EngineSystem {
    float total = 0;
    std::optional<float> pausedAt; ///< Real time; none in the foreground.

    void OnApplicationPaused(bool paused) {
        const auto now = static_cast<float>(Time::RealNow());
        // A pause is added on resuming: one from 10 to 25 adds 15. A resume with no pause before
        // it adds nothing.
        if (paused)
            pausedAt = now;
        else if (const std::optional<float> since = std::exchange(pausedAt, std::nullopt))
            total += std::max(now - *since, 0.0f);
    }
};

} // namespace

void GameClock::Init() {
    Engine::Get().OnPause.Add(&Engine::System<PausedTime>(), &PausedTime::OnApplicationPaused);
}

float GameClock::BackgroundTime() {
    return Engine::System<PausedTime>().total;
}

float GameClock::UnpausedUnscaledTime() {
    return Time::UnscaledNow() - BackgroundTime();
}

} // namespace Dasko::Sdk::MediationMax
