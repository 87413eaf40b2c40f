/*
 * Turns draw calls into the commands, vertices, indices and instances of one DrawList. In the
 * opaque and shadow passes models gather in batches of equal state, which are written out when
 * Begin starts the next pass. Streams, and models in the other passes, are emitted at once, so
 * they keep their order and join only with the command just before them. Still models may instead
 * go into the shared scenery mesh and add just their indices. A command names a range by position,
 * so Emit has to be called before the data of that range is appended.
 */
#include "engine/render/draw_recorder.h"

#include "engine/base/time.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/render/model.h"
#include "engine/render/render_system.h"
#include "engine/render/renderer.h"
#include "engine/render/shader.h"
#include "engine/scene/lifecycle.h"

namespace {

constexpr float kDamageFlashSeconds = 0.15f;
constexpr float kDissolvedTooFarForShadow = 0.5f;

// A value given with the draw wins over the material's own; null means that neither has it.
const MaterialValues::Entry* Lookup(const Material& material, const MaterialValues* values, ShaderProperty property) {
    const MaterialValues::Entry* own = values ? values->Find(property) : nullptr;
    return own ? own : material.Find(property);
}

Vec4 TintOf(const Material& material, const MaterialValues* values, Color fallback) {
    const auto* color = Lookup(material, values, ShaderProperty::MainColor());
    return color ? color->number : fallback.ToVec4();
}

/// As `MeshInstance::effects`.
Vec4 EffectsOf(const Material& material, const MaterialValues* values) {
    static const ShaderProperty kEffects[] = {"_Flash", "_FreezePercent", "_Dissolve", "_Progress"};
    static const ShaderProperty kLastDamageTime("_LastDamageTime");
    Vec4 effects(0);
    // What neither sets stays 0, which stands for no effect: DrawModel merges only models whose
    // effects are all 0.
    for (int i = 0; i < 4; ++i)
        if (const auto* entry = Lookup(material, values, kEffects[i]))
            effects[i] = entry->number.x;
    // A time of zero or less means no damage yet.
    if (const auto* damage = Lookup(material, values, kLastDamageTime); damage && damage->number.x > 0) {
        // In real time, or slow motion would leave its victim white throughout.
        const float age =
            RenderSystem::Get().RealSecondsSince(damage->number.x, kDamageFlashSeconds) / kDamageFlashSeconds;
        // 0.05 s after the hit the age is a third, so the flash is two thirds. Taking the larger
        // keeps a stronger "_Flash" visible.
        effects.x = std::max(effects.x, 1 - age);
    }
    return effects;
}

bool IsTextured(const Material& material, const MaterialValues* values) {
    const auto* entry = Lookup(material, values, ShaderProperty::MainTexture());
    return entry && entry->texture;
}

void WriteRows(const Mat4& matrix, Vec4* rows) {
    // glm stores columns, so the transpose makes the rows accessible. The fourth is dropped, which
    // only works for matrices whose last row is 0, 0, 0, 1.
    const Mat4 transposed = glm::transpose(matrix);
    for (int i = 0; i < 3; ++i)
        rows[i] = transposed[i];
}

} // namespace

DrawRecorder::DrawRecorder(DrawList& list, const Camera* camera, glm::ivec2 size, const Mat4& viewerToWorld)
    : m_system(RenderSystem::Get()), m_list(list), m_camera(camera), m_size(size), m_viewerToWorld(viewerToWorld),
      m_jointPoses(std::make_shared<PoseTable>()), m_jointTable(m_jointPoses), m_sceneryMesh(m_system.scenery.Mesh()) {
    // Each row has room for the most joints a model may have, so one table serves models with
    // different counts.
    m_jointPoses->jointCount = Model::kMaxJoints;
    // A copy, so globals changed after this moment do not reach the list.
    m_list.globals = m_system.globals;
}

void DrawRecorder::Begin(Pass pass) {
    // Must come before the pass changes: Emit looks at m_pass to choose between the shadow
    // commands and the visible ones.
    EmitBatches();
    m_pass = pass;
    m_clip.reset();
}

