#pragma once

#include <functional>

#include "services/analytics/pipeline/application_events_proxy.h"
#include "services/analytics/pipeline/event_record.h"

namespace Dasko::Sdk {

/// Where a tool hands its records.
using RecordTracker = std::function<void(RuntimeAnalyticsEvent)>;

/// Seconds in the foreground, over all runs.
class PlaytimeTool final : public IApplicationEventsProxy {
public:
    explicit PlaytimeTool(double saveOnDiskInterval);

    double TotalPlaytime() const { return m_totalPlayTime + m_sessionPlayTime; }
    void Tick(float deltaTime) override;

private:
    double m_saveOnDiskInterval;
    // In a float, a frame's length would be lost in the rounding after some days of play.
    double m_sessionPlayTime; ///< Goes on from its stored value, so it is this one that grows.
    double m_totalPlayTime;
    double m_saveTimer = 0;
};

class ISessionIdProvider {
public:
    virtual ~ISessionIdProvider() = default;
    virtual const std::optional<std::string>& SessionId() const = 0;
};

/// Reports pauses, and opens a session at the start and after a long one.
class AppLifeCycleTool final : public IApplicationEventsProxy, public ISessionIdProvider {
public:
    explicit AppLifeCycleTool(RecordTracker track) : m_track(std::move(track)) {}

    const std::optional<std::string>& SessionId() const override { return m_sessionId; }
    void GenerateNewSessionId();
    void NotifyPause(bool paused, float timePaused) override;

private:
    std::optional<std::string> m_sessionId;
    RecordTracker m_track;
};

/// Reports the mean frame rate of each stretch of play, and how many of its seconds were too slow.
class DaskoAnalyticsFpsTool final : public IApplicationEventsProxy {
public:
    DaskoAnalyticsFpsTool(RecordTracker track, float secondsBeforeStartMeasuring, float secondsToSendAverageFps,
                          float fpsCriticalThreshold);

    void Tick(float deltaTime) override;

private:
    void Submit(float seconds, int frames, int criticalSeconds) const;

    RecordTracker m_track;
    float m_secondsBeforeStartMeasuring;
    float m_secondsToSendAverageFps;
    float m_fpsCriticalThreshold;
    int m_fpsCountForAverage = 0;
    int m_fpsCountForCritical = 0;
    int m_secondsWithCriticalFps = 0;
    bool m_fpsAnalysisStarted = false;
    float m_averageFpsTimeCounter = 0;
    float m_criticalFpsTimeCounter = 0;
};

/// Reports the first scene, and each one that replaces all others.
class DaskoAnalyticsSceneChangeTool final : public Referable {
public:
    DaskoAnalyticsSceneChangeTool(RecordTracker track, const PlaytimeTool& playtimeTool)
        : m_track(std::move(track)), m_playtimeTool(playtimeTool) {}

    void Initialize();
    void OnSceneLoaded(const Scene& scene, bool isAdditive) const;

private:
    void Track(const Scene& scene, std::string eventName) const;

    RecordTracker m_track;
    const PlaytimeTool& m_playtimeTool;
};

} // namespace Dasko::Sdk
