#pragma once

#include "engine/animation/tween.h"
#include "world/traps/trap.h"

class ParticleSystem;
inline namespace QuillLib {
class CameraShakeProfile;
}

/// Spikes that shoot out of the floor for one heavy hit, and toss those that they kill into the air.
class SpikeTrap : public Trap {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnReady() override;
    void OnAboutToActivate() override { SetArmed(false); }
    void ActivateTrap() override;
    void OnCoolingDown() override;
    float ActivationDelay() const override;
    float BaseCooldownDuration() const override;
    void LowerSpikes();

    Ref<CameraShakeProfile> m_cameraShakeProfile;
    Ref<ParticleSystem> m_smokeFX;
    Ref<Object> m_spikes;
    float m_spikeOnWaitTime = 1; ///< Seconds that the spikes stay up.
    Tween m_currentTween;
};
