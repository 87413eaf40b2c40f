#include "world/navigation/navigation.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "world/base/room.h"
#include "world/navigation/waypoint.h"

REGISTER_COMPONENT(Navigation, -500);

std::size_t NavigationKey::Hash::operator()(const NavigationKey& key) const {
    return (std::hash<const void*>{}(key.from.Get()) * 397) ^ std::hash<const void*>{}(key.to.Get());
}

void Navigation::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void Navigation::RegisterWaypoint(const Ref<Waypoint>& waypoint) {
    m_waypoints.push_back(waypoint);
    m_isDirty = true;
}

void Navigation::UnregisterWaypoint(const Ref<Waypoint>& waypoint) {
    std::erase(m_waypoints, waypoint);
    m_isDirty = true;
}

void Navigation::RegisterRoom(const Ref<Room>& room) {
    m_rooms.push_back(room);
    m_isDirty = true;
}

void Navigation::UnregisterRoom(const Ref<Room>& room) {
    std::erase(m_rooms, room);
    m_isDirty = true;
}

const Navigation::Path* Navigation::FindPath(const NavigationKey& key) const {
    const auto found = m_bakedNavigation.find(key);
    return found == m_bakedNavigation.end() ? nullptr : &found->second;
}

void Navigation::OnUpdate() {
    if (std::exchange(m_isDirty, false))
        BakeNavigation();
}

void Navigation::BakeNavigation() {
    m_bakedNavigation.clear();
    for (std::size_t from = 0; from < m_waypoints.size(); ++from)
        Dijkstra(from);
}

// One search serves every room: the first of a room's waypoints to be settled is its nearest.
void Navigation::Dijkstra(std::size_t from) {
    struct Node {
        Ref<Waypoint> waypoint;
        float distance = std::numeric_limits<float>::infinity();
        const Node* previous = nullptr;
        bool settled = false;
    };
    std::vector<Node> nodes;
    nodes.reserve(m_waypoints.size());
    for (const Ref<Waypoint>& waypoint : m_waypoints)
        nodes.push_back({waypoint});
    nodes[from].distance = 0;
    const Ref<Waypoint>& start = m_waypoints[from];

    for (;;) {
        Node& nearest = *std::ranges::min_element(
            nodes, {}, [](const Node& node) { return std::pair(node.settled, node.distance); });
        if (nearest.settled || std::isinf(nearest.distance))
            return;
        nearest.settled = true;

        const Waypoint& waypoint = *nearest.waypoint;
        const Ref<Room>& room = waypoint.GetRoom();
        if (room != start->GetRoom() && std::ranges::count(m_rooms, room) > 0) {
            if (const auto [entry, added] = m_bakedNavigation.try_emplace({start, room}); added) {
                for (const Node* step = &nearest; step; step = step->previous)
                    entry->second.push_back(step->waypoint);
            }
        }
        for (std::size_t link = 0; link < waypoint.ConnectedWaypoint().size(); ++link) {
            const auto next = std::ranges::find(nodes, waypoint.ConnectedWaypoint()[link], &Node::waypoint);
            const float distance = nearest.distance + waypoint.DistanceToWayPoints[link];
            if (next != nodes.end() && !next->settled && distance < next->distance) {
                next->distance = distance;
                next->previous = &nearest;
            }
        }
    }
}
