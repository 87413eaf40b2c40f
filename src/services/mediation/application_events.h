#pragma once

#include "engine/base/event.h"

namespace Dasko::Sdk::MediationMax {

/// Relays the application's pauses to code that is not a component.
class ApplicationEvents {
public:
    class ApplicationEventBroadcaster;

    /// True for a pause, false for a resume. Its listeners go with the engine.
    static Event<bool>& ApplicationPaused();
};

/// Play time: what has passed with the application in the foreground. It starts anew with each engine.
class GameClock {
public:
    static void Init();

    /// Seconds spent paused.
    static float BackgroundTime();
    static float UnpausedUnscaledTime();
};

} // namespace Dasko::Sdk::MediationMax
