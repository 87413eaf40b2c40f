/*
 * Makes primitive shapes as lists of flat polygons and gathers them, or finished meshes, into one
 * indexed mesh. Most solids are stacks of cross-sections that Loft skins and caps, while Prism
 * clips its outline into triangles. Shapes may contain doubled corners and faces without area,
 * since MeshBuilder::Add filters them out. The builder keeps one index list for each material
 * slot, and Finish strings these together, so it has to come last.
 */
#include "engine/render/mesh_builder.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

namespace {

/// A cross-section, running from +Z toward +X.
using Loop = std::vector<glm::vec3>;

constexpr float kSamePoint = 1e-6f;

// Both loops need the same number of corners, as corner i of one is tied to corner i of the other.
// The last side wraps round to corner 0.
void Join(Faces& faces, const Loop& lower, const Loop& upper) {
    for (size_t i = 0; i < lower.size(); ++i) {
        const size_t next = (i + 1) % lower.size();
        faces.push_back({lower[i], lower[next], upper[next], upper[i]});
    }
}

/// Skins a stack of cross-sections and closes both ends.
Faces Loft(const std::vector<Loop>& loops) {
    // The first loop is reversed so that its cap faces away from the stack. The two caps are faces
    // 0 and 1, a position that Ring relies on. The list of loops must not be empty.
    Faces faces{Face(loops.front().rbegin(), loops.front().rend()), loops.back()};
    for (size_t i = 0; i + 1 < loops.size(); ++i)
        Join(faces, loops[i], loops[i + 1]);
    return faces;
}

// Gives eight corners even when `cut` is 0 and they coincide in pairs, so that sharp and bevelled
// loops can be joined to each other.
Loop Rectangle(glm::vec2 half, float cut, float y) {
    const glm::vec2 in = half - cut;
    return {{in.x, y, half.y},   {half.x, y, in.y},   {half.x, y, -in.y}, {in.x, y, -half.y},
            {-in.x, y, -half.y}, {-half.x, y, -in.y}, {-half.x, y, in.y}, {-in.x, y, half.y}};
}

glm::vec3 OnCircle(glm::vec2 diameter, float radians, float y) {
    return {std::sin(radians) * diameter.x / 2, y, std::cos(radians) * diameter.y / 2};
}

float Cross(glm::vec2 a, glm::vec2 b) {
    return a.x * b.y - a.y * b.x;
}

// The corner at b must turn left, which assumes a counter-clockwise outline; a straight or inward
// corner is no ear. A point on the triangle's edge blocks it as well, but points equal to a, b or
// c are skipped.
bool IsEar(const std::vector<glm::vec2>& outline, glm::vec2 a, glm::vec2 b, glm::vec2 c) {
    const auto inside = [&](glm::vec2 p) {
        return p != a && p != b && p != c && Cross(b - a, p - a) >= 0 && Cross(c - b, p - b) >= 0 &&
               Cross(a - c, p - c) >= 0;
    };
    return Cross(b - a, c - b) > 0 && std::ranges::none_of(outline, inside);
}

} // namespace

Faces Shapes::Box(glm::vec3 size, float bevel) {
    const glm::vec3 half = size * 0.5f;
    const glm::vec2 plan{half.x, half.z};
    // A bevel cannot pass the middle of the box: size (4, 1, 4) with bevel 0.8 gets 0.5. The two
    // middle loops then meet at y = 0, and the empty faces between them are dropped later by
    // MeshBuilder::Add.
    bevel = std::min({bevel, half.x, half.y, half.z});
    if (bevel <= 0)
        return Loft({Rectangle(plan, 0, -half.y), Rectangle(plan, 0, half.y)});
    return Loft({Rectangle(plan - bevel, 0, -half.y), Rectangle(plan, bevel, bevel - half.y),
                 Rectangle(plan, bevel, half.y - bevel), Rectangle(plan - bevel, 0, half.y)});
}

Faces Shapes::Turned(std::span<const Band> bands, int sides) {
    std::vector<Loop> loops;
    for (const Band& band : bands) {
        Loop& loop = loops.emplace_back();
        // The half step turns a flat side toward +Z. With four sides the corners lie at 45, 135,
        // 225 and 315 degrees, and the side between the last and the first faces +Z.
        for (int i = 0; i < sides; ++i)
            loop.push_back(OnCircle(band.diameter, glm::two_pi<float>() * (i + 0.5f) / sides, band.y));
    }
    return Loft(loops);
}

Faces Shapes::Cylinder(glm::vec3 size, int sides, float bevel) {
    const glm::vec2 full{size.x, size.z};
    const float top = size.y / 2;
    bevel = std::min({bevel, top, size.x / 2, size.z / 2});
    // These are diameters, so the bevel comes off twice, once at each side.
    const glm::vec2 end = full - 2 * bevel;
    const Band bands[] = {{end, -top}, {full, bevel - top}, {full, top - bevel}, {end, top}};
    return Turned(bands, sides);
}

