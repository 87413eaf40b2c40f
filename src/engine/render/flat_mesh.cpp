/*
 * Rebuilds a range of triangles so that each takes its look from its last corner, while the other
 * two only lend a position. Corners are gathered by place, which is a rounded position and a
 * joint. Each face then looks for a claimed vertex with its look at one of its places, claims a
 * free one, or adds one. A claimed vertex is not rewritten, which keeps the earlier faces right.
 */
#include "engine/render/flat_mesh.h"

#include <map>
#include <tuple>

namespace {

// A cell is 0.1 mm wide: 1.00004 m and 1 m both round to 10000 and become one place.
constexpr float kPlacesPerMetre = 10000;

bool LookAlike(const MeshVertex& a, const MeshVertex& b) {
    return glm::dot(a.normal, b.normal) > 0.9999f && a.color == b.color && a.glow == b.glow && a.shine == b.shine &&
           a.tint == b.tint;
}

/// Gives every face a vertex that carries its look, adding one only where none can be had.
class CornerSharer {
public:
    void Add(const std::array<MeshVertex, 3>& face) {
        // Map nodes stay put on insertion, so the first pointers survive the later lookups.
        const std::array places{&PlaceOf(face[0]), &PlaceOf(face[1]), &PlaceOf(face[2])};
        const auto [corner, vertex] = Carrier(face, places);
        // The corners are turned, not swapped, which keeps the winding: with carrier 0 the order
        // is 1, 2, 0.
        m_mesh.indices.push_back(places[(corner + 1) % 3]->front());
        m_mesh.indices.push_back(places[(corner + 2) % 3]->front());
        m_mesh.indices.push_back(vertex);
    }

    MeshData Take() { return std::move(m_mesh); }

private:
    using Place = std::vector<std::uint32_t>; ///< The vertices at one point of one joint.

    Place& PlaceOf(const MeshVertex& vertex) {
        const glm::ivec3 cell = glm::round(vertex.position * kPlacesPerMetre);
        Place& place = m_places[{cell.x, cell.y, cell.z, vertex.joint}];
        if (place.empty())
            place.push_back(Append(vertex));
        return place;
    }

    std::uint32_t Append(const MeshVertex& vertex) {
        m_mesh.vertices.push_back(vertex);
        m_claimed.push_back(false);
        return static_cast<std::uint32_t>(m_mesh.vertices.size() - 1);
    }

    std::pair<int, std::uint32_t> Carrier(const std::array<MeshVertex, 3>& face, const std::array<Place*, 3>& places) {
        // The triangles of a polygon fan out from its first corner, so that one is the best to claim, then the last.
        constexpr int kPreference[] = {0, 2, 1};
        for (int corner : kPreference)
            for (std::uint32_t vertex : *places[corner])
                if (m_claimed[vertex] && LookAlike(m_mesh.vertices[vertex], face[corner]))
                    return {corner, vertex};
        for (int corner : kPreference) {
            const std::uint32_t vertex = places[corner]->front();
            if (!m_claimed[vertex]) {
                // Faces that already use this vertex take only its position, so its look can be
                // replaced.
                m_mesh.vertices[vertex] = face[corner];
                m_claimed[vertex] = true;
                return {corner, vertex};
            }
        }
        places[0]->push_back(Append(face[0]));
        m_claimed.back() = true;
        return {0, places[0]->back()};
    }

    MeshData m_mesh;
    std::vector<bool> m_claimed;
    std::map<std::tuple<int, int, int, int>, Place> m_places;
};

} // namespace

MeshData ShareCorners(const MeshData& mesh, MeshRange range) {
    CornerSharer sharer;
    // A leftover of one or two indices is dropped: 7 indices give 2 triangles.
    for (int i = range.first; i + 2 < range.first + range.count; i += 3)
        sharer.Add(
            {mesh.vertices[mesh.indices[i]], mesh.vertices[mesh.indices[i + 1]], mesh.vertices[mesh.indices[i + 2]]});
    return sharer.Take();
}
