/*
 * Turns a list of draw commands into OpenGL calls. Painting first uploads the list's views,
 * vertices, instances and indices in one go, because both the shadow pass and the main pass read
 * them by offset. Shadows are then brought up to date, by the driver or from memory, and the
 * commands run in list order. Each draw sets its own program, view, raster state and vertex
 * layout, so it needs little from the one before. Work is saved between frames in three places:
 * compiled programs, the shadow map, and the shadows of merged scenery, which are redrawn when a
 * digest of them changes.
 */
#include "engine/render/gl/gl_painter.h"

#include "engine/render/gl/gl_context.h"
#include "engine/render/shader.h"

#include <cstring>

namespace {

// Attribute locations of assets/shaders/include/vertex.glsl.
constexpr GLuint kFirstInstanceAttribute = 4;
// Each location holds one vec4, so an instance of 64 bytes would take four, 4 to 7, and the mesh's
// UV would follow at 8. The division drops a remainder, so the struct has to be a whole number of
// vec4s.
constexpr GLuint kInstanceAttributes = sizeof(MeshInstance) / sizeof(glm::vec4);
constexpr GLuint kMeshUvAttribute = kFirstInstanceAttribute + kInstanceAttributes;

constexpr std::size_t kTrianglesWorthAFlush = 5000;

const void* Offset(std::size_t bytes) {
    // NOLINTNEXTLINE(performance-no-int-to-ptr): OpenGL takes an offset into a buffer as a pointer.
    return reinterpret_cast<const void*>(bytes);
}

// The pointer is recorded in the bound vertex array and refers to the buffer then bound to
// GL_ARRAY_BUFFER, so both must be bound beforehand. Byte types reach the shader as floats: 255
// becomes 1.0 if normalised and 255.0 if not.
void Point(GLuint location, int count, GLsizei stride, std::size_t offset, GLenum type = GL_FLOAT,
           bool normalised = false) {
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location, count, type, normalised, stride, Offset(offset));
}

// Leaves `layout` bound, which the constructor relies on to attach the index buffer.
void DescribeStream(GLuint layout, GLuint buffer) {
    constexpr GLsizei kStride = sizeof(StreamVertex);
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    Point(0, 3, kStride, offsetof(StreamVertex, position));
    Point(1, 2, kStride, offsetof(StreamVertex, uv));
    Point(2, 4, kStride, offsetof(StreamVertex, color));
    Point(3, 4, kStride, offsetof(StreamVertex, data0));
    Point(4, 4, kStride, offsetof(StreamVertex, data1));
    Point(5, 4, kStride, offsetof(StreamVertex, data2));
}

// Replaces the buffer's whole storage but keeps its name, so attribute pointers made earlier stay
// valid. For an index buffer the binding also goes into whichever vertex array is bound.
template <class T>
void Fill(GLenum binding, GLuint buffer, const std::vector<T>& items) {
    glBindBuffer(binding, buffer);
    glBufferData(binding, items.size() * sizeof(T), items.data(), GL_STREAM_DRAW);
}

void Switch(GLenum capability, bool on) {
    on ? glEnable(capability) : glDisable(capability);
}

void SetBlend(BlendMode mode) {
    Switch(GL_BLEND, mode != BlendMode::Opaque);
    switch (mode) {
    case BlendMode::Opaque:
        break;
    case BlendMode::Alpha:
        // Alpha has factors of its own so that coverage adds up: 0.5 over 0.5 gives 0.5 + 0.5 *
        // 0.5 = 0.75, where the colour's factors would give 0.5.
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        break;
    case BlendMode::Premultiplied:
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        break;
    case BlendMode::Additive:
        // The target's alpha is left as it was, here and in Multiply.
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
        break;
    case BlendMode::Multiply:
        glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
        break;
    }
}

