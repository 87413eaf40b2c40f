/*
 * Keeps what drawing needs from frame to frame: the list of renderers, recent frame times, assets
 * made by code, and meshes and pose tables in the form that draws use. Run does its upkeep in the
 * Input stage. MeshOf and PosesOf build a result on the first request and hand it out again
 * afterwards.
 */
#include "engine/render/render_system.h"

#include "engine/animation/baked_clips.h"
#include "engine/base/time.h"
#include "engine/render/flat_mesh.h"
#include "engine/render/lean_mesh.h"
#include "engine/render/model.h"
#include "engine/render/renderer.h"

namespace {

MeshData Excerpt(const MeshData& mesh, MeshRange range) {
    const auto indices = std::span(mesh.indices).subspan(range.first, range.count);
    MeshData excerpt;
    if (indices.empty())
        return excerpt;
    // Takes the vertices from the lowest to the highest index and shifts the indices to match: 12,
    // 10, 11 become 2, 0, 1 with three vertices. There is no lowest of nothing, hence the early
    // return.
    const auto [first, last] = std::ranges::minmax(indices);
    excerpt.vertices.assign(mesh.vertices.begin() + first, mesh.vertices.begin() + last + 1);
    for (const std::uint32_t index : indices)
        excerpt.indices.push_back(index - first);
    return excerpt;
}

MeshData MeshFor(RenderSystem::MeshUse use, const MeshData& mesh, MeshRange range) {
    using enum RenderSystem::MeshUse;
    if (use == OpaqueFaces) {
        // The result is a new mesh, so the old range no longer fits it and all its indices are
        // taken.
        const MeshData outside = WithoutHiddenFaces(mesh, range);
        return ShareCorners(outside, {0, static_cast<int>(outside.indices.size())});
    }
    if (use == Shadow)
        return ShadowCaster(mesh, range);
    return use == FlatFaces ? ShareCorners(mesh, range) : Excerpt(mesh, range);
}

} // namespace

bool RenderSystem::Moment::LooksLike(const Moment& other) const {
    // Far less than a pixel, for all that is within a hundred metres of the origin.
    constexpr float kTremble = 5e-5f;
    const auto isNear = [](const Mat4& a, const Mat4& b) {
        for (int column = 0; column < 4; ++column)
            if (!glm::all(glm::lessThan(glm::abs(a[column] - b[column]), Vec4(kTremble))))
                return false;
        return true;
    };
    return std::tie(time, changes, context, size) == std::tie(other.time, other.changes, other.context, other.size) &&
           std::ranges::equal(views, other.views, isNear);
}

void RenderSystem::Run(FrameStage stage) {
    if (stage != FrameStage::Input)
        return;
    std::shift_right(m_recentFrames.begin(), m_recentFrames.end(), 1);
    m_recentFrames.front() = {Time::Now(), Time::UnscaledNow()};
    // The entries stay, so that the next frame's draws can use their memory.
    for (LooseDraw& draw : looseDraws)
        draw.model = nullptr;
    // Assets without an owner stay until Release.
    std::erase_if(m_kept, [](const Kept& kept) { return kept.owner.IsSet() && !kept.owner.IsLive(); });
}

float RenderSystem::RealSecondsSince(float moment, float limit) const {
    float seconds = limit;
    // Walks back to the earliest frame that had reached `moment`. With scaled times 3.0, 2.9, 2.8
    // at real times 10.0, 9.9, 9.8, a moment of 2.85 gives 10.0 - 9.9 = 0.1. If even the newest
    // frame is before it, or the history runs out, the answer is `limit`.
    for (const FrameTime& frame : m_recentFrames) {
        if (frame.scaled < moment)
            return seconds;
        seconds = Time::UnscaledNow() - frame.real;
        if (seconds >= limit)
            break;
    }
    return limit;
}

void RenderSystem::Add(Renderer& renderer) {
    renderer.m_listed = static_cast<int>(m_renderers.size());
    m_renderers.push_back(&renderer);
    ++m_rendererChanges;
}

void RenderSystem::Remove(Renderer& renderer) {
    if (renderer.m_listed < 0)
        return;
    // The last renderer fills the gap, so removal needs no search but does not keep the order.
    // Resetting m_listed must come last: when the renderer is itself the last one, the next line
    // writes its old place back.
    m_renderers[renderer.m_listed] = m_renderers.back();
    m_renderers.back()->m_listed = renderer.m_listed;
    m_renderers.pop_back();
    renderer.m_listed = -1;
    ++m_rendererChanges;
}

void RenderSystem::Release(const Asset& asset) {
    std::erase_if(m_kept, [released = &asset](const Kept& kept) { return kept.asset.get() == released; });
}

const std::shared_ptr<const DrawMesh>& RenderSystem::MeshOf(const Model& model, int slot, MeshUse use) {
    const MeshData& whole = model.Mesh();
    auto& meshes = m_meshes[model];
    meshes.resize(whole.slots.size() * EnumCount<MeshUse>());
    // Each slot has one entry for each use, side by side: with four uses, the shadow mesh of slot
    // 2 is entry 2 * 4 + 3 = 11.
    auto& mesh = meshes.at(slot * EnumCount<MeshUse>() + static_cast<int>(use));
    if (!mesh) {
        MeshData part = MeshFor(use, whole, whole.slots[slot]);
        mesh = std::make_shared<DrawMesh>(DrawMesh{std::move(part.vertices), std::move(part.indices), nullptr});
    }
    return mesh;
}

const std::shared_ptr<const PoseTable>& RenderSystem::PosesOf(const BakedClips& clips) {
    auto& poses = m_poses[&clips];
    if (!poses)
        poses = std::make_shared<PoseTable>(PoseTable{clips.JointCount(), clips.Table(), nullptr});
    return poses;
}
