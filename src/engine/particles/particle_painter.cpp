#include "engine/particles/particle_painter.h"

#include "engine/render/draw_context.h"
#include "engine/render/material.h"

namespace {

/// A particle as it is to be seen now, in world space.
struct Appearance {
    Vec3 centre;
    float size;
    Vec4 color;
    float erosion;
};

Appearance AppearanceOf(const Particle& particle, const ParticleEmitter& emitter, const Mat4& toWorld) {
    const float age = particle.Age();
    Vec4 color = (particle.color * emitter.ramp.Evaluate(age)).ToVec4();
    color.a *= emitter.fade.At(age, 1);
    return {toWorld * Vec4(particle.position, 1),
            particle.size * emitter.grow.At(age, 1) * glm::length(Vec3(toWorld[0])), color, emitter.erode.At(age, 0)};
}

Quat TumbleOf(const Particle& particle) {
    return Math::AngleAxis(particle.rotation + 360 * particle.variation, particle.axis);
}

/// Builds the quads of one emitter.
class QuadBuilder {
public:
    QuadBuilder(std::vector<StreamVertex>& vertices, const ParticleEmitter& emitter, Rect cell, const Mat4& viewer,
                const Mat4& toWorld)
        : m_vertices(vertices), m_emitter(emitter), m_cell(cell), m_viewer(viewer), m_toWorld(toWorld) {}

    void AddFlat(const Particle& particle, const Appearance& look) {
        const auto [right, up] = AxesOf(particle);
        Vec2 half = 0.5f * look.size * Vec2(1, m_emitter.aspect);
        half.y += 0.5f * m_emitter.stretch * glm::length(m_toWorld * particle.velocity);
        if (m_emitter.flutter > 0)
            half.y *= std::cos(2 * Math::kPi * (particle.remainingLifetime * m_emitter.flutter + particle.variation));
        const Vec3 centre = m_emitter.facing == ParticleFacing::Upright ? look.centre + up * half.y : look.centre;
        // A picture that stands for a round thing is tested for depth at that thing's front, or the floor would cut it.
        const float bulge = m_emitter.facing == ParticleFacing::Floor ? 0 : half.x;
        AddQuad(centre, right * half.x, up * half.y, m_cell, look.color,
                {m_emitter.iconCode ? 1 : 0, look.erosion, m_emitter.glow, bulge});
    }

    /// The three faces that the viewer can see, shaded as if lit from above.
    void AddCube(const Particle& particle, const Appearance& look) {
        static const Vec3 kToLight = glm::normalize(Vec3(-0.4f, 1, -0.5f));
        const glm::mat3 axes = glm::mat3_cast(TumbleOf(particle));
        const Vec3 half = 0.5f * look.size * Vec3(1, m_emitter.aspect, 1);
        for (int face = 0; face < 3; ++face) {
            const Vec3 normal = axes[face] * -Math::Sign(glm::dot(axes[face], m_viewer[2]));
            const int across = (face + 1) % 3;
            const int along = (face + 2) % 3;
            const float light = 0.8f + 0.25f * glm::dot(normal, kToLight);
            AddQuad(look.centre + normal * half[face], axes[across] * half[across], axes[along] * half[along],
                    {m_cell.Centre(), m_cell.Centre()}, look.color * Vec4(Vec3(light), 1), {0, 0, m_emitter.glow, 0});
        }
    }

private:
    /// The picture's right and up.
    std::pair<Vec3, Vec3> AxesOf(const Particle& particle) const {
        Vec3 right = m_viewer[0];
        Vec3 up = m_viewer[1];
        switch (m_emitter.facing) {
        case ParticleFacing::Camera:
            break;
        case ParticleFacing::Velocity:
            if (const Vec3 across = Math::Normalized(glm::cross(m_toWorld * particle.velocity, m_viewer[2]));
                across != Vec3(0))
                return {across, glm::cross(m_viewer[2], across)};
            break;
        case ParticleFacing::Floor: {
            const glm::mat3 surface = m_toWorld * glm::mat3_cast(Math::FromToRotation(Math::kUp, particle.axis));
            right = Math::Normalized(surface[0]);
            up = Math::Normalized(surface[2]);
            break;
        }
        case ParticleFacing::Upright:
            return {particle.variation < 0.5f ? right : -right, Math::kUp};
        }
        const float sine = std::sin(particle.rotation * Math::kDegToRad);
        const float cosine = std::cos(particle.rotation * Math::kDegToRad);
        return {right * cosine - up * sine, up * cosine + right * sine};
    }

    void AddQuad(Vec3 centre, Vec3 right, Vec3 up, Rect uv, Vec4 color, Vec4 style) {
        m_vertices.push_back({centre - right - up, uv.min, color, style});
        m_vertices.push_back({centre - right + up, {uv.min.x, uv.max.y}, color, style});
        m_vertices.push_back({centre + right + up, uv.max, color, style});
        m_vertices.push_back({centre + right - up, {uv.max.x, uv.min.y}, color, style});
    }

    std::vector<StreamVertex>& m_vertices;
    const ParticleEmitter& m_emitter;
    Rect m_cell;
    glm::mat3 m_viewer;
    glm::mat3 m_toWorld;
};

void PaintModels(DrawContext& context, const ParticleStream& stream, const Material& material, const Mat4& toWorld) {
    static const ShaderProperty kColor("_Color");
    const ParticleEmitter& emitter = *stream.emitter;
    MaterialValues values;
    for (const Particle& particle : stream.particles) {
        const Appearance look = AppearanceOf(particle, emitter, toWorld);
        values.SetVector(kColor, look.color);
        context.DrawModel({*emitter.model, material, &values,
                           Math::Compose(look.centre, TumbleOf(particle), look.size * Vec3(1, emitter.aspect, 1))});
    }
}

} // namespace

ParticlePainter::ParticlePainter()
    : m_material(Assets::Load<Material>("particles")), m_modelMaterial(Assets::Load<Material>("particle_models")) {
    m_material->SetMainTexture(m_atlas.GetTexture());
}

void ParticlePainter::Paint(DrawContext& context, const Material& material, std::span<const ParticleStream> streams,
                            const Mat4& toWorld) {
    m_vertices.clear();
    for (const ParticleStream& stream : streams) {
        const ParticleEmitter& emitter = *stream.emitter;
        if (stream.particles.empty())
            continue;
        if (emitter.model) {
            PaintModels(context, stream, *m_modelMaterial, toWorld);
            continue;
        }
        QuadBuilder quads(m_vertices, emitter, m_atlas.CellOf(emitter), context.ViewerToWorld(), toWorld);
        for (const Particle& particle : stream.particles) {
            const Appearance look = AppearanceOf(particle, emitter, toWorld);
            emitter.IsSolid() ? quads.AddCube(particle, look) : quads.AddFlat(particle, look);
        }
    }
    if (!m_vertices.empty())
        context.DrawQuads(material, nullptr, m_vertices);
}