void DrawRecorder::SetLighting(bool studio, bool receiveShadows) {
    m_studio = studio;
    m_receiveShadows = receiveShadows;
}

void DrawRecorder::Record(Renderer& renderer, bool studio) {
    // A renderer can be recorded in the midst of other drawing, so both flags are put back
    // afterwards.
    const bool wasStudio = m_studio;
    const bool wasReceiving = m_receiveShadows;
    SetLighting(studio, renderer.receiveShadows);
    Lifecycle::Guard(renderer, [&] { renderer.Draw(*this); });
    SetLighting(wasStudio, wasReceiving);
}

void DrawRecorder::Cover(const Material& material, const MaterialValues* values) {
    const StreamVertex corners[] = {
        {{-1, -1, 0}, {0, 0}}, {{-1, 1, 0}, {0, 1}}, {{1, 1, 0}, {1, 1}}, {{1, -1, 0}, {1, 0}}};
    // This pass takes materials of every queue and emits at once, so the last command below is
    // sure to be the one with this quad.
    Begin(Pass::Everything);
    DrawQuads(material, values, corners, Mat4(1));
    // The cover has to paint over whatever depth is there, and leave that depth as it was.
    m_list.commands.back().state.depthTest = false;
    m_list.commands.back().state.depthWrite = false;
}

void DrawRecorder::Mark(DrawCommand::Kind kind) {
    // It has no range, but as Emit only compares with the last command, it also keeps the draws
    // before it from joining with those after it.
    DrawCommand& command = m_list.commands.emplace_back();
    command.kind = kind;
    command.state.clip = m_clip;
}

void DrawRecorder::Veil(float opacity) {
    m_list.veil = std::max(m_list.veil, opacity);
    // Something still shows through a weaker veil, so the recorded commands are dropped only from
    // 1 upwards.
    if (opacity < 1)
        return;
    m_list.commands.clear();
    m_list.vertices.clear();
    m_list.indices.clear();
    m_list.instances.clear();
}

