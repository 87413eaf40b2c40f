#pragma once

#include "engine/scene/component.h"

class Model;

/// Marks an object as a joint of a model, and remembers where it rests, wherever clips or physics have put it since.
class SkeletonJoint : public Component {
public:
    Vec3 restPosition{0}; ///< Local.

private:
    void Describe(Fields& fields) override;
};

/// The joints of a model as objects below the one that shows it, so that clips, physics and code can all pose it.
class Skeleton {
public:
    /// Finds each joint among the descendants of `root` by name, creates those that are missing, and hangs them on one
    /// another as the model says. Binding another model with the same joints keeps the objects and their pose.
    void Bind(Object& root, const Model& model);
    /// For each joint, the matrix from the rest pose to the present one, in the space of the root.
    void SkinMatrices(std::span<Mat4> matrices) const;
    int JointCount() const { return static_cast<int>(m_joints.size()); }

private:
    struct Joint {
        Ref<Object> object;
        int parent = -1;
        Vec3 pivot{0};
    };

    std::vector<Joint> m_joints;
};
