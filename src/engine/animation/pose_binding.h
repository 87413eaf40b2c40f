#pragma once

#include "engine/animation/animator_controller.h"

class SkeletonJoint;

/// Ties the targets of a controller to the objects below an animated one, and moves them.
class PoseBinding {
public:
    /// An object met for the first time rests where it is now. One that only the previous controller moved goes back
    /// to rest. A target that is not there is an error.
    void Bind(Object& root, const AnimatorController& controller);
    /// One pose for each target of the controller.
    void Apply(std::span<const JointPose> poses) const;

private:
    struct Bound {
        AnimatorController::Target target;
        Ref<Object> object;
        Ref<SkeletonJoint> joint;
        JointPose rest;

        void Apply(const JointPose& pose) const;
    };

    std::vector<Bound> m_bound; ///< In the order of the controller's targets.
};
