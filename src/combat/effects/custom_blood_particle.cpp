#include "combat/effects/custom_blood_particle.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "world/game_logic.h"

REGISTER_COMPONENT(CustomBloodParticle);

namespace {

bool IsSame(Color a, Color b) {
    return Math::SqrLength((a - b).ToVec4()) < 9.9999994e-11f;
}

} // namespace

void CustomBloodParticle::Describe(Fields& fields) {
    fields.Required("m_particles", m_particles);
    fields.Required("m_mainParticleSystem", m_mainParticleSystem);
    fields.Optional("m_fallBackColor", m_fallBackColor);
}

void CustomBloodParticle::OnCreate() {
    const Ref<GameLogic> game = Shortcuts::Get<GameLogic>();
    m_isBloodBanRegion = game && game->IsBloodBanRegion();
}

void CustomBloodParticle::SetParticleColorAndPlay(Color color) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (m_isBloodBanRegion &&
        (IsSame(color, parameters.BossZombieColor) || IsSame(color, parameters.BossSpitterZombieColor)))
        color = m_fallBackColor;
    for (const auto& particles : m_particles)
        particles->SetStartColor(color);
    m_mainParticleSystem->Play();
}
