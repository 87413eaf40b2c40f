/*
 * Samples each clip of a controller at a fixed rate and stores the joint matrices of a model row
 * by row, the clips one after another. Row numbers are known from construction on, while the
 * matrices are computed when `Table` is first called. `RowsOf` must serve both steps, or the row
 * numbers would not match the table.
 */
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

// One row more than the steps, so that both ends are stored: 0.5 s gives 30 steps and 31 rows.
int RowsOf(const Clip& clip) {
    return Math::CeilToInt(clip.length * BakedClips::kRowsPerSecond) + 1;
}

} // namespace

// Keyed by the addresses of both assets. The cache holds pointers, so a returned reference stays
// good as the map grows.
const BakedClips& BakedClips::Get(const Model& model, const AnimatorController& clips) {
    auto& table = Engine::System<BakedClipsCache>().tables[{&model, &clips}];
    if (!table)
        table.reset(new BakedClips(model, clips));
    return *table;
}

BakedClips::BakedClips(const Model& model, const AnimatorController& clips)
    : m_model(model), m_clips(clips), m_jointCount(static_cast<int>(model.Joints().size())) {
    // A running total: clips of 31 and 61 rows give 0, 31, 92.
    for (const Clip& clip : clips.Clips())
        m_firstRows.push_back(m_firstRows.back() + RowsOf(clip));
}

const std::vector<glm::vec4>& BakedClips::Table() const {
    if (m_table.empty())
        Bake();
    return m_table;
}

void BakedClips::Bake() const {
    const std::vector<ModelJoint>& joints = m_model.Joints();
    m_table.reserve(RowCount() * joints.size() * 3);
    std::vector<JointPose> sampled(m_clips.Targets().size());
    std::vector<const JointPose*> poses(joints.size());
    for (size_t i = 0; i < sampled.size(); ++i) {
        // `poses` points into `sampled`, which must therefore keep its size. Joint 0 never gets a
        // pose and stays at the identity.
        if (const int joint = m_model.FindJoint(m_clips.Targets()[i].path); joint > 0)
            poses[joint] = &sampled[i];
    }

    std::vector<Mat4> skin(joints.size(), Mat4(1));
    for (const Clip& clip : m_clips.Clips()) {
        for (int row = 0; row < RowsOf(clip); ++row) {
            // The last row can fall past the end when the length is no whole number of steps, so
            // its time is capped.
            clip.Sample(std::min(row / kRowsPerSecond, clip.length), sampled);
            for (size_t i = 0; i < joints.size(); ++i) {
                if (i > 0)
                    skin[i] = skin[joints[i].parent];
                if (const JointPose* pose = poses[i]) {
                    const Vec3 pivot = joints[i].pivot;
                    // Takes the pivot to the origin, turns and scales there, then puts it back
                    // with the move added.
                    skin[i] *= glm::translate(Math::Compose(pivot + pose->move, pose->turn, pose->scale), -pivot);
                }
                // The fourth row of such a matrix is 0, 0, 0, 1, so it is left out.
                m_table.insert(m_table.end(), {glm::row(skin[i], 0), glm::row(skin[i], 1), glm::row(skin[i], 2)});
            }
        }
    }
}

// Rounds to the nearest row and stops at the clip's last one. With first rows 0, 31, 92, clip 1 at
// 0.26 s gives 31 + 16 = 47, and at 5 s gives 91. `seconds` must not be negative, as there is no
// lower limit.
int BakedClips::Row(int clip, float seconds) const {
    return std::min(m_firstRows[clip] + static_cast<int>(std::lround(seconds * kRowsPerSecond)),
                    m_firstRows[clip + 1] - 1);
}
