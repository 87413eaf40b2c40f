#pragma once

#include "engine/scene/component.h"

class Room;

/// A fixed point that zombies and bots walk by. It is a direct child of its room. A link leads one way, so a doorway
/// lists it on both sides.
class Waypoint : public Component {
public:
    /// The length of each link, in the order of `ConnectedWaypoint`.
    std::vector<float> DistanceToWayPoints;

    // For the search that is under way. Outside the graph the distance stays 0, which no path can beat.
    bool NavigationFlag = false; ///< Visited.
    float NavigationMinDist = 0;
    Ref<Waypoint> PrevNavigationWaypoint;

    const std::vector<Ref<Waypoint>>& ConnectedWaypoint() const { return m_connectedWaypoint; }
    /// Adds a link from here, unless there is one.
    void Connect(const Ref<Waypoint>& other);
    bool RegisterToGraph() const { return m_registerToGraph; }
    /// Empty outside the base.
    const Ref<Room>& GetRoom() const { return m_room; }

    /// A walker this near has arrived.
    float WaypointRadius() const { return m_waypointRadius; }
    void SetWaypointRadius(float radius) { m_waypointRadius = radius; }
    float WayPointRadiusSqr() const { return m_wayPointRadiusSqr; }
    void SetWayPointRadiusSqr(float squared) { m_wayPointRadiusSqr = squared; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void MeasureLinks();

    std::vector<Ref<Waypoint>> m_connectedWaypoint;
    bool m_registerToGraph = true;
    float m_waypointRadius = 0.5f;
    float m_wayPointRadiusSqr = 0.25f;
    Ref<Room> m_room;
};
