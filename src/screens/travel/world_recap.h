#pragma once

#include "engine/audio/audio.h"
#include "engine/math/curve.h"
#include "engine/scene/authored_event.h"
#include "ui_framework/views/ui_behaviour.h"

class ParticleSystem;
class Slider;
class Text;

inline namespace QuillLib {
class TranslateTMP;
}

/// One of the recap's figures. It counts up in real time, changing colour, to a rising sound.
class WorldRecapCounter : public UIBehaviour {
public:
    /// Raised when the figure has reached its target.
    AuthoredEvent OnCounted;

    void StartCounter(int target);
    void PlayHitSound() { Audio::Play(m_hitSound); }

private:
    void Describe(Fields& fields) override;
    void OnDisable() override;
    Routine Count(int target);
    void ShowShare(float share, int target);

    Ref<Text> m_counter;
    Ref<Text> m_subTitle;
    Gradient m_colorOverCounter;
    float m_counterDuration = 1;
    float m_delay = 0;
    SoundName m_sound;
    SoundName m_hitSound;
    float m_soundMaxPitch = 2;
    SoundHandle m_playSoundResult;
};

/// The route through the worlds, which fills from its start to the world that the player is flying to.
class WorldRecapMap : public Component {
public:
    void Setup();

private:
    void Describe(Fields& fields) override;
    void OnDisable() override { m_playSoundResult.Stop(); }
    Routine Fill(int percent);
    void ShowPercent(float percent);

    Ref<Slider> m_worldProgresionSlider;
    Ref<TranslateTMP> m_worldProgressionText;
    SoundName m_Sound;
    float m_soundMaxPitch = 1.5f;
    SoundHandle m_playSoundResult;
};

/// The screen between two worlds: the helicopter above the clouds, and what the player did in the world left behind.
class WorldRecap : public Component {
public:
    /// Borrows the helicopter, which the player's controller takes back.
    void Setup(const Ref<Object>& helico);
    void GoToNextWorld();

private:
    void Describe(Fields& fields) override;
    void ShowHelicopter(Object& helico) const;

    Ref<Object> m_helicoAnchor;
    Ref<TranslateTMP> m_worldTMP;
    Ref<ParticleSystem> m_cloudFX;
    Ref<WorldRecapCounter> m_zombieKilledCounter;
    Ref<WorldRecapCounter> m_goldEarnedCounter;
    Ref<WorldRecapCounter> m_gemEarnedCounter;
    Ref<WorldRecapMap> m_worldRecapMap;
    bool m_isWaiting = false; ///< For the player to go on, which can be asked for only once.
};
