/*
 * Loads a model as a tree of parts with a list of joints, and merges the tree into one mesh on
 * first request. Loading settles the joints first, then checks the parts against them and notes
 * whether any of them marks a tint. Assembler later walks the tree, passing transform, look and
 * mirroring down to the children, and relies on those checks having passed. Models nested in parts
 * are merged from their own finished meshes, their joints matched by name.
 */
#include "engine/render/model.h"

#include "engine/assets/fields.h"
#include "engine/render/model_part.h"

#include <glm/gtc/matrix_transform.hpp>

REGISTER_ASSET(Model);

namespace {

std::uint8_t ToByte(float share) {
    return static_cast<std::uint8_t>(std::lround(Math::Clamp01(share) * 255));
}

void Multiply(MeshVertex& vertex, Color color) {
    for (int i = 0; i < 4; ++i)
        vertex.color[i] = ToByte(vertex.color[i] / 255.0f * color.ToVec4()[i]);
}

} // namespace

std::string MirroredJointName(std::string name) {
    if (name.ends_with('R') || name.ends_with('L'))
        name.back() = name.back() == 'R' ? 'L' : 'R';
    return name;
}

/// Walks the tree of parts and merges it into one mesh.
class Model::Assembler {
public:
    explicit Assembler(const Model& model) : m_model(model) {}

    MeshData Assemble() {
        Add(*m_model.m_root, Mat4(1), {}, false);
        MeshData mesh = m_builder.Finish();
        // With no part marked, the whole model takes the tint. This has to wait until the merge is
        // done, as the parts were written with tint 0.
        if (!m_model.m_marksTint) {
            for (MeshVertex& vertex : mesh.vertices)
                vertex.tint = 255;
        }
        return mesh;
    }

private:
    void Add(const ModelPart& part, const Mat4& group, const ModelPart::Look& groupLook, bool mirrored) {
        const ModelPart::Look look = part.look.Within(groupLook);
        const Faces faces = part.BuildFaces();
        for (int side = 0; side < (part.mirror ? 2 : 1); ++side) {
            // Mirroring inside a mirrored group leads back to the first side, so the two cancel
            // out. The flag picks joint names; the geometry is mirrored by `frame`.
            const bool flipped = mirrored != (side == 1);
            const Mat4 frame = side == 1 ? glm::scale(group, {-1, 1, 1}) : group;
            for (int copy = 0; copy < part.copies; ++copy) {
                // The copy is placed first and then reflected, so the mirror plane is x = 0 of the
                // group and not of the part. Children repeat with each copy: a mirrored part with
                // 3 copies draws each child 6 times.
                const Mat4 transform = frame * part.Placement(copy);
                m_builder.Add(faces, transform, Vertex(look, flipped), look.slot.value_or(0));
                if (part.model)
                    AddModel(*part.model, transform, look, flipped);
                for (const ModelPart& child : part.parts)
                    Add(child, transform, look, flipped);
            }
        }
    }

    void AddModel(const Model& other, const Mat4& transform, const ModelPart::Look& look, bool mirrored) {
        const MeshVertex style = Vertex(look, mirrored);
        // Maps joint numbers of the other model to numbers here. Its nameless joint 0, and names
        // unknown here, fall back to the joint of the part that holds the model.
        std::vector<std::uint8_t> joints;
        for (const ModelJoint& joint : other.m_joints) {
            const int own = Joint(joint.name, mirrored);
            joints.push_back(own > 0 ? own : style.joint);
        }
        // These vertices already lie in the builder, so the changes are made in place, before
        // anything else is added.
        for (MeshVertex& vertex : m_builder.Add(other.Mesh(), transform)) {
            vertex.joint = joints[vertex.joint];
            vertex.glow = std::max(vertex.glow, style.glow);
            vertex.shine = std::max(vertex.shine, style.shine);
            // A colour given here settles what the other model leaves to the tint.
            if (vertex.tint != 0 && (look.color || !other.m_marksTint)) {
                Multiply(vertex, look.color.value_or(other.DefaultTint()));
                // The colour is now baked in, so from here on the vertex is tinted only if this
                // part asks for it. A marked vertex that gets no colour here skips this and stays
                // open to the outer model's tint.
                vertex.tint = style.tint;
            }
        }
    }

