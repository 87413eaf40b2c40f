/*
 * Carries the poses of a controller's targets over to scene objects. Bind resolves each target to
 * an object and records its rest, and Apply combines that rest with one pose per target, matched
 * by index, so the poses must be in the order of the targets last bound.
 */
#include "engine/animation/pose_binding.h"

#include "engine/animation/skeleton.h"
#include "engine/base/log.h"

void PoseBinding::Bind(Object& root, const AnimatorController& controller) {
    std::vector<Bound> earlier = std::exchange(m_bound, {});
    // Done before any rest is read below, or a clip's pose would be recorded as an object's rest.
    for (const Bound& bound : earlier)
        bound.Apply({});

    for (const AnimatorController::Target& target : controller.Targets()) {
        const auto known = std::ranges::find_if(
            earlier, [&](const Bound& bound) { return bound.target.path == target.path && bound.object; });
        const bool isPath = target.path.find_first_of("./") != std::string::npos;
        const Ref<Object> object = known != earlier.end() ? known->object
                                   : isPath               ? root.Find(target.path)
                                                          : root.FindDescendant(target.path);
        // Added even when the object is missing, which keeps the indices in step with the poses.
        Bound& bound = m_bound.emplace_back(target, object);
        if (!object) {
            Log::Error("{}: there is no \"{}\" for animations/{}", root.Path(), target.path, controller.AssetName());
            continue;
        }
        bound.joint = object->GetComponent<SkeletonJoint>();
        // A joint's rest turn and scale stay at their defaults, and its rest position is read from
        // the marker at each Apply.
        if (!bound.joint)
            bound.rest = {object->LocalPosition(), object->LocalRotation(), object->LocalScale()};
    }
}

void PoseBinding::Apply(std::span<const JointPose> poses) const {
    for (size_t i = 0; i < m_bound.size(); ++i)
        m_bound[i].Apply(poses[i]);
}

void PoseBinding::Bound::Apply(const JointPose& pose) const {
    if (!object)
        return;
    // Physics may have left a joint anywhere, so it is placed whole. Other objects keep what no clip touches.
    if (joint || target.moves)
        object->SetLocalPosition((joint ? joint->restPosition : rest.move) + pose.move);
    if (joint || target.turns)
        object->SetLocalRotation(rest.turn * pose.turn);
    if (joint || target.scales)
        object->SetLocalScale(rest.scale * pose.scale);
}
