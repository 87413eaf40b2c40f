#pragma once

#include "engine/async/task.h"
#include "engine/base/event.h"

namespace Dasko::Sdk {

/// Something that the SDK must wait for before it asks for consents. Implementations are found in the type registry.
class ISdkInitializationSemaphore {
public:
    virtual ~ISdkInitializationSemaphore() = default;
    virtual Task<> WaitUntilReady() = 0;
};

/// The first phase of the SDK's start-up: typed configuration, logging, consents, the manifest and the identifiers.
class CoreInitializer {
public:
    /// Raised when the phase ends, whether or not it succeeded.
    static inline Event<> FirstInitializationPhaseCompleted;

    /// Runs once; it logs its failures and does not fail itself.
    static Task<> RunFirstPhase();
    /// Whether the phase succeeded. It can be awaited before the phase has begun.
    static Task<bool> FirstPhaseResult();
    static bool IsFirstInitializationPhaseCompleted() { return FirstPhaseResult().IsDone(); }
};

} // namespace Dasko::Sdk