    // Falls back to the name as given when the model has no joint for the other side.
    int Joint(const std::string& name, bool mirrored) const {
        const int twin = mirrored ? m_model.FindJoint(MirroredJointName(name)) : -1;
        return twin >= 0 ? twin : m_model.FindJoint(name);
    }

    MeshVertex Vertex(const ModelPart::Look& look, bool mirrored) const {
        MeshVertex vertex;
        Multiply(vertex, look.color.value_or(Color::White()));
        // A part without a joint gets joint 0. Survey has already refused unknown names, so -1
        // does not reach the cast.
        vertex.joint = static_cast<std::uint8_t>(Joint(look.joint.value_or(""), mirrored));
        vertex.glow = ToByte(look.glow.value_or(0));
        vertex.shine = ToByte(look.shine.value_or(0));
        vertex.tint = ToByte(look.tint.value_or(false));
        return vertex;
    }

    const Model& m_model;
    MeshBuilder m_builder;
};

Model::Model() : m_root(std::make_unique<ModelPart>()) {}
Model::~Model() = default;

void Model::AuthoredJoint::Describe(Fields& fields) {
    fields.Required("name", name);
    fields.Optional("parent", parent);
    fields.Optional("at", at);
    fields.Optional("mirror", mirror);
}

void Model::Describe(Fields& fields) {
    m_root->Describe(fields);
    fields.Optional("skeleton", m_skeleton);
    fields.Optional("joints", m_authoredJoints);
    fields.Optional("tintColor", m_tintColor);
}

void Model::OnLoaded() {
    // The skeleton's joints come first, so that the model's own can hang on them or move them.
    if (m_skeleton)
        m_joints = m_skeleton->m_joints;
    for (const AuthoredJoint& joint : m_authoredJoints) {
        AddJoint(joint);
        if (joint.mirror) {
            // The twin is the reflection across x = 0: "HandL" at (0.5, 1, 0) on "ArmL" gives
            // "HandR" at (-0.5, 1, 0). It hangs on "ArmR" if that joint is already known,
            // otherwise on "ArmL".
            AuthoredJoint twin{MirroredJointName(joint.name), joint.parent, joint.at * Vec3(-1, 1, 1)};
            if (twin.parent && FindJoint(MirroredJointName(*twin.parent)) >= 0)
                twin.parent = MirroredJointName(*twin.parent);
            AddJoint(twin);
        }
    }
    // The list includes the nameless joint 0, so the message gives one less, 23 named joints.
    if (m_joints.size() > kMaxJoints)
        throw AssetError(fmt::format("more than {} joints", kMaxJoints - 1));
    m_root->Check();
    Survey(*m_root);
}

void Model::AddJoint(const AuthoredJoint& joint) {
    // Naming a joint of the skeleton again moves it.
    if (const int known = FindJoint(joint.name); known > 0) {
        // Only the pivot changes. The joint keeps its number and parent, so joints that refer to
        // it by number stay right.
        m_joints[known].pivot = joint.at;
        return;
    }
    const std::string parentName = joint.parent.value_or("");
    // Without a parent the joint hangs on joint 0. A parent must already be in the list, which
    // keeps parents ahead of their children.
    const int parent = FindJoint(parentName);
    if (parent < 0)
        throw AssetError(fmt::format("joint \"{}\" hangs on the unknown joint \"{}\"", joint.name, parentName));
    m_joints.push_back({joint.name, parent, joint.at});
}

void Model::Survey(const ModelPart& part) {
    if (part.look.joint && FindJoint(*part.look.joint) < 0)
        throw AssetError(fmt::format("a part names the unknown joint \"{}\"", *part.look.joint));
    // One marked part anywhere in the tree is enough. A nested model passes its marks on unless
    // the part that holds it gives a colour.
    m_marksTint |= part.look.tint.value_or(false) || (part.model && part.model->m_marksTint && !part.look.color);
    for (const ModelPart& child : part.parts)
        Survey(child);
}

int Model::FindJoint(std::string_view name) const {
    const auto found = std::ranges::find(m_joints, name, &ModelJoint::name);
    return found == m_joints.end() ? -1 : static_cast<int>(found - m_joints.begin());
}

const MeshData& Model::Mesh() const {
    // Built once and kept, so later calls return the same mesh. The first call must come after
    // OnLoaded, which fills in the joints and the tint flag that the assembler reads.
    if (!m_mesh)
        m_mesh = Assembler(*this).Assemble();
    return *m_mesh;
}