void SetClip(const std::optional<ClipRect>& clip, glm::ivec2 origin) {
    Switch(GL_SCISSOR_TEST, clip.has_value());
    if (!clip)
        return;
    // A float beyond the range of int has no defined conversion, so huge or infinite edges are
    // pulled in first.
    constexpr float kFar = 1e6f;
    const glm::ivec2 min = glm::round(glm::clamp(clip->min, 0.0f, kFar));
    // Both edges are rounded before subtracting, so that neighbouring clips meet without a gap:
    // 10.4 to 20.6 becomes 10 to 21, a size of 11. An inverted rectangle becomes empty, as OpenGL
    // rejects negative sizes.
    const glm::ivec2 size = glm::max(glm::ivec2(glm::round(glm::clamp(clip->max, 0.0f, kFar))) - min, 0);
    glScissor(origin.x + min.x, origin.y + min.y, size.x, size.y);
}

void SetRasterState(const DrawState& state, glm::ivec2 origin) {
    SetBlend(state.blend);
    SetClip(state.clip, origin);
    // OpenGL writes no depth while the test is off. A state that writes without testing therefore
    // turns it on and lets everything pass.
    Switch(GL_DEPTH_TEST, state.depthTest || state.depthWrite);
    glDepthFunc(state.depthTest ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(state.depthWrite);
    Switch(GL_CULL_FACE, state.cullBack);
    // Front faces are clockwise, and mirroring reverses the winding.
    glFrontFace(state.mirrored ? GL_CCW : GL_CW);
}

// Clearing obeys the depth mask, which an earlier draw may have turned off. It obeys the scissor
// too, which is how a ClearDepth command clears just its clip.
void ClearDepth() {
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
}

} // namespace

// Adding one to the index lets index 0 count as well, and overflow simply wraps. The view and mesh
// come from the last merged command; with none, the fields keep their defaults and two such
// digests are equal.
GlPainter::StillCasters::StillCasters(const DrawList& list) {
    for (const DrawCommand& command : list.shadowCommands) {
        if (command.kind != DrawCommand::Kind::Merged)
            continue;
        sunView = list.views[command.state.view].viewProjection;
        mesh = command.state.mesh;
        // A sum, because the order in which things are listed changes as others come and go.
        for (const std::uint64_t index : std::span(list.indices).subspan(command.first, command.count))
            checksum += (index + 1) * (index ^ 0x9e3779b97f4a7c15);
    }
}

GlPainter::GlPainter() {
    GLint alignment = 1;
    glGetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &alignment);
    // Rounds up to a multiple of the alignment, since a uniform range may start nowhere else: with
    // an alignment of 256, 200 bytes take 256 and 300 take 512.
    m_viewStride = (sizeof(ViewUniforms) + alignment - 1) / alignment * alignment;
    glDisable(GL_DITHER);

    DescribeStream(m_streamLayout, m_vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    DescribeStream(m_coverLayout, m_cover);
    // The corners reach to 3 so that the triangle contains the whole square from -1 to 1. UV runs
    // to 2 at those corners and is therefore exactly 0 to 1 across the visible part.
    Fill(GL_ARRAY_BUFFER, m_cover,
         std::vector<StreamVertex>{{{-1, -1, 0}, {0, 0}}, {{-1, 3, 0}, {0, 2}}, {{3, -1, 0}, {2, 0}}});
    glBindVertexArray(m_meshLayout);
    for (GLuint i = 0; i < kInstanceAttributes; ++i)
        glVertexAttribDivisor(kFirstInstanceAttribute + i, 1);
}

// A program is built only if its key is absent, and map entries don't move, so the reference
// survives later additions. The key holds the shader's address and the keywords in order: the same
// words in another order make another program.
GlProgram& GlPainter::ProgramFor(const Shader& shader, unsigned variant, const std::vector<std::string>& keywords) {
    return m_programs.try_emplace({&shader, variant, keywords}, shader, variant, keywords).first->second;
}

void GlPainter::SetShadowsInMemory(bool inMemory) {
    // Without a map, the next shadow pass creates the storage for the new way and draws the still
    // casters afresh.
    if (std::exchange(m_shadowsInMemory, inMemory) != inMemory)
        m_shadowMap.reset();
}

