#pragma once

#include "engine/async/task.h"
#include "engine/base/event.h"

namespace Dasko::Sdk {

/// Starts the publisher's SDK in two phases. The first is CoreInitializer's; the second brings up the remote variables,
/// and only then ads, analytics and attribution.
class SdkStartup {
public:
    /// At the earliest load phase, before any scene exists. It forgets any earlier run of this process.
    static void OnApplicationLoad();
    /// After the first scene has loaded. Nobody waits for it.
    static void OnFirstSceneLoaded();

    /// Runs once; it logs its failures and does not fail itself.
    static Task<> RunSecondPhase();

    /// Whether every component has reported ready, or has had its time to.
    static bool IsInitialized();
    static Event<>& Initialized();
};

} // namespace Dasko::Sdk
