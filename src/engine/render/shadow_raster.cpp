/*
 * Draws shadow casters into 16-bit depths on the processor, keeping the nearest to the sun at each
 * texel. Merged scenery is drawn only when it changed and then saved; on other calls Draw copies
 * the saved depths back over what the last instances covered, and draws the new instances on top.
 * Both kinds bring their corners to texels through WorldToMap and ToMap and end in DrawTriangle,
 * which also widens `m_drawn`, the area the next call has to restore.
 */
#include "engine/render/shadow_raster.h"

#include "engine/math/math.h"

#include <cstring>

namespace {

constexpr std::uint16_t kFarthest = std::numeric_limits<std::uint16_t>::max();
constexpr float kSmallestArea = 1e-4f; ///< Square texels, doubled.
constexpr float kLargestArea = 1e12f;

// Most triangles are a few texels wide. Taking eight at once, covered or not, spares a branch that cannot be predicted.
constexpr int kLanes = 8;
using Floats = float __attribute__((vector_size(kLanes * sizeof(float))));
using Ints = std::int32_t __attribute__((vector_size(kLanes * sizeof(std::int32_t))));
using Texels = std::uint16_t __attribute__((vector_size(kLanes * sizeof(std::uint16_t))));

Mat4 FromRows(const Vec4* rows) {
    return glm::transpose(Mat4(rows[0], rows[1], rows[2], Vec4(0, 0, 0, 1)));
}

/// A caster nearer to the sun than the map reaches is flattened on to it.
Vec3 ToMap(const Mat4& toMap, Vec3 point) {
    const Vec4 mapped = toMap[0] * point.x + toMap[1] * point.y + toMap[2] * point.z + toMap[3];
    return {mapped.x, mapped.y, std::max(mapped.z, 0.0f)};
}

/// The first texel at or after a coordinate, within a map of `size`.
int FirstTexelFrom(float coordinate, int size) {
    // Rounds up by cutting off the distance from the far side: for 2.3 in a map of 10, 10 - 7.7 is
    // cut to 7, giving 3. Coordinates outside end at 0 or `size`.
    return size - static_cast<int>(static_cast<float>(size) - std::clamp(coordinate, 0.0f, static_cast<float>(size)));
}

/// Both triangles at an edge work it out from its lower end, so no texel falls between them.
struct Edge {
    Edge(Vec3 from, Vec3 to) : start(from), slope((to.x - from.x) / std::max(to.y - from.y, 1e-6f)) {}
    float At(float y) const { return start.x + (y - start.y) * slope; }

    Vec2 start;
    float slope;
};

} // namespace

// kLanes more texels follow the last row, because DrawTriangle reads and writes eight at a time
// and may run past the end. Depths() includes them.
ShadowRaster::ShadowRaster(glm::ivec2 size)
    : m_size(size), m_depths(static_cast<std::size_t>(size.x) * size.y + kLanes, kFarthest), m_sceneryDepths(m_depths) {
}

ShadowRaster::Region ShadowRaster::Draw(const DrawList& list, bool sceneryChanged) {
    Region changed = m_drawn;
    if (sceneryChanged) {
        std::ranges::fill(m_depths, kFarthest);
        for (const DrawCommand& command : list.shadowCommands)
            if (command.kind == DrawCommand::Kind::Merged)
                DrawMerged(list, command);
        m_sceneryDepths = m_depths;
        changed = {{0, 0}, m_size};
    } else {
        RestoreScenery(changed);
    }

    // Emptied after the scenery, whose triangles widen it too, so it covers only instances. The
    // answer is one box around old and new places: a caster that went from columns 10-20 to 30-40
    // gives 10-40.
    m_drawn = {};
    for (const DrawCommand& command : list.shadowCommands)
        if (command.kind == DrawCommand::Kind::Instances)
            DrawInstances(list, command);
    return changed.United(m_drawn);
}

void ShadowRaster::RestoreScenery(const Region& region) {
    if (region.IsEmpty())
        return;
    for (std::ptrdiff_t y = region.min.y; y < region.max.y; ++y) {
        const std::ptrdiff_t first = y * m_size.x + region.min.x;
        std::copy_n(m_sceneryDepths.begin() + first, region.max.x - region.min.x, m_depths.begin() + first);
    }
}

Mat4 ShadowRaster::WorldToMap(const DrawList& list, const DrawState& state) const {
    // The middle of a texel has whole coordinates.
    const Vec3 half = Vec3(m_size, kFarthest) / 2.0f;
    // Clip space from -1 to 1 becomes -0.5 to 511.5 across 512 texels, and 0 to kFarthest in
    // depth.
    return Math::Compose(half - Vec3(0.5f, 0.5f, 0), {}, half) * list.views[state.view].viewProjection;
}

void ShadowRaster::DrawMerged(const DrawList& list, const DrawCommand& command) {
    const Mat4 toMap = WorldToMap(list, command.state);
    const auto corner = [&](std::size_t i) {
        return ToMap(toMap, command.state.mesh->vertices[list.indices[i]].position);
    };
    for (std::size_t i = command.first; i < command.first + command.count; i += 3)
        DrawTriangle(corner(i), corner(i + 1), corner(i + 2), command.state);
}

