#include "engine/animation/baked_clips.h"

#include "engine/animation/animator_controller.h"
#include "engine/render/model.h"
#include "engine/scene/engine.h"

#include <glm/gtc/matrix_access.hpp>
#include <glm/gtc/matrix_transform.hpp>

namespace {

struct BakedClipsCache : EngineSystem {
    std::map<std::pair<const Model*, const AnimatorController*>, std::unique_ptr<BakedClips>> tables;
};

} // namespace

const BakedClips& BakedClips::Get(const Model& model, const AnimatorController& clips) {
    auto& table = Engine::System<BakedClipsCache>().tables[{&model, &clips}];
    if (!table)
        table.reset(new BakedClips(model, clips));
    return *table;
}

BakedClips::BakedClips(const Model& model, const AnimatorController& clips)
    : m_jointCount(static_cast<int>(model.Joints().size())) {
    const std::vector<ModelJoint>& joints = model.Joints();
    std::vector<JointPose> sampled(clips.Targets().size());
    std::vector<const JointPose*> poses(joints.size());
    for (size_t i = 0; i < sampled.size(); ++i) {
        if (const int joint = model.FindJoint(clips.Targets()[i].path); joint > 0)
            poses[joint] = &sampled[i];
    }

    std::vector<Mat4> skin(joints.size(), Mat4(1));
    for (const Clip& clip : clips.Clips()) {
        const int rows = Math::CeilToInt(clip.length * kRowsPerSecond) + 1;
        m_firstRows.push_back(m_firstRows.back() + rows);
        for (int row = 0; row < rows; ++row) {
            clip.Sample(std::min(row / kRowsPerSecond, clip.length), sampled);
            for (size_t i = 0; i < joints.size(); ++i) {
                if (i > 0)
                    skin[i] = skin[joints[i].parent];
                if (const JointPose* pose = poses[i]) {
                    const Vec3 pivot = joints[i].pivot;
                    skin[i] *= glm::translate(Math::Compose(pivot + pose->move, pose->turn, pose->scale), -pivot);
                }
                m_table.insert(m_table.end(), {glm::row(skin[i], 0), glm::row(skin[i], 1), glm::row(skin[i], 2)});
            }
        }
    }
}

int BakedClips::Row(int clip, float seconds) const {
    return std::min(m_firstRows[clip] + static_cast<int>(seconds * kRowsPerSecond + 0.5f), m_firstRows[clip + 1] - 1);
}
