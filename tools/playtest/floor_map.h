#pragma once

#include "engine/math/math.h"

#include <functional>
#include <optional>

/// Everywhere that the player can walk from one point, as a grid felt out from the scenery at that moment.
class FloorMap {
public:
    explicit FloorMap(Vec3 from);

    /// Whether the player fits all along a straight line.
    static bool IsClear(Vec3 from, Vec3 to);
    /// How far the player can go in a direction of length 1, up to `limit`.
    static float Clearance(Vec3 from, Vec3 direction, float limit);

    /// The place that is the fewest steps away of those that pass the test.
    std::optional<Vec3> FirstWhere(const std::function<bool(Vec3)>& test) const;
    Vec3 NearestTo(Vec3 point) const;
    /// Where to head straight for, from the map's start, on the way to the place nearest to `goal`.
    Vec3 NextCorner(Vec3 goal) const;

private:
    struct Place {
        Vec3 position;
        std::size_t previous = 0;
    };

    void Flood(Vec3 from, float cellSize);
    std::size_t IndexNearestTo(Vec3 point) const;

    std::vector<Place> m_places; ///< In the order of their distance in steps.
};

/// The way from one point to another along the floor.
inline Vec3 FlatOffset(Vec3 from, Vec3 to) {
    return {to.x - from.x, 0, to.z - from.z};
}
