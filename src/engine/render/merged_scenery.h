#pragma once

#include <cstdint>
#include <glm/glm.hpp>
#include <memory>
#include <optional>

struct DrawMesh;

/// What `MergedScenery` remembers of one mesh of one drawn thing.
struct MergedCopy {
    const DrawMesh* mesh = nullptr;
    glm::mat4 toWorld{1};
    glm::vec4 tint{1};
    int drawsToWait = 0; ///< Before it counts as still again.
    int edition = 0;     ///< Of the merged mesh that holds it.
    std::uint32_t firstVertex = 0;
};

struct MergeRecord {
    MergedCopy seen;
    MergedCopy shadow;
};

/// One mesh in world space that holds a copy of every model that stands still, so that any choice of them is one draw.
/// Copies are only ever added; when too many have been left behind, it starts afresh.
class MergedScenery {
public:
    MergedScenery();

    /// Where the copy's vertices begin; empty for something that has changed lately.
    std::optional<std::uint32_t> Place(MergedCopy& record, const DrawMesh& mesh, const glm::mat4& toWorld,
                                       glm::vec4 tint);
    /// To be called between frames.
    void Tidy();
    const std::shared_ptr<DrawMesh>& Mesh() const { return m_mesh; }

private:
    std::shared_ptr<DrawMesh> m_mesh;
    int m_edition = 1;
    std::size_t m_firstFrameSize = 0;
};
