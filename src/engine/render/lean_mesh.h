#pragma once

#include "engine/render/mesh_data.h"

// Models are heaps of primitives that sink into each other, and when the processor draws, every triangle counts.

/// The triangles of a range, without those that lie inside another convex part on the same joint.
MeshData WithoutHiddenFaces(const MeshData& mesh, MeshRange range);

/// What is left of a range for casting a shadow: no trim that hugs a larger part, no bevels, and one vertex to a
/// corner.
MeshData ShadowCaster(const MeshData& mesh, MeshRange range);