Faces Shapes::Cone(glm::vec3 size, int sides) {
    // The top band has no width, so its cap vanishes and its side faces become triangles once
    // MeshBuilder::Add removes doubled corners.
    const Band bands[] = {{{size.x, size.z}, -size.y / 2}, {{0, 0}, size.y / 2}};
    return Turned(bands, sides);
}

Faces Shapes::Ball(glm::vec3 size, int sides) {
    // Keeps the steps from pole to pole in proportion to the sides: 8 sides give 5 steps of 36
    // degrees.
    const int steps = std::max(2, (sides + 2) / 2);
    std::vector<Band> bands;
    for (int i = 0; i <= steps; ++i) {
        const float angle = glm::pi<float>() * i / steps;
        // The sine of a rounded pi is not exactly 0, so the last band is set to 0 to close in a
        // true point.
        const float width = i == steps ? 0 : std::sin(angle);
        bands.push_back({glm::vec2(size.x, size.z) * width, -std::cos(angle) * size.y / 2});
    }
    return Turned(bands, sides);
}

Faces Shapes::Dome(glm::vec3 size, int sides) {
    const int steps = std::max(2, (sides + 4) / 4);
    std::vector<Band> bands;
    for (int i = 0; i <= steps; ++i) {
        const float angle = glm::half_pi<float>() * i / steps;
        const float width = i == steps ? 0 : std::cos(angle);
        // Height runs from -size.y / 2 to size.y / 2, so the dome is centred on its own height and
        // not on the ball it was cut from.
        bands.push_back({glm::vec2(size.x, size.z) * width, (std::sin(angle) - 0.5f) * size.y});
    }
    return Turned(bands, sides);
}

Faces Shapes::Wedge(glm::vec3 size) {
    const glm::vec3 half = size * 0.5f;
    // The top loop is squeezed into a line and moved to the back edge. It still has eight corners,
    // so it can be joined to the base.
    Loop ridge = Rectangle({half.x, 0}, 0, half.y);
    for (glm::vec3& corner : ridge)
        corner.z = -half.z;
    return Loft({Rectangle({half.x, half.z}, 0, -half.y), ridge});
}

Faces Shapes::Ring(glm::vec3 size, int sides, float hole, float arcDegrees) {
    const glm::vec2 outer{size.x, size.z};
    const float top = size.y / 2;
    std::vector<Loop> sections;
    // One section more than there are sides, since both ends of the arc need one. Subtracting 0.5
    // centres the arc on +Z: 180 degrees run from -90 to 90.
    for (int i = 0; i <= sides; ++i) {
        const float angle = glm::radians(arcDegrees) * (static_cast<float>(i) / sides - 0.5f);
        sections.push_back({OnCircle(outer, angle, top), OnCircle(outer, angle, -top),
                            OnCircle(outer * hole, angle, -top), OnCircle(outer * hole, angle, top)});
    }
    Faces faces = Loft(sections);
    if (arcDegrees >= 360)
        faces.erase(faces.begin(), faces.begin() + 2); // A whole ring has no ends to close.
    return faces;
}

Faces Shapes::Plate(glm::vec2 size) {
    const glm::vec2 half = size * 0.5f;
    return {{{-half.x, -half.y, 0}, {half.x, -half.y, 0}, {half.x, half.y, 0}, {-half.x, half.y, 0}}};
}

Faces Shapes::Prism(std::vector<glm::vec2> outline, float depth) {
    // The sum is twice the signed area, negative for a clockwise outline. Reversing that one makes
    // the sides and caps face outward and lets IsEar find convex corners.
    float area = 0;
    for (size_t i = 0; i < outline.size(); ++i)
        area += Cross(outline[i], outline[(i + 1) % outline.size()]);
    if (area < 0)
        std::ranges::reverse(outline);

    const float z = depth / 2;
    Loop back, front;
    for (const glm::vec2& point : outline) {
        back.emplace_back(point, -z);
        front.emplace_back(point, z);
    }
    Faces faces;
    // The sides are made first because the clipping below uses up the outline.
    Join(faces, back, front);
    // Ear clipping. An outline that crosses itself runs out of ears, and is left with a hole.
    for (size_t i = 0; outline.size() >= 3 && i < outline.size();) {
        const size_t count = outline.size();
        const glm::vec2 a = outline[(i + count - 1) % count], b = outline[i], c = outline[(i + 1) % count];
        if (!IsEar(outline, a, b, c)) {
            ++i;
            continue;
        }
        faces.push_back({{a, z}, {b, z}, {c, z}});
        faces.push_back({{c, -z}, {b, -z}, {a, -z}});
        outline.erase(outline.begin() + static_cast<std::ptrdiff_t>(i));
        // Removing a corner changes its neighbours, so the search starts over. A square loses two
        // ears, giving two triangles on each end, and stops with two corners left.
        i = 0;
    }
    return faces;
}

