#include "world/navigation/navigation.h"

#include "support/game_test.h"
#include "world/base/room.h"
#include "world/navigation/waypoint.h"

namespace {

class Paths : public GameTest {
protected:
    /// The names of the waypoints from the room to the waypoint.
    std::string Way(std::string_view room, std::string_view waypoint) {
        RunFrames(2);
        const Navigation::Path* path = Shortcuts::Get<Navigation>()->FindPath(
            {m_base->FindDescendant(waypoint)->GetComponent<Waypoint>(), m_base->Find(room)->GetComponent<Room>()});
        std::string names;
        for (const Ref<Waypoint>& step : path ? *path : Navigation::Path())
            names += step->Owner().Name();
        return names;
    }

    // From the hall to the yard there is a short way through c and a long one through d. A chute leads from the cellar
    // into the hall, and nothing leads to the vault.
    Ref<Object> m_base = Spawn(R"({"Navigation": {}, "children": [
        {"name": "Hall", "Room": {}, "children": [
            {"name": "a", "Waypoint": {"m_connectedWaypoint": ["#f"]}},
            {"name": "b", "position": [2, 0, 0], "Waypoint": {"m_connectedWaypoint": ["#c", "#d"]}}]},
        {"name": "Passage", "Room": {}, "children": [
            {"name": "c", "position": [4, 0, 0], "Waypoint": {"m_connectedWaypoint": ["#b", "#e"]}},
            {"name": "d", "position": [4, 0, 9], "Waypoint": {"m_connectedWaypoint": ["#b", "#e"]}}]},
        {"name": "Yard", "Room": {}, "children": [
            {"name": "e", "position": [6, 0, 0], "Waypoint": {"m_connectedWaypoint": ["#d", "#c"]}}]},
        {"name": "Cellar", "Room": {}, "children": [{"name": "f", "position": [-2, 0, 0], "Waypoint": {}}]},
        {"name": "Vault", "Room": {}, "children": [{"name": "g", "position": [0, 0, 5], "Waypoint": {}}]}]})");
};

TEST_F(Paths, LeadFromARoomsNearestWaypointByTheShortestWay) {
    EXPECT_EQ(Way("Hall", "e"), "bce");
    EXPECT_EQ(Way("Yard", "a"), "ecba");
    EXPECT_EQ(Way("Hall", "a"), "");
    EXPECT_EQ(Way("Vault", "a"), "");
    EXPECT_EQ(Way("Cellar", "b"), "fab");
    EXPECT_EQ(Way("Hall", "f"), "");
}

TEST_F(Paths, FollowWaypointsAndRoomsThatComeAndGo) {
    m_base->FindDescendant("c")->SetActive(false);
    EXPECT_EQ(Way("Hall", "e"), "bde");
    m_base->Find("Passage")->SetActive(false);
    EXPECT_EQ(Way("Hall", "e"), "");
    m_base->Find("Passage")->SetActive(true);
    m_base->FindDescendant("c")->SetActive(true);
    EXPECT_EQ(Way("Hall", "e"), "bce");
}

} // namespace
