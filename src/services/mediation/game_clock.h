#pragma once

namespace Dasko::Sdk::MediationMax {

/// Play time: what has passed with the application in the foreground. It starts anew with each engine.
class GameClock {
public:
    static void Init();

    /// Seconds spent paused.
    static float BackgroundTime();
    static float UnpausedUnscaledTime();
};

} // namespace Dasko::Sdk::MediationMax
