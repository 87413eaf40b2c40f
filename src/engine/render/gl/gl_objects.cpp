/*
 * Keeps driver copies of meshes, textures and pose tables, and wraps the targets that are drawn
 * into. Each `Of` looks in its owner's slot, makes the copy anew when it is missing or belongs to
 * an ended context, sends what the driver lacks and returns it. Names carry the generation of
 * their context, which decides whether they are still deleted. The targets' methods change the
 * framebuffer bindings, so a caller should bind the target it wants before drawing.
 */
#include "engine/render/gl/gl_objects.h"

#include "engine/render/gl/gl_context.h"
#include "engine/render/halved_pixels.h"
#include "engine/render/texture.h"

#include <fmt/format.h>
#include <stdexcept>

namespace {

constexpr int kSamples = 4;

/// The copy kept in `slot`, and whether it has just been made.
template <class Copy>
std::pair<Copy&, bool> CopyIn(std::unique_ptr<GpuCopy>& slot) {
    // The cast is unchecked, so a slot must hold one type of copy for its whole life.
    const bool fresh = !slot || !static_cast<Copy&>(*slot).IsAlive();
    if (fresh)
        slot = std::make_unique<Copy>();
    return {static_cast<Copy&>(*slot), fresh};
}

void SetSampling(GLint minify, GLint magnify, GLint wrap) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, minify);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, magnify);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

/// Of the bound texture. A software driver would compile a shader for it, and stall a frame for each level.
void UploadMipmaps(std::span<const std::uint8_t> pixels, glm::ivec2 size, bool singleChannel) {
    std::vector<std::uint8_t> halved;
    // Goes down to a single pixel, as a complete mipmap chain must: 8 x 2 gives 4 x 1, 2 x 1 and 1
    // x 1 as levels 1 to 3.
    for (int level = 1; size != glm::ivec2(1); ++level) {
        // From level 2 on, `pixels` looks into `halved` itself. The new level is finished before
        // it replaces the old one, and `pixels` is then pointed at it.
        pixels = halved = HalvedPixels(pixels, size, singleChannel ? 1 : 4);
        size = glm::max(size / 2, 1);
        glTexImage2D(GL_TEXTURE_2D, level, singleChannel ? GL_R8 : GL_RGBA8, size.x, size.y, 0,
                     singleChannel ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    }
}

void AttachBuffer(GLenum attachment, GLuint buffer, GLenum format, glm::ivec2 size, int samples) {
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    // With 0 samples this is ordinary storage without multisampling.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
}

void AttachTexture(GLenum attachment, GLuint texture, GLenum format, glm::ivec2 size) {
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, format, size.x, size.y);
    SetSampling(GL_LINEAR, GL_LINEAR, GL_CLAMP_TO_EDGE);
    glFramebufferTexture2D(GL_FRAMEBUFFER, attachment, GL_TEXTURE_2D, texture, 0);
}

} // namespace

GlName::GlName(Kind kind) : m_kind(kind), m_generation(GlContext::Generation()) {
    switch (kind) {
    case Kind::Buffer:
        glGenBuffers(1, &m_name);
        break;
    case Kind::Texture:
        glGenTextures(1, &m_name);
        break;
    case Kind::Renderbuffer:
        glGenRenderbuffers(1, &m_name);
        break;
    case Kind::Framebuffer:
        glGenFramebuffers(1, &m_name);
        break;
    case Kind::VertexArray:
        glGenVertexArrays(1, &m_name);
        break;
    case Kind::Program:
        m_name = glCreateProgram();
        break;
    }
}

GlName::~GlName() {
    // A name from an ended context must not reach the driver, where the same number may now belong
    // to another object.
    if (!IsAlive())
        return;
    switch (m_kind) {
    case Kind::Buffer:
        glDeleteBuffers(1, &m_name);
        break;
    case Kind::Texture:
        glDeleteTextures(1, &m_name);
        break;
    case Kind::Renderbuffer:
        glDeleteRenderbuffers(1, &m_name);
        break;
    case Kind::Framebuffer:
        glDeleteFramebuffers(1, &m_name);
        break;
    case Kind::VertexArray:
        glDeleteVertexArrays(1, &m_name);
        break;
    case Kind::Program:
        glDeleteProgram(m_name);
        break;
    }
}

bool GlName::IsAlive() const {
    return m_generation == GlContext::Generation();
}

