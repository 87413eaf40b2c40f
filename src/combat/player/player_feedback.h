#pragma once

#include "core/fwd.h"
#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "engine/audio/sound_name.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"

class ParticleSystem;
class PlayerController;
class Renderer;

/// What is seen and heard of the player without changing the game: footsteps, the ring under the feet, the jolt of a
/// wound, the fall and the cheer of a victory.
class PlayerFeedback : public Component {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateUpdate() override;

    void Step();
    void FitRing();
    void OnHurt();
    void OnDeath();
    void OnVictory();

    Ref<Renderer> m_ring;
    Color m_hurtColor;
    Ref<ParticleSystem> m_stepFX;
    Ref<ParticleSystem> m_deathFX;
    Ref<CameraShakeProfile> m_hurtShakeProfile;
    SoundName m_stepSound;
    SoundName m_deathSound;
    SoundName m_equipSound;

    Ref<PlayerController> m_player;
    Color m_ringColor;
    Tween m_ringFlash;
    bool m_isRingShown = true;
    int m_lastStep = 0;
};
