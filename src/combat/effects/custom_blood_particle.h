#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

class ParticleSystem;

/// The spray of a hit, in the colour of whoever was hit.
class CustomBloodParticle : public Component {
public:
    void SetParticleColorAndPlay(Color color);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    std::vector<Ref<ParticleSystem>> m_particles;
    Ref<ParticleSystem> m_mainParticleSystem;
    Color m_fallBackColor; ///< Stands in for the bosses' colours where those could pass for blood.
    bool m_isBloodBanRegion = false;
};
