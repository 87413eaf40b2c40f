#pragma once

#include "engine/base/ref.h"
#include "engine/math/color.h"
#include "engine/render/mesh_builder.h"

#include <optional>
#include <string>

class Fields;
class Model;

/// One entry of a model file: a primitive, another model, or a group. docs/animation.md lists the fields.
struct ModelPart {
    /// Along which axis a primitive stands; its tip or tapered end is the positive one.
    enum class Axis { x, y, z };

    /// What a part takes over from its group unless it says otherwise.
    struct Look {
        std::optional<Color> color;
        std::optional<std::string> joint;
        std::optional<float> glow;
        std::optional<float> shine;
        std::optional<bool> tint;
        std::optional<int> slot;

        Look Within(const Look& group) const;
    };

    void Describe(Fields& fields);
    /// Throws unless this part and all below it make sense.
    void Check() const;
    /// The primitive, deformed and stood along its axis; empty for a group or another model.
    Faces BuildFaces() const;
    /// Where one of its copies lies in its group.
    Mat4 Placement(int copy) const;

    std::optional<Vec3> box, ball, dome, wedge;
    std::optional<Vec2> cylinder, cone, ring, plate;
    std::vector<Vec2> profile, prism;
    Ref<Model> model;
    std::vector<ModelPart> parts;

    Axis axis = Axis::y;
    int sides = 8;
    float bevel = 0;
    Vec2 taper{1};
    Vec2 lean{0};
    float hole = 0.7f;
    float arc = 360;
    float depth = 0.1f;
    float rough = 0;

    Vec3 at{0};
    std::optional<Vec3> to;
    Vec3 turn{0};
    Vec3 scale{1};
    bool mirror = false;
    int copies = 1;
    Vec3 step{0};
    Vec3 spin{0};

    Look look;

private:
    Faces UprightFaces() const;
    Vec3 UprightSize(Vec3 size) const;
    void Deform(Faces& faces) const;
};
