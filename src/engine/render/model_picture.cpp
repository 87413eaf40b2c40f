/*
 * Poses a model, fits it into a picture and leaves the drawing for later. TakePicture measures the
 * posed and turned vertices, derives the picture's size and matrix from them, and queues the
 * recorded draw with the pending pictures, so the texture is returned before it has been drawn.
 * The codec reads a pose from text.
 */
#include "engine/render/model_picture.h"

#include "engine/animation/animator_controller.h"
#include "engine/animation/baked_clips.h"
#include "engine/assets/data.h"
#include "engine/render/draw_context.h"
#include "engine/render/material.h"
#include "engine/render/model.h"
#include "engine/render/render_system.h"
#include "engine/render/texture.h"
#include "engine/render/view_recorder.h"

namespace {

/// Clear pixels all round, so that filtering finds an edge.
constexpr int kRim = 2;

/// Empty at rest.
std::vector<Mat4> JointMatrices(const Model& model, const ModelStill::Pose& pose) {
    if (!pose.animations || !model.IsJointed())
        return {};
    const BakedClips& clips = BakedClips::Get(model, *pose.animations);
    // Each joint takes three rows, so with 20 joints the table's row 5 starts at 5 * 20 * 3 = 300.
    const Vec4* rows = &clips.Table()[std::size_t(clips.Row(pose.clip, 0)) * clips.JointCount() * 3];
    std::vector<Mat4> joints;
    // Mat4 takes columns, so the rows go in as columns and are then transposed.
    for (int joint = 0; joint < clips.JointCount(); ++joint, rows += 3)
        joints.push_back(glm::transpose(Mat4(rows[0], rows[1], rows[2], Vec4(0, 0, 0, 1))));
    return joints;
}

} // namespace

Ref<RenderTexture> ModelStill::TakePicture(int pixels) const {
    const std::vector<Mat4> joints = JointMatrices(*model, pose);
    const Quat rotation = Math::Euler(0, 0, turn.z) * Math::Euler(turn.x, 0, 0) * Math::Euler(0, turn.y, 0);
    Bounds bounds{Vec3(Math::kInfinity), Vec3(-Math::kInfinity)};
    for (const MeshVertex& vertex : model->Mesh().vertices)
        bounds.Include(rotation * (joints.empty() ? vertex.position : joints[vertex.joint] * Vec4(vertex.position, 1)));

    // The lower bound keeps the scale from dividing by zero. With 128 pixels and an extent of 2 by
    // 1, the scale is 124 / 2 = 62 and the picture 128 by 66.
    const Vec2 extent = glm::max(Vec2(bounds.Size()), 1e-3f);
    const float scale = static_cast<float>(pixels - 2 * kRim) / std::max(extent.x, extent.y);
    const glm::ivec2 size = glm::ivec2(glm::round(extent * scale)) + 2 * kRim;
    // The bounds were taken after the turn, so their scaled centre is what has to land in the
    // middle of the picture.
    const Mat4 toPixels = Math::Compose(Vec3(Vec2(size) / 2.0f, 0) - bounds.Centre() * scale, rotation, Vec3(scale));

    const auto picture = RenderTexture::Create(size);
    const Material& surface = material ? *material : *Assets::Load<Material>("lit");
    RenderSystem::Get().pendingPictures.Add(picture,
                                            RecordModel({*model, surface, nullptr, toPixels, 0, joints}, size));
    return picture;
}

void Codec<ModelStill::Pose>::Read(ModelStill::Pose& pose, const Reader& reader) {
    const std::string_view text = reader.String();
    // The first colon splits the text, so a clip's name may contain more of them.
    const std::size_t colon = text.find(':');
    if (colon == std::string_view::npos)
        reader.Fail("expected \"animations:Clip\"");
    pose.animations = Assets::Load<AnimatorController>(text.substr(0, colon));
    pose.clip = pose.animations->FindClip(text.substr(colon + 1));
    if (pose.clip < 0)
        reader.Fail("there is no such clip");
}