void MeshBuilder::Add(const Faces& faces, const glm::mat4& transform, const MeshVertex& look, int slot) {
    constexpr glm::vec2 kCornerUvs[] = {{1, 0}, {0, 0}, {0, 1}, {1, 1}};
    auto& indices = Indices(slot);
    // A mirroring transform would turn faces inside out, so their corners are put in reverse order
    // to keep the normals outward.
    const bool mirrored = glm::determinant(glm::mat3(transform)) < 0;
    Face corners;
    for (const Face& face : faces) {
        corners.clear();
        // Leaves out a corner that coincides with the next, turning a collapsed quad into a
        // triangle. The distance is measured before the transform, in the shape's own units.
        for (size_t i = 0; i < face.size(); ++i)
            if (glm::distance(face[i], face[(i + 1) % face.size()]) > kSamePoint)
                corners.emplace_back(transform * glm::vec4(face[i], 1));
        if (mirrored)
            std::ranges::reverse(corners);

        // The sum over the fan is as long as twice the polygon's area. Faces near zero are skipped
        // before normalize would divide by that length; fewer than three corners give exactly
        // zero.
        glm::vec3 normal{0};
        for (size_t i = 2; i < corners.size(); ++i)
            normal += glm::cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
        if (glm::length(normal) < kSamePoint * kSamePoint * 100)
            continue;

        MeshVertex vertex = look;
        vertex.normal = glm::normalize(normal);
        // Each face gets vertices of its own, which keeps the shading flat. Four corners give the
        // triangles 0, 1, 2 and 0, 2, 3.
        const auto first = static_cast<std::uint32_t>(m_mesh.vertices.size());
        for (std::uint32_t i = 0; i < corners.size(); ++i) {
            vertex.position = corners[i];
            // After the reversal corner 0 of a quad is the former corner 3, so counting down lets
            // each corner keep its uv.
            vertex.uv = kCornerUvs[(mirrored ? 3 - i : i) % 4];
            m_mesh.vertices.push_back(vertex);
            if (i >= 2)
                indices.insert(indices.end(), {first, first + i - 1, first + i});
        }
    }
}

std::span<MeshVertex> MeshBuilder::Add(const MeshData& mesh, const glm::mat4& transform) {
    const glm::mat3 basis(transform);
    // The inverse transpose keeps normals at right angles to their faces under uneven scale. It
    // needs a transform that flattens no axis.
    const glm::mat3 normalBasis = glm::transpose(glm::inverse(basis));
    const auto first = static_cast<std::uint32_t>(m_mesh.vertices.size());
    for (MeshVertex vertex : mesh.vertices) {
        vertex.position = transform * glm::vec4(vertex.position, 1);
        vertex.normal = glm::normalize(normalBasis * vertex.normal);
        m_mesh.vertices.push_back(vertex);
    }
    // Under a mirroring transform each triangle is written as 0, 2, 1 to keep its front outward.
    const size_t second = glm::determinant(basis) < 0 ? 2 : 1;
    for (size_t slot = 0; slot < mesh.slots.size(); ++slot) {
        const MeshRange range = mesh.slots[slot];
        auto& indices = Indices(slot);
        for (int i = range.first; i < range.first + range.count; i += 3)
            for (const size_t corner : {size_t{0}, second, 3 - second})
                indices.push_back(first + mesh.indices[i + corner]);
    }
    // The span points into the builder's own vertices, so it must be used before the next Add,
    // which may move them.
    return std::span(m_mesh.vertices).subspan(first);
}

std::vector<std::uint32_t>& MeshBuilder::Indices(size_t slot) {
    // Grows to reach the slot and never shrinks. Growing may move the lists, so a reference from
    // an earlier call must not be kept.
    m_slots.resize(std::max(m_slots.size(), slot + 1));
    return m_slots[slot];
}

MeshData MeshBuilder::Finish() {
    // A slot without indices still gets a range, with count 0, so that slot numbers stay in step
    // with materials.
    for (const auto& indices : m_slots) {
        m_mesh.slots.push_back({static_cast<int>(m_mesh.indices.size()), static_cast<int>(indices.size())});
        m_mesh.indices.insert(m_mesh.indices.end(), indices.begin(), indices.end());
    }
    // Starting from a real vertex keeps the origin out of the bounds of a model that lies away
    // from it. An empty mesh keeps zero bounds.
    if (!m_mesh.vertices.empty())
        m_mesh.boundsMin = m_mesh.boundsMax = m_mesh.vertices.front().position;
    for (const MeshVertex& vertex : m_mesh.vertices) {
        m_mesh.boundsMin = glm::min(m_mesh.boundsMin, vertex.position);
        m_mesh.boundsMax = glm::max(m_mesh.boundsMax, vertex.position);
    }
    return std::move(m_mesh);
}