void DrawRecorder::DrawQuads(const Material& material, const MaterialValues* values,
                             std::span<const StreamVertex> vertices, const Mat4& toWorld) {
    // Two triangles a quad: 8 vertices give 12 indices. Vertices left over after the last full
    // four are not drawn.
    const std::size_t count = vertices.size() / 4 * 6;
    // The pattern is the same for all quads, so it is kept and only ever grows. With 12 indices
    // there are two quads, and the next starts at vertex 12 / 6 * 4 = 8.
    for (auto first = static_cast<std::uint32_t>(m_quadIndices.size() / 6 * 4); m_quadIndices.size() < count;
         first += 4)
        m_quadIndices.insert(m_quadIndices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    DrawTriangles(material, values, vertices, std::span(m_quadIndices).first(count), toWorld);
}

void DrawRecorder::DrawTriangles(const Material& material, const MaterialValues* values,
                                 std::span<const StreamVertex> vertices, std::span<const std::uint32_t> indices,
                                 const Mat4& toWorld) {
    // Streams cast no shadow. Materials that belong to another pass are passed over here.
    if (indices.empty() || m_pass == Pass::Shadow || !Takes(material))
        return;
    static const ShaderProperty kTint("u_tint");
    static const ShaderProperty kEffects("u_effects");
    DrawState state = StateOf(material, values, {.variant = ShaderVariant::Stream});
    state.cullBack = false;
    // A stream has no MeshInstance to carry tint and effects, so they travel in the state. Streams
    // that differ in them cannot join.
    state.values.push_back({kTint, TintOf(material, values, Color::White()), nullptr});
    state.values.push_back({kEffects, EffectsOf(material, values), nullptr});
    Emit(DrawCommand::Kind::Stream, std::move(state), m_list.indices.size(), indices.size());

    const auto base = static_cast<std::uint32_t>(m_list.vertices.size());
    // The caller counts from its own first vertex. If the list already holds 100, index 2 becomes
    // 102.
    for (const std::uint32_t index : indices)
        m_list.indices.push_back(base + index);
    m_list.vertices.insert(m_list.vertices.end(), vertices.begin(), vertices.end());
    // Moving the vertices here keeps the matrix out of the state, so streams with different
    // transforms can still become one command.
    if (toWorld != Mat4(1))
        for (StreamVertex& vertex : std::span(m_list.vertices).subspan(base))
            vertex.position = toWorld * Vec4(vertex.position, 1);
}

void DrawRecorder::DrawModel(const ModelDraw& draw) {
    const Material& material = draw.material;
    if (!Takes(material))
        return;
    MeshInstance instance;
    WriteRows(draw.toWorld, instance.rows);
    instance.tint = TintOf(material, draw.values, draw.model.DefaultTint());
    instance.effects = EffectsOf(material, draw.values);
    const float dissolve = instance.effects.z;
    // More than half dissolved, a model no longer casts a shadow.
    if (m_pass == Pass::Shadow && dissolve > kDissolvedTooFarForShadow)
        return;

    const bool flat = material.GetShader().HasFlatFaces() && !IsTextured(material, draw.values);
    using enum RenderSystem::MeshUse;
    const bool solid = material.blend == BlendMode::Opaque && !material.doubleSided;
    // The shadow pass uses its own kind of mesh whatever the material. Otherwise a texture, or a
    // shader without flat faces, leads to Any, and an untextured flat material that is transparent
    // or double-sided to FlatFaces.
    const auto use = m_pass == Pass::Shadow ? Shadow : !flat ? Any : solid ? OpaqueFaces : FlatFaces;
    Shape shape{&m_system.MeshOf(draw.model, draw.slot, use)};
    const DrawMesh& mesh = **shape.mesh;
    if (mesh.indices.empty())
        return;
    // A negative determinant, as from a scale of (-1, 1, 1), turns the winding of the faces round.
    // It is part of the state, so such models never share a command with unmirrored ones.
    shape.mirrored = glm::determinant(glm::mat3(draw.toWorld)) < 0;
    shape.variant = dissolve > 0 && m_pass != Pass::Shadow ? ShaderVariant::Dissolve : 0u;
    Pose(draw, instance, shape);

    // In these passes the order of drawing counts, so nothing is held back in a batch.
    if (m_pass != Pass::Shadow && m_pass != Pass::Opaque) {
        Emit(DrawCommand::Kind::Instances, StateOf(material, draw.values, shape), m_list.instances.size(), 1);
        m_list.instances.push_back(instance);
        return;
    }

    // Another shader may care where a vertex lies in its model, which merging loses. Previews come and go.
    static const Shader& lit = Shader::Find("lit");
    // Merged models share one plain instance in world space, which cannot carry a pose or effects,
    // nor a winding that differs from model to model.
    const bool mergeable = draw.merge && flat && &material.GetShader() == &lit && !shape.poses && !shape.mirrored &&
                           instance.effects == Vec4(0) && !m_camera->targetTexture;
    const bool isShadow = m_pass == Pass::Shadow;
    const auto base = mergeable ? m_system.scenery.Place(isShadow ? draw.merge->shadow : draw.merge->seen, mesh,
                                                         draw.toWorld, isShadow ? Vec4(1) : instance.tint)
                                : std::nullopt;
    // Without a place in the scenery mesh the model is drawn as an ordinary instance.
    if (!base)
        return BatchOf(draw, shape).instances.push_back(instance);
    std::vector<std::uint32_t>& indices = BatchOf(draw, {&m_sceneryMesh}).mergedIndices;
    // Half of all faces look away. Here that is one product each; the driver would light them before it found out.
    const bool culls = !isShadow && !material.doubleSided;
    // With a w of 1 the product below uses the line from the face to the eye. With a w of 0 the
    // position drops out and xyz serves as one direction for all faces.
    const Vec4 eye = m_list.views[kWorldView].eye;
    const MeshVertex* const vertices = &m_sceneryMesh->vertices[*base];
    std::size_t count = indices.size();
    // Room is made for every face, but the count moves on only past those that are kept, so the
    // next face overwrites one that looks away. From 30 indices, a mesh of 12 with two of its four
    // faces kept ends at 36.
    indices.resize(count + mesh.indices.size());
    for (const std::uint32_t* face = mesh.indices.data(); face != std::to_address(mesh.indices.end()); face += 3) {
        for (int i = 0; i < 3; ++i)
            indices[count + i] = *base + face[i];
        // The last vertex of a face speaks for the whole of it, as its normal is taken for the
        // face's.
        const MeshVertex& carrier = vertices[face[2]];
        count += !culls || glm::dot(carrier.normal, Vec3(eye) - carrier.position * eye.w) > 0 ? 3 : 0;
    }
    indices.resize(count);
}

bool DrawRecorder::Takes(const Material& material) const {
    // Outside Pass::Everything, queues from kFirstSorted on belong to the sorted pass alone, and
    // lower ones to the opaque and shadow passes.
    return m_pass == Pass::Everything || (material.Queue() >= RenderQueue::kFirstSorted) == (m_pass == Pass::Sorted);
}

bool DrawRecorder::IsShadowed() const {
    // A shadow map of width 0 means that this view has none.
    return m_receiveShadows && !m_studio && m_list.shadowMapSize.x > 0;
}

DrawState DrawRecorder::StateOf(const Material& material, const MaterialValues* values, const Shape& shape) const {
    DrawState state;
    state.variant = shape.variant;
    state.mirrored = shape.mirrored;
    state.cullBack = !material.doubleSided;
    state.mesh = shape.mesh ? *shape.mesh : nullptr;
    state.poses = shape.poses ? *shape.poses : nullptr;
    // A shadow needs no colours, keywords or textures. Leaving them out lets models of different
    // materials share a batch.
    if (m_pass == Pass::Shadow) {
        static const Shader& shadow = Shader::Find("passes/shadow");
        state.shader = &shadow;
        state.view = kSunView;
        return state;
    }

    state.shader = &material.GetShader();
    state.keywords.assign(material.Keywords().begin(), material.Keywords().end());
    // Only what the shader declares enters the state, so a value it does not read cannot keep two
    // draws apart.
    for (const Shader::Property& property : state.shader->Properties())
        if (const auto* entry = Lookup(material, values, property.name))
            state.values.push_back(*entry);
    state.variant |= IsShadowed() ? ShaderVariant::Shadowed : 0u;
    state.variant |= IsTextured(material, values) ? ShaderVariant::Textured : 0u;
    state.variant |= material.blend == BlendMode::Additive ? ShaderVariant::Additive : 0u;
    state.blend = material.blend;
    state.depthTest = material.depthTest;
    state.depthWrite = material.WritesDepth();
    // Studio light goes before the material's wish for fog.
    state.view = m_studio ? kStudioView : (material.fog ? kWorldView : kClearAirView);
    state.clip = m_clip;
    return state;
}

// Building a state and comparing it with every batch is slow, so the result is remembered by
// material, shape and shadowing. The search still runs for each new key, as different materials
// may come to equal states.
DrawRecorder::Batch& DrawRecorder::BatchOf(const ModelDraw& draw, const Shape& shape) {
    const auto search = [&] {
        DrawState state = StateOf(draw.material, draw.values, shape);
        const auto index =
            static_cast<std::size_t>(std::ranges::find(m_batches, state, &Batch::state) - m_batches.begin());
        if (index == m_batches.size())
            m_batches.push_back({std::move(state), {}, {}});
        return index;
    };
    const auto changesState = [&](const MaterialValues::Entry& entry) {
        return draw.material.GetShader().Declares(entry.property);
    };
    // Values of the draw's own that the shader declares change the state, so the material no
    // longer tells which batch it is.
    if (draw.values && std::ranges::any_of(draw.values->Entries(), changesState))
        return m_batches[search()];

    const auto [known, isNew] = m_batchIndex.try_emplace({&draw.material, shape, IsShadowed()});
    if (isNew)
        known->second = search();
    return m_batches[known->second];
}

void DrawRecorder::Pose(const ModelDraw& draw, MeshInstance& instance, Shape& shape) {
    if (!draw.joints.empty()) {
        // Read before the table grows, the row count is the number of the row about to be added.
        instance.pose.x = static_cast<float>(m_jointPoses->RowCount());
        std::vector<Vec4>& texels = m_jointPoses->texels;
        const std::size_t row = texels.size();
        texels.resize(row + std::size_t{Model::kMaxJoints} * 3);
        // Joints beyond the most that a row can hold are left out.
        for (std::size_t joint = 0; joint < std::min<std::size_t>(draw.joints.size(), Model::kMaxJoints); ++joint)
            WriteRows(draw.joints[joint], &texels[row + joint * 3]);
        shape.poses = &m_jointTable;
        shape.variant |= ShaderVariant::Posed;
    } else if (const BakedPose& baked = draw.baked; baked.clips) {
        shape.poses = &m_system.PosesOf(*baked.clips);
        shape.variant |= ShaderVariant::Posed;
        // The shadow pass uses only the row with the larger share: at a blend of 0.7, row B takes
        // the place of row A.
        instance.pose = Vec4(baked.rowA, baked.rowB, baked.blend, 0);
        // Nobody sees that a shadow cuts from clip to clip.
        if (m_pass != Pass::Shadow)
            shape.variant |= ShaderVariant::Blended;
        else if (baked.blend > 0.5f)
            instance.pose.x = instance.pose.y;
    }
}

void DrawRecorder::Emit(DrawCommand::Kind kind, DrawState state, std::size_t first, std::size_t count) {
    std::vector<DrawCommand>& commands = m_pass == Pass::Shadow ? m_list.shadowCommands : m_list.commands;
    if (!commands.empty()) {
        DrawCommand& last = commands.back();
        // Ranges must also touch: one that starts at 30 with 12 entries can only be extended by
        // one that starts at 42.
        if (last.kind == kind && last.first + last.count == first && last.state == state) {
            last.count += count;
            return;
        }
    }
    // Merged scenery is already in place and coloured: it is drawn as one plain instance.
    commands.push_back({kind, std::move(state), first, count, m_list.instances.size()});
    // The command took the instance count before this one is added, so it points at it. A range
    // that joined the last command has returned by now and shares that command's instance.
    if (kind == DrawCommand::Kind::Merged)
        m_list.instances.emplace_back();
}

void DrawRecorder::EmitBatches() {
    // The scenery comes first: a software driver fills its many pixels while it works through the figures' vertices.
    std::ranges::stable_partition(m_batches, [](const Batch& batch) { return !batch.mergedIndices.empty(); });
    for (Batch& batch : m_batches) {
        if (batch.mergedIndices.empty()) {
            // A second pose doubles what a vertex has to fetch.
            if (std::ranges::none_of(batch.instances, [](const MeshInstance& one) { return one.pose.z > 0; }))
                batch.state.variant &= ~ShaderVariant::Blended;
            // The range starts at the present end of the list, where the next line puts the
            // instances.
            Emit(DrawCommand::Kind::Instances, std::move(batch.state), m_list.instances.size(), batch.instances.size());
            m_list.instances.insert(m_list.instances.end(), batch.instances.begin(), batch.instances.end());
        } else {
            Emit(DrawCommand::Kind::Merged, std::move(batch.state), m_list.indices.size(), batch.mergedIndices.size());
            m_list.indices.insert(m_list.indices.end(), batch.mergedIndices.begin(), batch.mergedIndices.end());
        }
    }
    // Both are cleared together, because the index holds positions in m_batches.
    m_batches.clear();
    m_batchIndex.clear();
}
