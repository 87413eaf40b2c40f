#pragma once

#include "engine/scene/component.h"

class ParticleSystem;

/// Fills the air with an effect during a boss level, or a boss wave of infinite mode.
class BossVFX : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnEnterIngame();
    void OnWaveStart();
    void Show();
    void Hide();

    Ref<ParticleSystem> m_bossVFXTemplate;
    Ref<ParticleSystem> m_instantiatedFX;
};
