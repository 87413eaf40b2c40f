#pragma once

#include "engine/scene/component.h"

#include <unordered_map>

class Room;
class Waypoint;

/// Names the way from the room `to` to the waypoint `from`, which is where the search starts.
struct NavigationKey {
    Ref<Waypoint> from;
    Ref<Room> to;

    bool operator==(const NavigationKey&) const = default;

    struct Hash {
        std::size_t operator()(const NavigationKey& key) const;
    };
};

/// Knows the shortest way from every room to every waypoint outside it. The table is rebuilt in the frame after a room
/// or a waypoint has come or gone, so copy a path that must last.
class Navigation : public Component {
public:
    /// Starts in the key's room and ends at its waypoint.
    using Path = std::vector<Ref<Waypoint>>;
    using Table = std::unordered_map<NavigationKey, Path, NavigationKey::Hash>;

    void RegisterWaypoint(const Ref<Waypoint>& waypoint);
    void UnregisterWaypoint(const Ref<Waypoint>& waypoint);
    void RegisterRoom(const Ref<Room>& room);
    void UnregisterRoom(const Ref<Room>& room);
    const std::vector<Ref<Room>>& Rooms() const { return m_rooms; }

    const Table& BakedNavigation() const { return m_bakedNavigation; }
    /// Null for the waypoint's own room and for one that is cut off from it.
    const Path* FindPath(const NavigationKey& key) const;

private:
    void OnCreate() override;
    void OnUpdate() override;
    void BakeNavigation();
    void Dijkstra(const Ref<Waypoint>& from);

    std::vector<Ref<Waypoint>> m_waypoints;
    std::vector<Ref<Room>> m_rooms;
    Table m_bakedNavigation;
    bool m_isDirty = false;
};
