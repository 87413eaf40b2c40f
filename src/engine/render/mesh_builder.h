#pragma once

#include "engine/render/mesh_data.h"

#include <span>

/// A flat convex polygon, its corners in the order that makes cross(b - a, c - a) point outward.
using Face = std::vector<glm::vec3>;
using Faces = std::vector<Face>;

/// The primitives that models are made of. Each is centred on the origin and stands along +Y.
namespace Shapes {

/// One circle of a turned shape.
struct Band {
    glm::vec2 diameter; ///< Along X and Z.
    float y;
};

Faces Box(glm::vec3 size, float bevel);
/// Joins the bands from the bottom up and closes both ends. A flat side faces +Z.
Faces Turned(std::span<const Band> bands, int sides);
Faces Cylinder(glm::vec3 size, int sides, float bevel);
Faces Cone(glm::vec3 size, int sides);
Faces Ball(glm::vec3 size, int sides);
/// The upper half of a ball, closed below.
Faces Dome(glm::vec3 size, int sides);
/// A ramp that is highest at -Z.
Faces Wedge(glm::vec3 size);
/// `hole` is the inner diameter as a share of the outer one; an arc under 360 degrees is centred on +Z.
Faces Ring(glm::vec3 size, int sides, float hole, float arcDegrees);
/// One rectangle that faces +Z.
Faces Plate(glm::vec2 size);
/// An outline in X and Y, which may be concave, drawn out along Z. It is not centred.
Faces Prism(std::vector<glm::vec2> outline, float depth);

} // namespace Shapes

/// Collects faces and other meshes into one flat-shaded mesh.
class MeshBuilder {
public:
    /// `look` gives everything but position and normal. Faces without area are dropped.
    void Add(const Faces& faces, const glm::mat4& transform, const MeshVertex& look, int slot);
    /// Takes over the colours, joints and flags of `mesh`. Returns its vertices here, for the caller to restyle.
    std::span<MeshVertex> Add(const MeshData& mesh, const glm::mat4& transform);
    /// Works out the bounds and hands the mesh over.
    MeshData Finish();

private:
    std::vector<std::uint32_t>& Indices(size_t slot);

    MeshData m_mesh;
    std::vector<std::vector<std::uint32_t>> m_slots{1};
};
