#pragma once

#include "engine/particles/particle_atlas.h"
#include "engine/particles/particle_stream.h"
#include "engine/render/draw_types.h"
#include "engine/scene/engine.h"

class DrawContext;
class Material;

/// Turns particles into quads. Every look, icon and cube, glowing or not, uses one material, so all the effects that
/// sort next to each other make one draw call. Only model particles need calls of their own.
class ParticlePainter : public EngineSystem {
public:
    ParticlePainter();

    const Ref<Material>& SharedMaterial() const { return m_material; }
    void Paint(DrawContext& context, const Material& material, std::span<const ParticleStream> streams,
               const Mat4& toWorld);

private:
    ParticleAtlas m_atlas;
    Ref<Material> m_material;
    Ref<Material> m_modelMaterial;
    std::vector<StreamVertex> m_vertices;
};
