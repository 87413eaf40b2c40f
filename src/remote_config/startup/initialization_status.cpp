/*
 * Counts readiness reports against a total and completes once, at the last expected report or at
 * the end of the grace period. RegisterComponents must come before the reports, since the total is
 * compared only when a report arrives.
 */
#include "remote_config/startup/initialization_status.h"

#include "engine/base/log.h"

namespace Dasko::Sdk {
namespace {

constexpr double kGracePeriodSeconds = 5;

} // namespace

void InitializationStatus::RegisterComponents(int total) {
    m_total = total;
    Log::Info("[InitializationStatus] Components to initialize: Total: {0}", m_total);
}

void InitializationStatus::ReportComponentInitialized() {
    Log::Info("[InitializationStatus] Component initialized. Total: {0}", ++m_initialized);
    // With a total of 3, the third report completes. If the grace period has ended before it, the
    // report is only counted.
    if (m_initialized == m_total && !m_completed) {
        Log::Info("[InitializationStatus] Initialization completed");
        Complete();
    }
}

Task<> InitializationStatus::StartGracePeriod() {
    co_await Delay(kGracePeriodSeconds);
    if (m_completed)
        co_return;
    Log::Info("[InitializationStatus] Forcing initialization completed after grace period. Initialized: {0} Total: {1}",
              m_initialized, m_total);
    Complete();
}

void InitializationStatus::Complete() {
    // Set before the event, so that a listener already sees IsCompleted as true.
    m_completed = true;
    Completed();
}

} // namespace Dasko::Sdk
