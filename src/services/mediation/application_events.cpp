/*
 * Measures play time by subtracting the time spent paused from the unscaled clock. The component
 * passes pauses to an event held by an engine system, and PausedTime adds them up from there.
 * GameClock::Init has to run first, since without it PausedTime hears of no pause and the total
 * stays zero.
 */
#include "services/mediation/application_events.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/scene/engine.h"
#include "services/mediation/single_instance_component.h"

namespace Dasko::Sdk::MediationMax {
namespace {

struct PauseListeners final : EngineSystem {
    Event<bool> paused;
};

struct PausedTime final : EngineSystem {
    float total = 0;
    std::optional<float> pausedAt; ///< Real time; none in the foreground.

    // Paused at 100 and resumed at 130 adds 30. A resume with no pause before it adds nothing, and
    // a clock that went back counts as zero.
    void OnApplicationPaused(bool paused) {
        const auto now = static_cast<float>(Time::RealNow());
        if (paused)
            pausedAt = now;
        else if (const std::optional<float> since = std::exchange(pausedAt, std::nullopt))
            total += std::max(now - *since, 0.0f);
    }
};

} // namespace

class ApplicationEvents::ApplicationEventBroadcaster final
    : public SingleInstanceComponent<ApplicationEventBroadcaster> {
    void OnApplicationPause(bool paused) override { Engine::System<PauseListeners>().paused(paused); }
};

using ApplicationEventBroadcaster = ApplicationEvents::ApplicationEventBroadcaster;
REGISTER_COMPONENT(ApplicationEventBroadcaster);

Event<bool>& ApplicationEvents::ApplicationPaused() {
    ApplicationEventBroadcaster::Instance();
    return Engine::System<PauseListeners>().paused;
}

void GameClock::Init() {
    ApplicationEvents::ApplicationPaused().Add(&Engine::System<PausedTime>(), &PausedTime::OnApplicationPaused);
}

float GameClock::BackgroundTime() {
    // A pause still running is not in it until the resume.
    return Engine::System<PausedTime>().total;
}

float GameClock::UnpausedUnscaledTime() {
    return Time::UnscaledNow() - BackgroundTime();
}

} // namespace Dasko::Sdk::MediationMax
