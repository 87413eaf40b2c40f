#pragma once

#include "engine/render/draw_list.h"

#include <GLES3/gl3.h>

/// Owns one name of the driver's.
class GlName {
public:
    enum class Kind { Buffer, Texture, Renderbuffer, Framebuffer, VertexArray, Program };

    explicit GlName(Kind kind);
    ~GlName();
    GlName(const GlName&) = delete;
    GlName& operator=(const GlName&) = delete;

    operator GLuint() const { return m_name; }
    /// False once the context that made it has gone.
    bool IsAlive() const;

private:
    Kind m_kind;
    GLuint m_name = 0;
    int m_generation = 0;
};

/// The driver's copy of a mesh.
class GlMesh : public GpuCopy {
public:
    /// Uploads what the driver has not seen yet.
    static const GlMesh& Of(const DrawMesh& mesh);
    bool IsAlive() const { return vertices.IsAlive(); }

    GlName vertices{GlName::Kind::Buffer};
    GlName indices{GlName::Kind::Buffer};

private:
    std::size_t m_uploaded = 0; ///< Vertices.
    std::size_t m_capacity = 0;
};

/// The driver's copy of a texture or a pose table.
class GlTexture : public GpuCopy {
public:
    /// Uploads what has changed, through the active texture unit.
    static const GlTexture& Of(Texture& texture);
    static const GlTexture& Of(const PoseTable& poses);
    bool IsAlive() const { return name.IsAlive(); }

    GlName name{GlName::Kind::Texture};
    glm::ivec2 size{0};
};

/// Somewhere to draw.
class GlTarget {
public:
    enum class Kind { Color, ColorAndDepth, Multisampled, Shadow };

    GlTarget(Kind kind, glm::ivec2 size);
    /// That part of the window's back buffer. It has no picture to read.
    GlTarget(glm::ivec2 origin, glm::ivec2 size);

    /// From now on it is only that much of what was made, from the bottom left.
    void Crop(glm::ivec2 size) { m_size = size; }
    /// Directs drawing at the whole of it.
    void Bind() const;
    /// Copies the colour into `texture`, which has the same size, averaging the samples.
    void ResolveInto(GLuint texture) const;
    void CopyIntoWindow(glm::ivec2 origin) const;
    /// Makes `texture` a copy of the depth buffer.
    void CopyDepthInto(GLuint texture) const;
    /// Takes over the depth of a target of the same kind and size, and is left bound.
    void CopyDepthFrom(const GlTarget& other) const;
    /// Gives it the depth buffer of a target of the same size.
    void BorrowDepth(const GlTarget& other) const;

    glm::ivec2 Size() const { return m_size; }
    /// Of its bottom left corner. Scissors count from the buffer's, which is another in a window with bars.
    glm::ivec2 Origin() const { return m_origin; }
    /// Its colour, or a shadow map's depth. A multisampled target has none.
    GLuint Picture() const { return m_texture; }

private:
    glm::ivec2 m_size;
    glm::ivec2 m_origin{0};
    bool m_isWindow = false;
    GlName m_framebuffer{GlName::Kind::Framebuffer};
    GlName m_texture{GlName::Kind::Texture};
    GlName m_samples{GlName::Kind::Renderbuffer};
    GlName m_depth{GlName::Kind::Renderbuffer};
};

/// RGBA bytes of a texture that can be drawn into, bottom row first.
std::vector<std::uint8_t> ReadGlTexture(GLuint texture, glm::ivec2 size);
