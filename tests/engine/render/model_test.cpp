/*
 * These tests write small models as JSON, load them as assets and check the mesh that comes out.
 * Shapes are judged by their volume, which goes wrong if a face is missing, turned inward or
 * misplaced. The others look at joints, colours and slots, and at descriptions that must be
 * refused.
 */
#include "engine/render/model.h"

#include "support/engine_test.h"

namespace {

class ModelTest : public EngineTest {
protected:
    const Model& Load(std::string_view json) {
        // A new name for every call lets one test load many models without one overwriting
        // another's file.
        const std::string name = "test" + std::to_string(m_count++);
        WriteAsset("models/" + name + ".json", json);
        return *Assets::Load<Model>(name);
    }

private:
    int m_count = 0;
};

/// Right only for a closed mesh whose faces all look outward. Measured from a far point, so that a hole shows.
float Volume(const MeshData& mesh) {
    float volume = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const auto corner = [&](size_t k) { return mesh.vertices[mesh.indices[i + k]].position - Vec3(3, 5, 7); };
        const Vec3 normal = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
        // The order of the corners has to agree with the stored normal. A face without any area
        // fails here too.
        EXPECT_GT(glm::dot(normal, mesh.vertices[mesh.indices[i]].normal), 0);
        // The signed volume of the tetrahedron between the face and the far point. Faces turned
        // towards the point subtract and the others add, so in a closed mesh all that lies outside
        // cancels out.
        volume += glm::dot(corner(0), normal) / 6;
    }
    return volume;
}

TEST_F(ModelTest, ShapesAreClosedAndFaceOutward) {
    // Volumes follow from the sizes, which are diameters for round shapes. A cylinder of 2 with
    // four sides has a square base of area 2, so a length of 3 gives 6, and the cone a third of
    // that. The ring has 2 - 0.5 = 1.5, and an arc of 270 degrees leaves three quarters, 1.125.
    // The mirrored box with three copies counts six times.
    const struct {
        const char* json;
        float volume;
    } cases[] = {
        {R"({"box": [1, 2, 3]})", 6},
        {R"({"box": 2, "bevel": 0.5})", 5.667f},
        {R"({"box": [1, 1, 3], "axis": "z", "taper": 0})", 1},
        {R"({"box": [1, 0, 1], "at": [0, 0, 0], "to": [3, 4, 0]})", 5},
        {R"({"cylinder": [2, 3], "sides": 4, "axis": "x"})", 6},
        {R"({"cone": [2, 3], "sides": 4})", 2},
        {R"({"ball": 2, "sides": 64})", 4.17f},
        {R"({"dome": [2, 1, 2], "sides": 64})", 2.09f},
        {R"({"wedge": [1, 2, 3]})", 3},
        {R"({"ring": [2, 1], "sides": 4, "hole": 0.5})", 1.5f},
        {R"({"ring": [2, 1], "sides": 3, "hole": 0.5, "arc": 270})", 1.125f},
        {R"({"prism": [[0, 0], [0, 2], [1, 2], [1, 1], [2, 1], [2, 0]], "depth": 2})", 6},
        {R"({"profile": [[2, 0], [2, 1], [0, 4]], "sides": 4})", 4},
        {R"({"box": 1, "at": [2, 0, 0], "mirror": true, "copies": 3, "step": [0, 2, 0]})", 6},
        {R"({"model": "box", "scale": [2, 1, 1], "at": [2, 0, 0], "mirror": true})", 4},
    };
    for (const auto& [json, volume] : cases)
        EXPECT_NEAR(Volume(Load(json).Mesh()), volume, 0.02f) << json;
}

TEST_F(ModelTest, AMirroredPartGoesToTheOtherJoint) {
    const Model& model =
        Load(R"({"skeleton": "people/skeleton", "joints": [{"name": "HandR", "at": [1, 2, 0], "mirror": true}],
        "parts": [{"box": 0.2, "at": [1, 2, 0], "joint": "HandR", "mirror": true}]})");
    // The JSON names only HandR. Its mirror image has to replace HandL, at the opposite x and
    // under the left forearm.
    const ModelJoint& left = model.Joints()[model.FindJoint("HandL")];
    EXPECT_EQ(left.pivot, Vec3(-1, 2, 0));
    EXPECT_EQ(left.parent, model.FindJoint("ForearmL"));
    // The box is 0.2 wide around x = 1, so neither it nor its image reaches the middle, and the
    // sign of x tells the side.
    for (const MeshVertex& vertex : model.Mesh().vertices)
        EXPECT_EQ(vertex.joint, model.FindJoint(vertex.position.x > 0 ? "HandR" : "HandL"));
}

TEST_F(ModelTest, AColourGivenToAnotherModelFillsOnlyItsTintedParts) {
    WriteAsset("models/flag.json", R"({"parts": [{"plate": 1, "tint": true}, {"plate": 1, "color": "#0000ff"}]})");
    const MeshData& mesh =
        Load(R"({"parts": [{"model": "flag", "color": "#ff0000"}, {"plate": 1, "slot": 1}]})").Mesh();
    EXPECT_THAT(mesh.vertices[0].color, testing::ElementsAre(255, 0, 0, 255));
    // A plate has four vertices, so number 4 begins the second one. It is not tinted and keeps its
    // own blue.
    EXPECT_THAT(mesh.vertices[4].color, testing::ElementsAre(0, 0, 255, 255));
    ASSERT_EQ(mesh.slots.size(), 2u);
    // The two plates of the flag fill slot 0 with 2 * 6 = 12 indices, and slot 1 starts after
    // them.
    EXPECT_EQ(mesh.slots[1].first, 12);
}

TEST_F(ModelTest, MistakesAreRefusedAtLoad) {
    // In turn: two shapes in one part, a joint that does not exist, too few sides for a solid, and
    // a parent that is not defined.
    for (const char* json : {R"({"box": 1, "ball": 1})", R"({"parts": [{"box": 1, "joint": "Tail"}]})",
                             R"({"ball": 1, "sides": 2})", R"({"joints": [{"name": "A", "parent": "B"}]})"})
        EXPECT_THROW(Load(json), AssetError) << json;
}

} // namespace
