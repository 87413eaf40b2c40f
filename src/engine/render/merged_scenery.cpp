/*
 * Copies models that stand still into one shared world-space mesh and tells the caller where each
 * copy begins. Place uses the caller's record to see whether a thing has settled, then appends it
 * or returns the offset it already has. Tidy drops an overgrown mesh and raises the edition, which
 * makes the offsets in all older records stale.
 */
#include "engine/render/merged_scenery.h"

#include "engine/render/draw_list.h"

namespace {

constexpr int kDrawsUntilStill = 45;
constexpr std::size_t kSpareVertices = 200'000;

} // namespace

MergedScenery::MergedScenery() : m_mesh(std::make_shared<DrawMesh>()) {}

std::optional<std::uint32_t> MergedScenery::Place(MergedCopy& record, const DrawMesh& mesh, const glm::mat4& toWorld,
                                                  glm::vec4 tint) {
    // Most things never move, so each is taken for still until it is seen to change.
    if (record.mesh != &mesh || record.toWorld != toWorld || record.tint != tint)
        record = {&mesh, toWorld, tint, record.mesh ? kDrawsUntilStill : 0};
    // After a change, 45 calls return nothing and the next one copies. Resetting the record also
    // set its edition to 0, which matches no mesh since editions start at 1.
    if (record.drawsToWait > 0) {
        --record.drawsToWait;
        return std::nullopt;
    }
    if (record.edition == m_edition)
        return record.firstVertex;

    record.edition = m_edition;
    record.firstVertex = static_cast<std::uint32_t>(m_mesh->vertices.size());
    const glm::mat3 axes(toWorld);
    // Cofactors turn normals correctly under uneven scale without an inverse, so a flattened axis
    // causes no division by zero.
    const glm::mat3 cofactors(glm::cross(axes[1], axes[2]), glm::cross(axes[2], axes[0]), glm::cross(axes[0], axes[1]));
    for (MeshVertex vertex : mesh.vertices) {
        vertex.position = toWorld * glm::vec4(vertex.position, 1);
        const glm::vec3 normal = cofactors * vertex.normal;
        vertex.normal = normal / std::max(glm::length(normal), std::numeric_limits<float>::min());
        // A vertex tint of 0 leaves the colour alone and 255 takes the full tint, but alpha
        // applies to the whole mesh.
        const glm::vec4 factor(glm::mix(glm::vec3(1), glm::vec3(tint), vertex.tint / 255.0f), tint.a);
        for (int i = 0; i < 4; ++i)
            vertex.color[i] =
                static_cast<std::uint8_t>(Math::Clamp(Math::RoundToInt(vertex.color[i] * factor[i]), 0, 255));
        m_mesh->vertices.push_back(vertex);
    }
    return record.firstVertex;
}

void MergedScenery::Tidy() {
    const std::size_t size = m_mesh->vertices.size();
    if (m_firstFrameSize == 0)
        m_firstFrameSize = size;
    // With a first size of 100,000 vertices, the mesh is replaced above 400,000.
    if (size > m_firstFrameSize * 2 + kSpareVertices) {
        // A new object is made instead of clearing the old one, so whoever still holds the old
        // mesh keeps it whole.
        m_mesh = std::make_shared<DrawMesh>();
        m_firstFrameSize = 0;
        ++m_edition;
    }
}
