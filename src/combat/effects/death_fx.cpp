#include "combat/effects/death_fx.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(DeathFX);

namespace {

/// Drops land on the plane of the floors; rugs and pads lie a little above it.
constexpr float kSplatterLift = 0.04f;

} // namespace

void DeathFX::Describe(Fields& fields) {
    fields.Required("m_deathFX", m_deathFX);
    fields.Required("m_splatterFX", m_splatterFX);
    fields.Required("m_deathCloudFX", m_deathCloudFX);
}

void DeathFX::OnStart() {
    AllDeathFX.emplace_back(this);
    m_deathFX->OnCollision.Add(this, &DeathFX::OnParticleCollision);
    if (const auto worlds = Shortcuts::Get<WorldManager>())
        worlds->OnLoadNewWorld.Add(this, &DeathFX::OnLoadNewWorld);
}

void DeathFX::Play(Color color, float scale, int burstCycles, float velocityLimit) {
    m_deathFX->SetStartColor(color);
    m_deathFX->Owner().SetLocalScale(scale);
    m_deathFX->SetBurstCycles(burstCycles);
    m_deathFX->SetSpeedLimit(velocityLimit);
    m_deathCloudFX->SetStartColor(color);
    // The cloud is below the burst, and plays with it.
    m_deathFX->Play();
}

void DeathFX::Clear() {
    m_deathFX->Clear();
    m_splatterFX->Clear();
}

void DeathFX::OnParticleCollision(std::span<const ParticleCollision> collisions) {
    for (const ParticleCollision& hit : collisions) {
        m_splatterFX->Emit({.position = m_splatterFX->ToParticleSpace(hit.point + hit.normal * kSplatterLift),
                            .normal = hit.normal,
                            .rotation = {}, // The emitter's own, which is random.
                            .color = m_deathFX->StartColor()});
    }
}
