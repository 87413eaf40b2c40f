/*
 * Builds a model's joints as scene objects and turns their local transforms into skinning
 * matrices. Bind walks the joints in order, finding or creating an object for each, and
 * SkinMatrices chains their transforms. Both need a parent to come before its children, and entry
 * 0 stands for the root itself.
 */
#include "engine/animation/skeleton.h"

#include "engine/assets/fields.h"
#include "engine/render/model.h"

#include <glm/gtc/matrix_transform.hpp>

REGISTER_COMPONENT(SkeletonJoint);

namespace {

/// Prefers a child of the joint's parent, as a held weapon or a passenger may have a joint of the same name.
Ref<Object> FindOrCreate(Object& root, const Ref<Object>& parent, const std::string& name) {
    for (Object* child : parent->ChildSpan()) {
        if (child->Name() == name)
            return child;
    }
    const Ref<Object> found = root.FindDescendant(name);
    // An object found deeper down that is already marked as a joint is not taken over; an unmarked
    // one is, and Bind then moves it under its parent.
    return found && found.Get() != &root && !found->GetComponent<SkeletonJoint>() ? found
                                                                                  : Object::Create(name, parent);
}

} // namespace

void SkeletonJoint::Describe(Fields& fields) {
    fields.Optional("restPosition", restPosition);
}

void Skeleton::Bind(Object& root, const Model& model) {
    m_joints.assign(1, {&root});
    for (const ModelJoint& joint : std::span(model.Joints()).subspan(1)) {
        const Joint& parent = m_joints[joint.parent];
        const Ref<Object> object = FindOrCreate(root, parent.object, joint.name);
        if (object->Parent() != parent.object)
            object->SetParent(parent.object, Keep::Local);

        Ref<SkeletonJoint> marker = object->GetComponent<SkeletonJoint>();
        // The joint's offset from its old rest is carried to the new one: at 1.5 with a rest of 1,
        // it goes to 2.5 when the rest becomes 2.
        const Vec3 displacement = marker ? object->LocalPosition() - marker->restPosition : Vec3(0);
        if (!marker) {
            marker = object->AddComponent<SkeletonJoint>();
            object->SetLayer(object->Layer() != 0 ? object->Layer() : root.Layer());
        }
        marker->restPosition = joint.pivot - parent.pivot;
        object->SetLocalPosition(marker->restPosition + displacement);
        m_joints.push_back({object, joint.parent, joint.pivot});
    }
}

void Skeleton::SkinMatrices(std::span<Mat4> matrices) const {
    // Local transforms are chained, because the root's world matrix has no inverse while it is scaled to zero.
    const size_t count = std::min(matrices.size(), m_joints.size());
    for (size_t i = 0; i < count; ++i) {
        const Joint& joint = m_joints[i];
        const Object* object = joint.object.Get();
        matrices[i] = i == 0 ? Mat4(1) : matrices[joint.parent];
        if (i > 0 && object)
            matrices[i] *= Math::Compose(object->LocalPosition(), object->LocalRotation(), object->LocalScale());
    }
    // A second pass, because children chain from the unshifted matrix of their parent. At rest the
    // chained offsets add up to the pivot, so the result is the identity.
    for (size_t i = 0; i < count; ++i)
        matrices[i] = glm::translate(matrices[i], -m_joints[i].pivot);
}
