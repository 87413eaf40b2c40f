/*
 * Checks on a real model that ShareCorners saves vertices without changing a face. Triangles keep
 * their order, so the same index finds a face in both meshes. As corners are shared between faces,
 * only one corner of each can carry the face's normal and colour.
 */
#include "engine/render/flat_mesh.h"
#include "engine/render/model.h"
#include "support/engine_test.h"

using FlatMeshTest = EngineTest;

TEST_F(FlatMeshTest, EveryFaceKeepsItsShapeAndLookOnFarFewerVertices) {
    const MeshData& mesh = Assets::Load<Model>("zombies/normal")->Mesh();
    const MeshData shared = ShareCorners(mesh, mesh.slots.at(0));
    ASSERT_EQ(shared.indices.size(), mesh.indices.size());
    EXPECT_LT(shared.vertices.size(), mesh.vertices.size() * 6 / 10);

    // Twice the face's area, along its normal. It stays the same when the three corners are
    // rotated, but flips when the winding does.
    const auto areaVector = [](const MeshData& data, std::size_t i) {
        const Vec3 a = data.vertices[data.indices[i]].position;
        return glm::cross(data.vertices[data.indices[i + 1]].position - a,
                          data.vertices[data.indices[i + 2]].position - a);
    };
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        const MeshVertex& original = mesh.vertices[mesh.indices[i]];
        // The third corner speaks for the whole face. The other two may hold the look of a
        // neighbour.
        const MeshVertex& carrier = shared.vertices[shared.indices[i + 2]];
        EXPECT_LT(glm::distance(areaVector(mesh, i), areaVector(shared, i)), 1e-3f);
        EXPECT_GT(glm::dot(original.normal, carrier.normal), 0.999f);
        EXPECT_EQ(original.color, carrier.color);
        EXPECT_EQ(original.joint, shared.vertices[shared.indices[i]].joint);
    }
}
