#pragma once

#include "engine/scene/component.h"

class Waypoint;

/// A convex part of the base: its trigger boxes tell zombies which rooms they are in, and its waypoints are all linked
/// to each other. (The player keeps its own list of rooms, from its own trigger hooks.)
class Room : public Component {
public:
    const std::vector<Ref<Waypoint>>& Waypoints() const { return m_waypoints; }
    /// Whether the point is over or under one of its boxes.
    bool Covers(Vec3 point) const;

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    std::vector<Ref<Waypoint>> m_waypoints;
};
