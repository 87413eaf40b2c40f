#pragma once

#include "world/traps/trap.h"

class ParticleSystem;

/// A grate that burns for a few seconds, and hurts all that stand on it once a second.
class FireTrap : public Trap {
private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;
    void OnDestroy() override;
    void OnReady() override;
    void OnAboutToActivate() override { SetArmed(false); }
    void ActivateTrap() override;
    void OnCoolingDown() override { PutOut(); }
    float ActivationDelay() const override;
    float BaseCooldownDuration() const override;
    void PutOut();

    Ref<ParticleSystem> m_fireFX;
    float m_damageTimer = 0; ///< Seconds to the next burn.
    RoutineHandle m_burning;
};
