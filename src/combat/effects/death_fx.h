#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

class ParticleSystem;
struct ParticleCollision;

/// The burst of a dying zombie. Each drop leaves a splatter where it lands.
class DeathFX : public Component {
public:
    /// Every instance that has started.
    static inline std::vector<Ref<DeathFX>> AllDeathFX;
    static void ResetData() { AllDeathFX.clear(); }

    void Play(Color color, float scale, int burstCycles, float velocityLimit);
    /// Removes the drops and the splatters.
    void Clear();
    void OnLoadNewWorld() { Clear(); }
    void OnLevelUnload() { Clear(); }

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnParticleCollision(std::span<const ParticleCollision> collisions);

    Ref<ParticleSystem> m_deathFX;
    Ref<ParticleSystem> m_splatterFX;
    Ref<ParticleSystem> m_deathCloudFX;
};
