#include "engine/render/lean_mesh.h"

#include "engine/math/math.h"

namespace {

constexpr float kPlacesPerMetre = 10000;
constexpr float kFlush = 0.001f;     ///< Metres within which a point is on a plane.
constexpr float kTrimHeight = 0.04f; ///< What stands no farther off a part adds about a texel to its shadow.
constexpr float kWidestBevel = 0.15f;
constexpr float kBevelShareOfWidth = 0.4f;

using Triangle = std::array<std::uint32_t, 3>;

/// Triangles that hang together by their corners: as a rule, one primitive.
class Part {
public:
    std::vector<Triangle> triangles;
    std::vector<Vec3> corners;
    int joint = 0;

    /// Call it once the part is complete.
    void Measure(const MeshData& mesh) {
        m_bounds = {corners.front(), corners.front()};
        for (const Vec3& corner : corners)
            m_bounds.Include(corner);
        for (const Triangle& triangle : triangles) {
            const MeshVertex& vertex = mesh.vertices[triangle[0]];
            const Vec4 plane(vertex.normal, -glm::dot(vertex.normal, vertex.position));
            if (!m_planes.empty() && plane == m_planes.back())
                continue;
            m_planes.push_back(plane);
            float depth = 0;
            for (const Vec3& corner : corners) {
                m_isSolid &= Height(plane, corner) < kFlush;
                depth = std::max(depth, -Height(plane, corner));
            }
            m_width = std::min(m_width, depth);
        }
        m_isSolid &= m_width > kFlush;
    }

    /// At its thinnest.
    float Width() const { return m_width; }
    float Diagonal() const { return glm::length(m_bounds.Size()); }

    /// Whether the points are inside it, once it has grown by `margin`. Only a convex part can tell.
    bool Holds(std::span<const Vec3> points, float margin) const {
        return m_isSolid && std::ranges::all_of(points, [&](Vec3 point) {
                   return glm::all(
                              glm::lessThanEqual(glm::max(m_bounds.min - point, point - m_bounds.max), Vec3(margin))) &&
                          std::ranges::all_of(m_planes, [&](Vec4 plane) { return Height(plane, point) <= margin; });
               });
    }

private:
    static float Height(Vec4 plane, Vec3 point) { return glm::dot(Vec3(plane), point) + plane.w; }

    Bounds m_bounds;
    std::vector<Vec4> m_planes;
    float m_width = Math::kInfinity;
    bool m_isSolid = true;
};

std::vector<Part> SplitIntoParts(const MeshData& mesh, MeshRange range) {
    const auto indices = std::span(mesh.indices).subspan(range.first, range.count);
    std::map<std::array<int, 4>, std::size_t> placeAt;
    std::vector<const MeshVertex*> places;
    std::vector<std::size_t> placeOf;
    for (const std::uint32_t index : indices) {
        const MeshVertex& vertex = mesh.vertices[index];
        const glm::ivec3 cell = glm::round(vertex.position * kPlacesPerMetre);
        const auto [place, isNew] = placeAt.try_emplace({cell.x, cell.y, cell.z, vertex.joint}, places.size());
        if (isNew)
            places.push_back(&vertex);
        placeOf.push_back(place->second);
    }

    std::vector<std::size_t> joinedTo(places.size());
    std::iota(joinedTo.begin(), joinedTo.end(), 0);
    const auto rootOf = [&joinedTo](std::size_t place) {
        while (joinedTo[place] != place)
            place = joinedTo[place] = joinedTo[joinedTo[place]];
        return place;
    };
    for (std::size_t i = 0; i < indices.size(); ++i)
        joinedTo[rootOf(placeOf[i])] = rootOf(placeOf[i - i % 3]);

    // In the order of the mesh, which decides between faces that lie in one plane.
    std::vector<Part> parts;
    std::unordered_map<std::size_t, std::size_t> partOfRoot;
    for (std::size_t place = 0; place < places.size(); ++place) {
        const auto [entry, isNew] = partOfRoot.try_emplace(rootOf(place), parts.size());
        if (isNew)
            parts.emplace_back().joint = places[place]->joint;
        parts[entry->second].corners.push_back(places[place]->position);
    }
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3)
        parts[partOfRoot.at(rootOf(placeOf[i]))].triangles.push_back({indices[i], indices[i + 1], indices[i + 2]});
    for (Part& part : parts)
        part.Measure(mesh);
    return parts;
}