void GlPainter::Paint(const DrawList& list, const GlTarget& target, const std::function<void()>& afterOpaque) {
    Upload(list);
    if (list.shadowMapSize.x > 0)
        PaintShadows(list);

    target.Bind();
    m_origin = target.Origin();
    if (const auto& color = list.clearColor) {
        glClearColor(color->r, color->g, color->b, color->a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    ClearDepth();
    for (const DrawCommand& command : list.commands) {
        if (command.kind == DrawCommand::Kind::EndOfOpaque) {
            // The copy is taken before the callback, which may bind another target. Later commands
            // draw into whatever the callback leaves bound, still with this target's origin.
            if (list.depthCopy)
                target.CopyDepthInto(GlTexture::Of(*list.depthCopy).name);
            if (afterOpaque)
                afterOpaque();
        } else if (command.kind == DrawCommand::Kind::ClearDepth) {
            SetClip(command.state.clip, m_origin);
            ClearDepth();
        } else {
            Draw(list, command);
            // A software driver fills pixels on its other cores, but only once it is told to begin.
            if (GlContext::IsSoftware() && command.TriangleCount() > kTrianglesWorthAFlush)
                glFlush();
        }
    }
}

// Leaves `destination` bound. With the depth test off, its depth is neither read nor written, so
// drawing can carry on against it afterwards.
void GlPainter::Redraw(const GlTarget& source, const GlTarget& destination, const Pass& pass) {
    destination.Bind();
    GlProgram& program = ProgramFor(Shader::Find(pass.shader), ShaderVariant::Stream, pass.keywords);
    program.Use(pass.values.Entries(), {});
    program.SetMainTexture(source.Picture(), source.Size());
    SetBlend(pass.blend);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glBindVertexArray(m_coverLayout);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++m_drawCalls;
}

void GlPainter::Upload(const DrawList& list) {
    std::vector<std::byte> views(list.views.size() * m_viewStride);
    for (std::size_t i = 0; i < list.views.size(); ++i)
        std::ranges::copy(std::as_bytes(std::span(&list.views[i], 1)), &views[i * m_viewStride]);
    // An index buffer is attached to the bound vertex array, so the stream's own is bound before
    // the uploads.
    glBindVertexArray(m_streamLayout);
    Fill(GL_UNIFORM_BUFFER, m_views, views);
    Fill(GL_ARRAY_BUFFER, m_vertices, list.vertices);
    Fill(GL_ARRAY_BUFFER, m_instances, list.instances);
    Fill(GL_ELEMENT_ARRAY_BUFFER, m_indices, list.indices);
}

void GlPainter::PaintShadows(const DrawList& list) {
    const glm::ivec2 size = list.shadowMapSize;
    glActiveTexture(GL_TEXTURE0 + GlProgram::kShadowUnit);
    if (!m_shadowMap || m_shadowMap->Size() != size) {
        m_shadowMap = std::make_unique<GlTarget>(GlTarget::Kind::Shadow, size);
        // An empty digest differs from any other, which forces the new, blank storage to be filled
        // below.
        m_stillCasters.reset();
        if (m_shadowsInMemory)
            m_shadowRaster = std::make_unique<ShadowRaster>(size);
        else
            m_stillShadows = std::make_unique<GlTarget>(GlTarget::Kind::Shadow, size);
    }

    StillCasters casters(list);
    const bool sceneryChanged = casters != m_stillCasters;
    m_stillCasters = std::move(casters);
    if (m_shadowsInMemory)
        PaintShadowsInMemory(list, sceneryChanged);
    else
        PaintShadowsByDriver(list, sceneryChanged);
}

void GlPainter::PaintShadowsByDriver(const DrawList& list, bool sceneryChanged) {
    const auto draw = [&](bool still) {
        for (const DrawCommand& command : list.shadowCommands) {
            if ((command.kind == DrawCommand::Kind::Merged) == still)
                Draw(list, command);
        }
    };

    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(ShadowRaster::kSlopeOffset, ShadowRaster::kConstantOffset);
    if (sceneryChanged) {
        m_stillShadows->Bind();
        ClearDepth();
        draw(true);
    }
    // This leaves the shadow map bound, so the moving casters are drawn over the copied depth of
    // the still ones.
    m_shadowMap->CopyDepthFrom(*m_stillShadows);
    draw(false);
    glDisable(GL_POLYGON_OFFSET_FILL);

    // Drawing a posed caster switches to the pose unit, so the shadow unit has to be chosen again.
    glActiveTexture(GL_TEXTURE0 + GlProgram::kShadowUnit);
    glBindTexture(GL_TEXTURE_2D, m_shadowMap->Picture());
}

void GlPainter::PaintShadowsInMemory(const DrawList& list, bool sceneryChanged) {
    const ShadowRaster::Region changed = m_shadowRaster->Draw(list, sceneryChanged);
    // Bound even when nothing changed, because the main pass samples it. The caller has already
    // made the shadow unit active.
    glBindTexture(GL_TEXTURE_2D, m_shadowMap->Picture());
    if (changed.IsEmpty())
        return;
    const int width = m_shadowMap->Size().x;
    const glm::ivec2 size = changed.max - changed.min;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // Rows of the changed region lie a full map width apart in memory. In a map 1024 wide, a
    // region from (10, 3) starts at element 3 * 1024 + 10 = 3082. The setting is put back to 0
    // afterwards, or it would skew other uploads.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, width);
    glTexSubImage2D(GL_TEXTURE_2D, 0, changed.min.x, changed.min.y, size.x, size.y, GL_DEPTH_COMPONENT,
                    GL_UNSIGNED_SHORT, &m_shadowRaster->Depths()[changed.min.y * width + changed.min.x]);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

void GlPainter::Draw(const DrawList& list, const DrawCommand& command) {
    const DrawState& state = command.state;
    ProgramFor(*state.shader, state.variant, state.keywords).Use(state.values, list.globals);
    glBindBufferRange(GL_UNIFORM_BUFFER, GlProgram::kViewBinding, m_views, state.view * m_viewStride,
                      sizeof(ViewUniforms));
    SetRasterState(state, m_origin);
    if (state.poses) {
        glActiveTexture(GL_TEXTURE0 + GlProgram::kPoseUnit);
        GlTexture::Of(*state.poses);
    }

    const auto count = static_cast<GLsizei>(command.count);
    // For instances, `first` and `count` number instances and the mesh's own indices are used.
    // Otherwise they number entries of the list's index buffer, so a `first` of 300 starts at byte
    // 1200.
    if (command.kind == DrawCommand::Kind::Instances) {
        BindMesh(*state.mesh, command.first);
        glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(state.mesh->indices.size()), GL_UNSIGNED_INT,
                                nullptr, count);
    } else {
        if (command.kind == DrawCommand::Kind::Merged)
            BindMesh(*state.mesh, command.instance);
        else
            glBindVertexArray(m_streamLayout);
        // Replaces the mesh's own indices, which `BindMesh` has just attached, with the list's. A
        // merged draw isn't instanced, so all its vertices read the one instance it was bound to.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
        glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, Offset(command.first * sizeof(std::uint32_t)));
    }
    ++m_drawCalls;
}

// OpenGL ES 3.0 has no base instance for a draw, so the instance pointers are moved on by
// `firstInstance` instead and must be set again for each draw.
void GlPainter::BindMesh(const DrawMesh& mesh, std::size_t firstInstance) {
    constexpr GLsizei kStride = sizeof(MeshVertex);
    glBindVertexArray(m_meshLayout);
    const GlMesh& buffers = GlMesh::Of(mesh);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers.indices);
    glBindBuffer(GL_ARRAY_BUFFER, buffers.vertices);
    Point(0, 3, kStride, offsetof(MeshVertex, position));
    Point(1, 3, kStride, offsetof(MeshVertex, normal));
    Point(2, 4, kStride, offsetof(MeshVertex, color), GL_UNSIGNED_BYTE, true);
    Point(3, 4, kStride, offsetof(MeshVertex, joint), GL_UNSIGNED_BYTE);
    Point(kMeshUvAttribute, 2, kStride, offsetof(MeshVertex, uv));

    glBindBuffer(GL_ARRAY_BUFFER, m_instances);
    for (GLuint i = 0; i < kInstanceAttributes; ++i)
        Point(kFirstInstanceAttribute + i, 4, sizeof(MeshInstance),
              firstInstance * sizeof(MeshInstance) + i * sizeof(glm::vec4));
}
