/*
 * Links the waypoints of a room to one another, registers the room with the navigation for as long
 * as it is enabled, and keeps the room lists of zombies up to date through trigger events.
 */
#include "world/base/room.h"

#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/physics/collider.h"
#include "world/navigation/navigation.h"
#include "world/navigation/waypoint.h"

REGISTER_COMPONENT(Room, -1);

void Room::OnCreate() {
    m_waypoints = GetComponentsInChildren<Waypoint>();
    // The test also does the registering, and waypoints that the graph turns down are dropped
    // before any links are made.
    std::erase_if(m_waypoints, [](const Ref<Waypoint>& waypoint) { return !waypoint->RegisterToGraph(); });
    for (const Ref<Waypoint>& waypoint : m_waypoints) {
        for (const Ref<Waypoint>& other : m_waypoints)
            waypoint->Connect(other);
    }
}

// Works in the room's own space and ignores height. A box 4 wide with its centre at x = 1 covers
// -1 to 3, edges included.
bool Room::Covers(Vec3 point) const {
    return std::ranges::any_of(Owner().GetComponents<BoxCollider>(), [&](const Ref<BoxCollider>& box) {
        const Vec3 offset = glm::abs(Owner().InverseTransformPoint(point) - box->Centre());
        return offset.x <= box->Size().x / 2 && offset.z <= box->Size().z / 2;
    });
}

void Room::OnEnable() {
    Shortcuts::Get<Navigation>()->RegisterRoom(this);
}

void Room::OnDisable() {
    // The navigation may already be gone when a scene is torn down.
    if (const Ref<Navigation> navigation = Shortcuts::Get<Navigation>())
        navigation->UnregisterRoom(this);
}

void Room::OnTriggerEnter(Collider& other) {
    if (const ZombiePtr zombie = CrowdController::ZombieOf(other)) {
        // Checked before the entry is added: a further box of the same room changes nothing about
        // the zombie's path.
        if (std::ranges::count(zombie->CurrentRooms, Ref<Room>(this)) == 0)
            zombie->IsPlayerPathDirty = true;
        zombie->CurrentRooms.emplace_back(this);
    }
}

void Room::OnTriggerExit(Collider& other) {
    if (const ZombiePtr zombie = CrowdController::ZombieOf(other)) {
        // Once for each box that it stands in.
        if (const auto entry = std::ranges::find(zombie->CurrentRooms, Ref<Room>(this));
            entry != zombie->CurrentRooms.end())
            zombie->CurrentRooms.erase(entry);
    }
}
