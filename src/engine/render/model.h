#pragma once

#include "engine/assets/asset.h"
#include "engine/math/color.h"
#include "engine/render/mesh_data.h"

struct ModelPart;

/// A pivot that parts hang on. At rest no joint is turned, so a joint is only a point.
struct ModelJoint {
    std::string name;
    int parent = -1; ///< Always earlier in the list.
    Vec3 pivot{0};   ///< Model space.
};

/// The name of the other one of a pair of joints: "ArmL" for "ArmR", and the reverse. Any other name stays as it is.
std::string MirroredJointName(std::string name);

/// Coloured primitives on named joints, from `assets/models/`, merged into one mesh when first asked for.
class Model : public Asset {
public:
    static constexpr std::string_view kFolder = "models";
    static constexpr int kMaxJoints = 24;

    Model();
    ~Model() override;

    const MeshData& Mesh() const;
    /// The colour of the tinted parts for whoever has no colour to give them.
    Color DefaultTint() const { return m_tintColor.value_or(Color::White()); }

    /// Joint 0 is the model's own object and has no name.
    const std::vector<ModelJoint>& Joints() const { return m_joints; }
    bool IsJointed() const { return m_joints.size() > 1; }
    /// -1 when there is none.
    int FindJoint(std::string_view name) const;

private:
    class Assembler;

    struct AuthoredJoint {
        std::string name;
        std::optional<std::string> parent;
        Vec3 at{0};
        bool mirror = false;

        void Describe(Fields& fields);
    };

    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void AddJoint(const AuthoredJoint& joint);
    void Survey(const ModelPart& part);

    std::unique_ptr<ModelPart> m_root;
    Ref<Model> m_skeleton;
    std::vector<AuthoredJoint> m_authoredJoints;
    std::optional<Color> m_tintColor;

    std::vector<ModelJoint> m_joints{1};
    bool m_marksTint = false; ///< A model that marks no part takes the tint all over.
    mutable std::optional<MeshData> m_mesh;
};
