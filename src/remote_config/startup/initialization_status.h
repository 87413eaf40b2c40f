#pragma once

#include "engine/async/task.h"
#include "engine/base/event.h"

namespace Dasko::Sdk {

/// Counts the SDK's components as they report ready. It completes when all have, or when the grace period runs out.
class InitializationStatus {
public:
    Event<> Completed;

    bool IsCompleted() const { return m_completed; }
    void RegisterComponents(int total);
    void ReportComponentInitialized();
    Task<> StartGracePeriod();

private:
    void Complete();

    int m_total = 0;
    int m_initialized = 0;
    bool m_completed = false;
};

} // namespace Dasko::Sdk
