#pragma once

#include "engine/render/draw_types.h"
#include "engine/render/material_values.h"
#include "engine/render/mesh_data.h"

#include <memory>
#include <optional>

class Shader;

/// What every draw of one view shares. Mirrors the block in `assets/shaders/include/view.glsl`, which explains it.
struct ViewUniforms {
    glm::mat4 viewProjection{1};
    glm::mat4 worldToShadow{1};
    glm::vec4 eye{0, 0, -1, 0};
    glm::vec4 toSun{0, 1, 0, 0};
    glm::vec4 sunColor{0};
    glm::vec4 ambientSky{1};
    glm::vec4 ambientGround{1};
    glm::vec4 fogColor{0};
    glm::vec4 fogPlane{0};
    glm::vec4 time{0};
    glm::vec4 targetSize{1};
};

/// Geometry that stays with the driver from frame to frame. It may grow, but what is there never changes.
struct DrawMesh {
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
    mutable std::unique_ptr<GpuCopy> gpu;
};

/// Poses for the vertex shader. A row is one pose: for each joint, the top three rows of its matrix.
struct PoseTable {
    int jointCount = 0;
    std::vector<glm::vec4> texels;
    mutable std::unique_ptr<GpuCopy> gpu;

    int RowCount() const { return static_cast<int>(texels.size()) / (jointCount * 3); }
};

struct MeshInstance {
    glm::vec4 rows[3] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};
    glm::vec4 tint{1};
    glm::vec4 effects{0}; ///< Flash, freeze, dissolve, progress.
    glm::vec4 pose{0};    ///< Two rows of the pose table and the share of the second.
};

/// Bits that pick one compilation of a shader; each defines the macro of its name.
namespace ShaderVariant {
enum : unsigned { Stream = 1, Posed = 2, Blended = 4, Shadowed = 8, Textured = 16, Dissolve = 32, Additive = 64 };
/// In the order of the bits.
inline constexpr std::string_view kMacros[] = {"STREAM",   "POSED",    "BLENDED", "SHADOWED",
                                               "TEXTURED", "DISSOLVE", "ADDITIVE"};
} // namespace ShaderVariant

/// All that two draws must have in common to become one.
struct DrawState {
    const Shader* shader = nullptr;
    unsigned variant = 0;
    std::vector<std::string> keywords;
    std::vector<MaterialValues::Entry> values;
    BlendMode blend = BlendMode::Opaque;
    bool depthTest = true;
    bool depthWrite = true;
    bool cullBack = true;
    bool mirrored = false;
    int view = 0; ///< Index into `DrawList::views`.
    std::optional<ClipRect> clip;
    std::shared_ptr<const DrawMesh> mesh;
    std::shared_ptr<const PoseTable> poses;

    bool operator==(const DrawState&) const = default;
};

struct DrawCommand {
    enum class Kind {
        Instances, ///< `state.mesh`, once for each of a range of `DrawList::instances`.
        Merged,    ///< A range of `DrawList::indices` into `state.mesh`, which is in world space, as one `instance`.
        Stream,    ///< A range of `DrawList::indices` into `DrawList::vertices`.
        ClearDepth,
        EndOfOpaque,
    };

    Kind kind = Kind::Instances;
    DrawState state;
    std::size_t first = 0;
    std::size_t count = 0;
    std::size_t instance = 0;

    std::size_t TriangleCount() const { return count * (kind == Kind::Instances ? state.mesh->indices.size() : 1) / 3; }
};

/// One camera's picture, or the overlay's, as plain data. It refers to no scene object, so it can wait for a driver.
struct DrawList {
    std::optional<glm::vec4> clearColor;
    float veil = 0;         ///< How much of what the target held it hides everywhere: all, when 1.
    Ref<Texture> depthCopy; ///< Filled at `EndOfOpaque`.
    glm::ivec2 shadowMapSize{0};
    std::vector<ViewUniforms> views;
    MaterialValues globals;
    std::vector<DrawCommand> shadowCommands;
    std::vector<DrawCommand> commands;
    std::vector<StreamVertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<MeshInstance> instances;
};