const GlMesh& GlMesh::Of(const DrawMesh& mesh) {
    const auto [copy, fresh] = CopyIn<GlMesh>(mesh.gpu);
    if (fresh && !mesh.indices.empty()) {
        // This binding is part of the bound vertex array object, so the call changes whichever one
        // is bound.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, copy.indices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::span(mesh.indices).size_bytes(), mesh.indices.data(),
                     GL_STATIC_DRAW);
    }
    // Only the count is compared: vertices may be appended, but a change to one already sent goes
    // unnoticed.
    if (copy.m_uploaded == mesh.vertices.size())
        return copy;

    glBindBuffer(GL_ARRAY_BUFFER, copy.vertices);
    // New storage loses the old contents, so everything is sent again. Taking the vector's
    // capacity leaves room to grow: with 101 vertices and a capacity of 200, the next 20 go up
    // alone.
    if (mesh.vertices.size() > copy.m_capacity) {
        copy.m_capacity = mesh.vertices.capacity();
        copy.m_uploaded = 0;
        glBufferData(GL_ARRAY_BUFFER, copy.m_capacity * sizeof(MeshVertex), nullptr, GL_STATIC_DRAW);
    }
    const auto added = std::span(mesh.vertices).subspan(copy.m_uploaded);
    glBufferSubData(GL_ARRAY_BUFFER, copy.m_uploaded * sizeof(MeshVertex), added.size_bytes(), added.data());
    copy.m_uploaded = mesh.vertices.size();
    return copy;
}

const GlTexture& GlTexture::Of(Texture& texture) {
    const auto [copy, fresh] = CopyIn<GlTexture>(texture.m_gpu);
    glBindTexture(GL_TEXTURE_2D, copy.name);
    const TextureOptions& options = texture.m_options;
    const GLenum layout = options.singleChannel ? GL_RED : GL_RGBA;
    if (fresh) {
        copy.size = texture.Size();
        glTexImage2D(GL_TEXTURE_2D, 0, options.singleChannel ? GL_R8 : GL_RGBA8, copy.size.x, copy.size.y, 0, layout,
                     GL_UNSIGNED_BYTE, nullptr);
        const GLint filter = options.smooth ? GL_LINEAR : GL_NEAREST;
        SetSampling(options.mipmaps ? GL_LINEAR_MIPMAP_LINEAR : filter, filter,
                    options.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        // A new copy needs every row, whatever was sent to an earlier one. A texture without
        // pixels gets storage alone.
        texture.m_changedRows = {0, texture.m_pixels.empty() ? 0 : copy.size.y};
    }

    // Taking the range empties it, so the next call sends nothing until rows change again. The end
    // is exclusive: {10, 14} sends 4 rows.
    const auto [from, to] = std::exchange(texture.m_changedRows, {0, 0});
    if (from < to) {
        // Rows are packed tightly. At the default alignment of 4, a single-channel row of 5 pixels
        // would be read as 8 bytes.
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, copy.size.x, to - from, layout, GL_UNSIGNED_BYTE,
                        texture.m_pixels.data() + from * texture.RowBytes());
        // The smaller levels are rebuilt from the whole picture, even when one row has changed.
        if (options.mipmaps)
            UploadMipmaps(texture.m_pixels, copy.size, options.singleChannel);
    }
    return copy;
}

const GlTexture& GlTexture::Of(const PoseTable& poses) {
    const auto [copy, fresh] = CopyIn<GlTexture>(poses.gpu);
    glBindTexture(GL_TEXTURE_2D, copy.name);
    // A table is sent once per copy, so it must be filled before its first use here.
    if (fresh) {
        const int rows = poses.RowCount();
        // An odd number of rows, since a software driver compiles the shader anew where it becomes a power of two.
        copy.size = {poses.jointCount * 3, std::max(rows | 1, 3)};
        // 4 rows make a height of 5, 5 stay 5, and 1 becomes 3. The rows added here are never
        // filled.
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, copy.size.x, copy.size.y, 0, GL_RGBA, GL_FLOAT, nullptr);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, copy.size.x, rows, GL_RGBA, GL_FLOAT, poses.texels.data());
        // OpenGL ES 3.0 cannot filter 32-bit float textures, and would treat this one as
        // incomplete with a linear filter.
        SetSampling(GL_NEAREST, GL_NEAREST, GL_CLAMP_TO_EDGE);
    }
    return copy;
}