bool IsBuried(const MeshData& mesh, const Triangle& triangle, const Part& own, std::span<const Part> parts) {
    // Lifted off its surface, a face that rests on another part is inside that part too.
    std::array<Vec3, 3> points;
    for (int i = 0; i < 3; ++i)
        points[i] = mesh.vertices[triangle[i]].position + mesh.vertices[triangle[i]].normal * (3 * kFlush);
    return std::ranges::any_of(parts, [&](const Part& other) {
        return &other != &own && other.joint == own.joint && other.Holds(points, kFlush);
    });
}

bool IsTrim(const Part& part, std::span<const Part> parts) {
    return std::ranges::any_of(parts, [&](const Part& other) {
        return other.joint == part.joint && other.Diagonal() > part.Diagonal() + kFlush &&
               other.Width() > 2 * kTrimHeight && other.Holds(part.corners, kTrimHeight);
    });
}

/// Adds the part with every huddle of corners drawn together into one. That can only shrink a convex part, so its
/// surface never falls into its own shadow.
void AddWithoutBevels(MeshData& result, const MeshData& mesh, const Part& part, std::span<const Part> parts) {
    struct Huddle {
        Vec3 first;
        Vec3 sum{0};
        float count = 0;
        std::optional<std::uint32_t> vertex;
    };
    const float reach = std::max(kFlush, std::min(kWidestBevel, part.Width() * kBevelShareOfWidth));
    std::vector<Huddle> huddles;
    const auto huddleOf = [&](Vec3 point) {
        const auto near = std::ranges::find_if(
            huddles, [&](const Huddle& huddle) { return glm::distance(huddle.first, point) < reach; });
        return near != huddles.end() ? &*near : &huddles.emplace_back(Huddle{point});
    };
    huddles.reserve(part.corners.size() + part.triangles.size() * 3);
    for (const Vec3& corner : part.corners) {
        Huddle& huddle = *huddleOf(corner);
        huddle.sum += corner;
        ++huddle.count;
    }

    for (const Triangle& triangle : part.triangles) {
        std::array<Huddle*, 3> corners;
        for (int i = 0; i < 3; ++i)
            corners[i] = huddleOf(mesh.vertices[triangle[i]].position);
        if (corners[0] == corners[1] || corners[1] == corners[2] || corners[2] == corners[0] ||
            IsBuried(mesh, triangle, part, parts))
            continue;
        for (Huddle* corner : corners) {
            if (!corner->vertex) {
                corner->vertex = static_cast<std::uint32_t>(result.vertices.size());
                result.vertices.push_back({.position = corner->count > 0 ? corner->sum / corner->count : corner->first,
                                           .joint = static_cast<std::uint8_t>(part.joint)});
            }
            result.indices.push_back(*corner->vertex);
        }
    }
}

} // namespace

MeshData WithoutHiddenFaces(const MeshData& mesh, MeshRange range) {
    const std::vector<Part> parts = SplitIntoParts(mesh, range);
    MeshData result{.vertices = mesh.vertices};
    for (const Part& part : parts) {
        for (const Triangle& triangle : part.triangles) {
            if (!IsBuried(mesh, triangle, part, parts))
                result.indices.insert(result.indices.end(), triangle.begin(), triangle.end());
        }
    }
    return result;
}

MeshData ShadowCaster(const MeshData& mesh, MeshRange range) {
    const std::vector<Part> parts = SplitIntoParts(mesh, range);
    std::vector<Part> bulk;
    std::ranges::copy_if(parts, std::back_inserter(bulk), [&](const Part& part) { return !IsTrim(part, parts); });
    MeshData result;
    for (const Part& part : bulk)
        AddWithoutBevels(result, mesh, part, bulk);
    return result;
}
