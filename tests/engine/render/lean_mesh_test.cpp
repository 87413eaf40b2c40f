/*
 * These tests count the triangles left after hidden faces are removed or a shadow's shape is
 * simplified. Each mesh is a bevelled cube from -0.5 to 0.5 with a second box, whose place and
 * joint decide what may go.
 */
#include "engine/render/lean_mesh.h"

#include "engine/render/mesh_builder.h"

#include <gtest/gtest.h>

namespace {

/// A bevelled metre cube with one more box, on that joint.
MeshData CubeWith(Vec3 size, Vec3 at, std::uint8_t joint = 0) {
    MeshBuilder builder;
    builder.Add(Shapes::Box(Vec3(1), 0.05f), Mat4(1), {}, 0);
    builder.Add(Shapes::Box(size, 0), Math::Compose(at, {}, Vec3(1)), {.joint = joint}, 0);
    return builder.Finish();
}

TEST(LeanMesh, OnlyFacesThatCanNeverShowAreDropped) {
    // A box face is two triangles. The first two boxes lose only their bottom. The flush one spans
    // 0.1 to 0.5 and loses five faces, 10 triangles, but keeps its top. The last is wholly inside,
    // yet its joint can move it out.
    const std::tuple<const char*, MeshData, int> cases[] = {
        {"sunk in", CubeWith(Vec3(0.4f), {0, 0.5f, 0}), 2},
        {"resting on it", CubeWith(Vec3(0.4f), {0, 0.7f, 0}), 2},
        {"flush with its top, where it is a patch of colour", CubeWith(Vec3(0.4f), {0, 0.3f, 0}), 10},
        {"on a joint that can swing out", CubeWith(Vec3(0.4f), Vec3(0), 1), 0}};
    for (const auto& [name, mesh, dropped] : cases)
        EXPECT_EQ(mesh.TriangleCount() - WithoutHiddenFaces(mesh, mesh.slots[0]).TriangleCount(), dropped) << name;
}

TEST(LeanMesh, AShadowLosesTrimAndBevelsButNotAThinPole) {
    const MeshData badge = CubeWith({0.3f, 0.3f, 0.04f}, {0, 0, 0.51f});
    // The badge stands out by only 0.03 and goes. The cube without bevels is a plain box of 12
    // triangles.
    EXPECT_EQ(ShadowCaster(badge, badge.slots[0]).TriangleCount(), 12);
    const MeshData pole = CubeWith({0.04f, 2, 0.04f}, {2, 0, 0});
    // The pole is as thin as the badge but two metres tall and stands apart, so both boxes remain.
    EXPECT_EQ(ShadowCaster(pole, pole.slots[0]).TriangleCount(), 24);
}

} // namespace
