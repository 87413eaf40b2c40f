#include "floor_map.h"

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

#include <set>

namespace {

constexpr float kCell = 0.5f;
constexpr float kFineCell = 0.1f;
constexpr std::size_t kPlacesOfANook = 40;
constexpr float kBodyRadius = 0.35f; ///< A little less than the player's, who may be leaning on a wall.
constexpr std::size_t kMaxPlaces = 12'000;

LayerMask Scenery() {
    static const LayerMask layers = LayerMask::Named({"Default", "Obstacle", "Window", "Barricade", "PlayerObstacle"});
    return layers;
}

} // namespace

FloorMap::FloorMap(Vec3 from) {
    from.y = 0;
    Flood(from, kCell);
    // The gap through which he squeezed in can lie between two cells.
    if (m_places.size() < kPlacesOfANook)
        Flood(from, kFineCell);
}

void FloorMap::Flood(Vec3 from, float cellSize) {
    m_places = {{from}};
    std::vector<std::pair<int, int>> cells{{0, 0}};
    std::set<std::pair<int, int>> seen{{0, 0}};
    for (std::size_t i = 0; i < cells.size() && cells.size() < kMaxPlaces; ++i) {
        for (const auto& [dx, dz] : {std::pair{0, 1}, {1, 0}, {0, -1}, {-1, 0}}) {
            const std::pair cell{cells[i].first + dx, cells[i].second + dz};
            const Vec3 position = from + Vec3(cell.first, 0, cell.second) * cellSize;
            std::array<Ref<Collider>, 1> blocker;
            if (seen.insert(cell).second &&
                Physics::OverlapSphere(position + Math::kUp, kBodyRadius, blocker, Scenery(), Triggers::Ignore) == 0) {
                cells.push_back(cell);
                m_places.push_back({position, i});
            }
        }
    }
}

float FloorMap::Clearance(Vec3 from, Vec3 direction, float limit) {
    std::array<CastHit, 1> hit;
    const Vec3 waist{from.x, 1, from.z};
    return Physics::SphereCast(waist, kBodyRadius, direction, limit, hit, Scenery(), Triggers::Ignore) > 0
               ? hit[0].distance
               : limit;
}

bool FloorMap::IsClear(Vec3 from, Vec3 to) {
    const Vec3 offset = FlatOffset(from, to);
    const float length = glm::length(offset);
    return length < 0.01f || Clearance(from, offset / length, length) >= length;
}

std::optional<Vec3> FloorMap::FirstWhere(const std::function<bool(Vec3)>& test) const {
    const auto found = std::ranges::find_if(m_places, test, &Place::position);
    return found == m_places.end() ? std::nullopt : std::optional(found->position);
}

std::size_t FloorMap::IndexNearestTo(Vec3 point) const {
    const auto distance = [point](const Place& place) { return glm::length(FlatOffset(place.position, point)); };
    return std::ranges::min_element(m_places, {}, distance) - m_places.begin();
}

Vec3 FloorMap::NearestTo(Vec3 point) const {
    return m_places[IndexNearestTo(point)].position;
}

Vec3 FloorMap::NextCorner(Vec3 goal) const {
    std::size_t index = IndexNearestTo(goal);
    while (m_places[index].previous != 0 && !IsClear(m_places.front().position, m_places[index].position))
        index = m_places[index].previous;
    return m_places[index].position;
}
