/*
 * Ties a waypoint to its room, to its neighbours and, while it is enabled, to the navigation
 * graph. Link lengths are kept in a list parallel to the links, which the path search reads by the
 * same index.
 */
#include "world/navigation/waypoint.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "world/base/room.h"
#include "world/navigation/navigation.h"

REGISTER_COMPONENT(Waypoint);

void Waypoint::Describe(Fields& fields) {
    fields.Optional("m_connectedWaypoint", m_connectedWaypoint);
    fields.Optional("m_registerToGraph", m_registerToGraph);
    fields.Optional("m_waypointRadius", m_waypointRadius);
}

void Waypoint::OnCreate() {
    if (const Ref<Object> parent = Owner().Parent())
        m_room = parent->GetComponent<Room>();
    m_wayPointRadiusSqr = m_waypointRadius * m_waypointRadius;
    MeasureLinks();
}

void Waypoint::Connect(const Ref<Waypoint>& other) {
    // Links to itself and duplicates are dropped.
    if (other.Get() == this || std::ranges::count(m_connectedWaypoint, other) > 0)
        return;
    m_connectedWaypoint.push_back(other);
    MeasureLinks();
}

void Waypoint::MeasureLinks() {
    // Starts after the lengths already known: with two measured and three links, only index 2 is
    // added. Earlier lengths are not measured again.
    for (std::size_t i = DistanceToWayPoints.size(); i < m_connectedWaypoint.size(); ++i)
        DistanceToWayPoints.push_back(glm::distance(Position(), m_connectedWaypoint[i]->Position()));
}

void Waypoint::OnEnable() {
    if (m_registerToGraph)
        Shortcuts::Get<Navigation>()->RegisterWaypoint(this);
}

void Waypoint::OnDisable() {
    // The navigation can already be gone when a waypoint is disabled.
    if (const Ref<Navigation> navigation = Shortcuts::Get<Navigation>(); navigation && m_registerToGraph)
        navigation->UnregisterWaypoint(this);
}
