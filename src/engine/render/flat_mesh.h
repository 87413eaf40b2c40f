#pragma once

#include "engine/render/mesh_data.h"

/// A range of triangles over fewer vertices, for shaders that take a face's normal and colour from its last corner
/// alone. The other two corners can then be any vertex in the right place, so a box needs about 9 vertices instead
/// of 24.
MeshData ShareCorners(const MeshData& mesh, MeshRange range);
