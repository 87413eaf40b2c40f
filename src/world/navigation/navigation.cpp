/*
 * Bakes a table of shortest paths between rooms and waypoints, so that a lookup costs one hash
 * access. Waypoints and rooms come and go through the register calls, which only mark the table
 * dirty; the next update rebuilds it whole, with one search per waypoint. Until then FindPath
 * answers from the old table.
 */
#include "world/navigation/navigation.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "world/base/room.h"
#include "world/navigation/waypoint.h"

REGISTER_COMPONENT(Navigation, -500);

std::size_t NavigationKey::Hash::operator()(const NavigationKey& key) const {
    // Multiplying one half before the XOR makes the mix depend on which pointer is which.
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
    // However many changes came since the last update, they cost one bake.
    if (std::exchange(m_isDirty, false))
        BakeNavigation();
}

void Navigation::BakeNavigation() {
    m_bakedNavigation.clear();
    for (const Ref<Waypoint>& from : m_waypoints)
        Dijkstra(from);
}

// One search serves every room: the first of a room's waypoints to be visited is its nearest.
void Navigation::Dijkstra(const Ref<Waypoint>& from) {
    // The search keeps its state on the waypoints themselves, so each run must first wipe what the
    // last one left, and two searches can't overlap.
    for (const Ref<Waypoint>& waypoint : m_waypoints) {
        waypoint->NavigationFlag = false;
        waypoint->NavigationMinDist = std::numeric_limits<float>::infinity();
        waypoint->PrevNavigationWaypoint = nullptr;
    }
    from->NavigationMinDist = 0;

    for (;;) {
        // False sorts before true, so an unvisited waypoint at distance 7 comes before a visited
        // one at 0. The list can't be empty here, because it holds the starting waypoint.
        const Ref<Waypoint>& nearest = *std::ranges::min_element(m_waypoints, {}, [](const Ref<Waypoint>& waypoint) {
            return std::pair(waypoint->NavigationFlag, waypoint->NavigationMinDist);
        });
        // If even the best candidate is visited, all are; if it is infinitely far, the rest can't
        // be reached.
        if (nearest->NavigationFlag || std::isinf(nearest->NavigationMinDist))
            return;
        nearest->NavigationFlag = true;

        const Ref<Room>& room = nearest->GetRoom();
        // A waypoint without a room, or with one that is not registered, is still walked through
        // but gets no entry.
        if (room != from->GetRoom() && std::ranges::count(m_rooms, room) > 0) {
            if (const auto [entry, added] = m_bakedNavigation.try_emplace({from, room}); added) {
                // The search runs outward from the waypoint, so the chain of predecessors already
                // reads from the room to it. If A led to B and B to C, the stored path is C, B, A.
                for (Ref<Waypoint> step = nearest; step; step = step->PrevNavigationWaypoint)
                    entry->second.push_back(step);
            }
        }
        for (std::size_t link = 0; link < nearest->ConnectedWaypoint().size(); ++link) {
            const Ref<Waypoint>& next = nearest->ConnectedWaypoint()[link];
            const float distance = nearest->NavigationMinDist + nearest->DistanceToWayPoints[link];
            // With the nearest at 3 and a link of 2, a neighbour at 6 drops to 5; on a tie the
            // earlier route stays.
            if (next && next->IsActiveAndEnabled() && !next->NavigationFlag && distance < next->NavigationMinDist) {
                next->NavigationMinDist = distance;
                next->PrevNavigationWaypoint = nearest;
            }
        }
    }
}