GlTarget::GlTarget(Kind kind, glm::ivec2 size) : m_size(size) {
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    switch (kind) {
    case Kind::ColorAndDepth:
        AttachBuffer(GL_DEPTH_ATTACHMENT, m_depth, GL_DEPTH_COMPONENT24, size, 0);
        [[fallthrough]];
    case Kind::Color:
        AttachTexture(GL_COLOR_ATTACHMENT0, m_texture, GL_RGBA8, size);
        break;
    case Kind::Multisampled:
        AttachBuffer(GL_COLOR_ATTACHMENT0, m_samples, GL_RGBA8, size, kSamples);
        AttachBuffer(GL_DEPTH_ATTACHMENT, m_depth, GL_DEPTH_COMPONENT24, size, kSamples);
        break;
    case Kind::Shadow:
        AttachTexture(GL_DEPTH_ATTACHMENT, m_texture, GL_DEPTH_COMPONENT16, size);
        // A depth texture may have the linear filter set by `AttachTexture` only while it
        // compares. A lookup passes where its depth is no greater than the stored one.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        break;
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error(fmt::format("OpenGL ES cannot draw into a picture of {} x {}", size.x, size.y));
}

GlTarget::GlTarget(glm::ivec2 origin, glm::ivec2 size) : m_size(size), m_origin(origin), m_isWindow(true) {}

void GlTarget::Bind() const {
    glBindFramebuffer(GL_FRAMEBUFFER, m_isWindow ? 0 : GLuint(m_framebuffer));
    glViewport(m_origin.x, m_origin.y, m_size.x, m_size.y);
    // The scissor test would also cut clears and blits, so a clip left over from earlier drawing
    // must not stay on.
    glDisable(GL_SCISSOR_TEST);
}

void GlTarget::ResolveInto(GLuint texture) const {
    const GlName destination(GlName::Kind::Framebuffer);
    // Binds this target for both reading and drawing, so it has to come before the draw side is
    // pointed elsewhere. When `destination` is deleted at the end, the draw side falls back to
    // framebuffer 0.
    Bind();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, destination);
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glBlitFramebuffer(0, 0, m_size.x, m_size.y, 0, 0, m_size.x, m_size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void GlTarget::CopyIntoWindow(glm::ivec2 origin) const {
    Bind();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, m_size.x, m_size.y, origin.x, origin.y, origin.x + m_size.x, origin.y + m_size.y,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // Leaves the window bound for reading too, not this target.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void GlTarget::CopyDepthInto(GLuint texture) const {
    glBindTexture(GL_TEXTURE_2D, texture);
    // The format repeats that of the depth buffers made in the constructor, since a depth blit
    // needs equal formats. The storage is made anew on each call, so the texture may have had
    // another size before.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, m_size.x, m_size.y, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
                 nullptr);
    SetSampling(GL_NEAREST, GL_NEAREST, GL_CLAMP_TO_EDGE);
    const GlName destination(GlName::Kind::Framebuffer);
    Bind();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, destination);
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, texture, 0);
    glBlitFramebuffer(0, 0, m_size.x, m_size.y, 0, 0, m_size.x, m_size.y, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    // Moves the draw side back, so drawing can go on in this target after the copy.
    Bind();
}

void GlTarget::CopyDepthFrom(const GlTarget& other) const {
    Bind();
    // Only the read side moves. The blit uses this target's size for both, so the other should be
    // as large.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, other.m_framebuffer);
    glBlitFramebuffer(0, 0, m_size.x, m_size.y, 0, 0, m_size.x, m_size.y, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

void GlTarget::BorrowDepth(const GlTarget& other) const {
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    // Nothing is copied: both framebuffers share one buffer, and depth written through either
    // shows in both. Their sample counts must agree for this framebuffer to be complete.
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, other.m_depth);
}

std::vector<std::uint8_t> ReadGlTexture(GLuint texture, glm::ivec2 size) {
    // Lives only for this call. Deleting it while bound leaves framebuffer 0 bound.
    const GlName source(GlName::Kind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, source);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    // The cast comes first so that the product is not computed in `int`. Rows arrive from the
    // bottom up, 4 bytes a pixel.
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(size.x) * size.y * 4);
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return pixels;
}
