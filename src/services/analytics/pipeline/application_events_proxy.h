#pragma once

#include <optional>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/scene/component.h"

namespace Dasko::Sdk {

/// A piece of the pipeline that wants to hear of the application's life.
class IApplicationEventsProxy : public Referable {
public:
    /// `timePaused` is the seconds that a resume has ended.
    virtual void NotifyPause(bool /*paused*/, float /*timePaused*/) {}
    virtual void NotifyQuit() {}
    /// Unscaled seconds, without any spent in the background.
    virtual void Tick(float /*deltaTime*/) {}
};

/// Passes frames, pauses and the quit on to those pieces, in order.
class DaskoAnalyticsComponentProxy final : public Component {
public:
    void Add(IApplicationEventsProxy& item) { m_list.emplace_back(&item); }

private:
    void OnUpdate() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

    std::vector<Ref<IApplicationEventsProxy>> m_list;
    std::optional<DateTime> m_dateTimeWhenPaused;
    float m_pausedTimeInSeconds = 0;
};

} // namespace Dasko::Sdk