void ShadowRaster::DrawInstances(const DrawList& list, const DrawCommand& command) {
    const DrawMesh& mesh = *command.state.mesh;
    const PoseTable* const poses = command.state.poses.get();
    const Mat4 worldToMap = WorldToMap(list, command.state);
    m_joints.resize(poses ? std::ranges::max(mesh.vertices, {}, &MeshVertex::joint).joint + 1 : 0);
    m_corners.resize(mesh.vertices.size());

    for (const MeshInstance& instance : std::span(list.instances).subspan(command.first, command.count)) {
        const Mat4 toMap = worldToMap * FromRows(instance.rows);
        const auto row = static_cast<std::size_t>(instance.pose.x);
        // Each joint takes three texels, the rows of its matrix: joint 4 in row 2 of a table with
        // 10 joints starts at (2 * 10 + 4) * 3 = 72.
        for (std::size_t joint = 0; joint < m_joints.size(); ++joint)
            m_joints[joint] = toMap * FromRows(&poses->texels[(row * poses->jointCount + joint) * 3]);
        std::ranges::transform(mesh.vertices, m_corners.begin(), [&](const MeshVertex& vertex) {
            return ToMap(poses ? m_joints[vertex.joint] : toMap, vertex.position);
        });
        for (std::size_t i = 0; i < mesh.indices.size(); i += 3)
            DrawTriangle(m_corners[mesh.indices[i]], m_corners[mesh.indices[i + 1]], m_corners[mesh.indices[i + 2]],
                         command.state);
    }
}

void ShadowRaster::DrawTriangle(Vec3 a, Vec3 b, Vec3 c, const DrawState& state) {
    const Vec3 normal = glm::cross(b - a, c - a);
    const float area = !state.cullBack ? std::abs(normal.z) : state.mirrored ? normal.z : -normal.z;
    // Written so that an area that is not a number fails as well, and placed before the division
    // by `normal.z`.
    if (!(area > kSmallestArea && area < kLargestArea))
        return;
    // The change of depth per texel along x and y, from the triangle's plane. If the steeper one
    // is 10, the offset is 10 * 1.2 + 4 = 16.
    const Vec2 slope = -Vec2(normal) / normal.z;
    const float offset = std::max(std::abs(slope.x), std::abs(slope.y)) * kSlopeOffset + kConstantOffset;
    if (!std::isfinite(offset))
        return;

    // Ranks the corners by height; the `<=` settles ties, so three equal heights get 0, 1 and 2
    // and no place is filled twice.
    const int rankOfA = (b.y < a.y) + (c.y < a.y);
    const int rankOfB = (a.y <= b.y) + (c.y < b.y);
    std::array<Vec3, 3> rising;
    rising[rankOfA] = a;
    rising[rankOfB] = b;
    rising[3 - rankOfA - rankOfB] = c;
    const auto [low, middle, high] = rising;
    const Region region{{FirstTexelFrom(std::min({a.x, b.x, c.x}), m_size.x), FirstTexelFrom(low.y, m_size.y)},
                        {FirstTexelFrom(std::max({a.x, b.x, c.x}), m_size.x), FirstTexelFrom(high.y, m_size.y)}};
    if (region.IsEmpty())
        return;
    m_drawn = m_drawn.United(region);

    const Edge longest(low, high);
    const Edge sides[] = {{low, middle}, {middle, high}};
    for (int x = region.min.x; x < region.max.x; x += kLanes) {
        Floats columns = Floats{0, 1, 2, 3, 4, 5, 6, 7} + static_cast<float>(x);
        const Floats depthsAtA = (columns - a.x) * slope.x + (a.z + offset);
        // Comes after the depths, which need real columns. At infinity a lane lies beyond both
        // edges and so counts as uncovered.
        columns = columns < static_cast<float>(region.max.x) ? columns : Math::kInfinity;
        for (int y = region.min.y; y < region.max.y; ++y) {
            const auto height = static_cast<float>(y);
            const float one = longest.At(height);
            const float other = sides[height >= middle.y].At(height);
            Floats depths = depthsAtA + (height - a.y) * slope.y;
            // Covered when exactly one edge is at or left of the column, whichever that is: edges
            // at 2.5 and 5 cover 3 and 4 but leave 5 to the neighbour.
            const Ints covered = (columns >= one) ^ (columns >= other);
            depths = depths > 0 ? depths : 0;
            // Uncovered lanes, and depths past the map's end, become kFarthest, which cannot win
            // the comparison below, so even lanes that reach into the next row leave it unchanged.
            depths = (covered & (depths < kFarthest)) ? depths : kFarthest;

            std::uint16_t* const place = m_depths.data() + static_cast<std::ptrdiff_t>(y) * m_size.x + x;
            const Texels drawn = __builtin_convertvector(__builtin_convertvector(depths, Ints), Texels);
            Texels texels;
            std::memcpy(&texels, place, sizeof texels);
            texels = drawn < texels ? drawn : texels;
            std::memcpy(place, &texels, sizeof texels);
        }
    }
}
