#pragma once

#include "engine/render/gl/gl_program.h"
#include "engine/render/shadow_raster.h"

#include <functional>
#include <map>
#include <tuple>

/// Plays draw lists to the driver.
class GlPainter {
public:
    /// A shader run over a whole target.
    struct Pass {
        const char* shader = "passes/copy";
        std::vector<std::string> keywords{};
        MaterialValues values{};
        BlendMode blend = BlendMode::Opaque;
    };

    GlPainter();

    /// Whether shadow maps are drawn by a `ShadowRaster` or by the driver.
    void SetShadowsInMemory(bool inMemory);
    /// Draws the list's shadow map and then the list. `afterOpaque` may go on to bind another target of the same size.
    void Paint(const DrawList& list, const GlTarget& target, const std::function<void()>& afterOpaque = {});
    void Redraw(const GlTarget& source, const GlTarget& destination, const Pass& pass);
    /// Compiles on first use.
    GlProgram& ProgramFor(const Shader& shader, unsigned variant, const std::vector<std::string>& keywords);

    /// Since it was last taken.
    int TakeDrawCalls() { return std::exchange(m_drawCalls, 0); }

private:
    /// All that the shadows of the merged scenery depend on. A copy in that mesh never changes.
    struct StillCasters {
        explicit StillCasters(const DrawList& list);
        bool operator==(const StillCasters&) const = default;

        glm::mat4 sunView{0};
        std::shared_ptr<const DrawMesh> mesh;
        std::uint64_t checksum = 0; ///< Of the indices drawn.
    };

    void Upload(const DrawList& list);
    void PaintShadows(const DrawList& list);
    void PaintShadowsByDriver(const DrawList& list, bool sceneryChanged);
    void PaintShadowsInMemory(const DrawList& list, bool sceneryChanged);
    void Draw(const DrawList& list, const DrawCommand& command);
    void BindMesh(const DrawMesh& mesh, std::size_t firstInstance);

    std::map<std::tuple<const Shader*, unsigned, std::vector<std::string>>, GlProgram> m_programs;
    GlName m_meshLayout{GlName::Kind::VertexArray};
    GlName m_streamLayout{GlName::Kind::VertexArray};
    GlName m_coverLayout{GlName::Kind::VertexArray};
    GlName m_vertices{GlName::Kind::Buffer};
    GlName m_indices{GlName::Kind::Buffer};
    GlName m_instances{GlName::Kind::Buffer};
    GlName m_cover{GlName::Kind::Buffer}; ///< One triangle over the whole target.
    GlName m_views{GlName::Kind::Buffer};
    std::size_t m_viewStride = 0;
    bool m_shadowsInMemory = false;
    std::unique_ptr<GlTarget> m_shadowMap;
    std::unique_ptr<GlTarget> m_stillShadows;     ///< Of `m_stillCasters`; each frame begins with a copy.
    std::unique_ptr<ShadowRaster> m_shadowRaster; ///< In place of that.
    std::optional<StillCasters> m_stillCasters;
    glm::ivec2 m_origin{0}; ///< Of the target.
    int m_drawCalls = 0;
};
