#pragma once

#include "engine/scene/authored_event.h"
#include "engine/scene/component.h"

/// A point of the intro's walk, where something may happen.
class ScenarioWaypoint : public Component {
public:
    Ref<ScenarioWaypoint> NextWaypoint;

    float WaitDelay() const { return m_waitDelay; }
    float Tolerance() const { return m_tolerance; }
    void OnWaypointReached() const { m_onWaypointReached(); }

private:
    void Describe(Fields& fields) override;

    float m_waitDelay = 0; ///< Scaled seconds.
    float m_tolerance = 0.1f;
    AuthoredEvent m_onWaypointReached;
};

/// The intro of the very first level: it walks the player along a chain of waypoints, whose events tell the story.
class WorldScenario : public Component {
public:
    static bool IsPlayingScenario() { return s_isPlayingScenario; }
    static void ResetData();

    void StartScenario();
    void SkipScenario() const { m_onScenarioSkip(); }
    void GoToNextWaypoint();
    void OnScenarioEnd();
    /// Ends a running intro at once, and leaves the world as if it had been skipped.
    void CutShort();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;

    static inline bool s_isPlayingScenario = false;

    Ref<Object> m_startPoint;
    Ref<ScenarioWaypoint> m_firstWaypoint;
    AuthoredEvent m_onScenarioStart;
    AuthoredEvent m_onScenarioSkip;
    Ref<ScenarioWaypoint> m_currentWaypoint;
    bool m_isWaiting = false;
    float m_waitTimer = 0;
};
