#pragma once

// Small components that effects and props are put together from.

#include "engine/audio/audio.h"
#include "engine/scene/component.h"

class ParticleSystem;
class Renderer;

/// The plane that effects bounce on. One to a scene.
class ParticleFloor : public Component {
public:
    Ref<Object> CachedTransform() const { return Owner(); }

private:
    void OnCreate() override;
};

/// Makes a particle system collide with the `ParticleFloor`.
class ParticleCollisionOnFloor : public Component {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Ref<ParticleSystem> m_particleSystem;
};

/// Keeps its object where the player is.
class FollowPlayer : public Component {
private:
    void OnUpdate() override;
};

/// The rotor of a helicopter that passes through: heard for three seconds, then fading.
class HelicopterSound : public Component {
public:
    void Play();

private:
    void Describe(Fields& fields) override;
    void OnStart() override { Play(); }
    void OnDestroy() override;

    SoundName m_sound;
    SoundHandle m_playSoundResult;
};

/// The fade settings of a digger's hole. Nothing acts on them: the hole's own clip closes it.
class DiggerHoleFade : public Component {
private:
    void Describe(Fields& fields) override;

    Ref<Renderer> m_meshToFade;
    float m_fadeStartTime = 0;
    float m_fadeDuration = 0;
};
