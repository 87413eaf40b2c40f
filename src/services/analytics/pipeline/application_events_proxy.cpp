/*
 * Turns the engine's callbacks into ticks and notices for the listed pieces, and keeps background
 * time out of the ticks.
 */
#include "services/analytics/pipeline/application_events_proxy.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"

namespace Dasko::Sdk {

REGISTER_COMPONENT(DaskoAnalyticsComponentProxy);

void DaskoAnalyticsComponentProxy::OnUpdate() {
    // The exchange takes a pause off one frame only: a delta of 62 seconds after a pause of 60
    // ticks 2. Both limits at 0 matter because the pause is measured by the calendar clock, which
    // can be set back.
    const float paused = std::max(0.f, std::exchange(m_pausedTimeInSeconds, 0.f));
    const float deltaTime = std::max(0.f, Time::UnscaledDelta() - paused);
    for (const auto& item : m_list)
        item->Tick(deltaTime);
}

void DaskoAnalyticsComponentProxy::OnApplicationPause(bool paused) {
    // The engine sends a resume at start-up, and a pause at quit even when it is paused already.
    if (paused == m_dateTimeWhenPaused.has_value())
        return;
    // A stored time means that the application is paused, so this is the resume.
    if (m_dateTimeWhenPaused) {
        m_pausedTimeInSeconds = static_cast<float>((DateTime::UtcNow() - *m_dateTimeWhenPaused).TotalSeconds());
        m_dateTimeWhenPaused.reset();
    } else {
        m_dateTimeWhenPaused = DateTime::UtcNow();
    }
    for (const auto& item : m_list)
        item->NotifyPause(paused, paused ? 0 : m_pausedTimeInSeconds);
}

void DaskoAnalyticsComponentProxy::OnApplicationQuit() {
    for (const auto& item : m_list)
        item->NotifyQuit();
}

} // namespace Dasko::Sdk
