#pragma once

#include "core/fwd.h"
#include "engine/animation/tween.h"
#include "engine/audio/sound_name.h"
#include "engine/physics/layers.h"
#include "engine/scene/component.h"

#include <array>

class IZombieKiller;
class ParticleSystem;
class Renderer;
class Rigidbody;
struct Explosion;

/// What the player lets loose with a powerup: it travels to a point of the floor, goes off there and destroys itself.
class PowerupEffect : public Component {
protected:
    void Describe(Fields& fields) override;

    /// From where it is, in an arc of about that height.
    Tween Throw(Vec3 targetPoint, float pathDuration, float projectileHeight);
    /// Nose first in a straight line, with its trails on for the way.
    Routine Fall(Vec3 from, Vec3 to, float seconds, SoundName sound, Ref<ParticleSystem> trails);
    /// A blast from the sky. It takes at least a third of any zombie's health, for the player.
    static void Smite(const Explosion& explosion, float damage);
    /// Shows it, and shakes the camera fully wherever the player is.
    void ShowImpact(const Explosion& explosion, float effectScale, const SoundName& sound) const;

    Ease m_easeType = Ease::Linear;
    SoundName m_throwSound;
    LayerMask m_zombieLayerMask;
    Ref<CameraShakeProfile> m_shakeProfile;
};

/// Marks a spot, and a second later drops a series of missiles around it.
class AirStrike : public PowerupEffect {
public:
    void Setup(Vec3 targetPoint, float pathDuration, float projectileHeight);

private:
    void Describe(Fields& fields) override;
    Routine StrikeRoutine();

    SoundName m_explosionSound;
    SoundName m_missileSound;
    SoundName m_airStrikeStartSound;
    Ref<ParticleSystem> m_GroundTargetFX; ///< A template, one metre in radius.
    Ref<Object> m_missile;
    Ref<ParticleSystem> m_missileTrails;
    float m_damageOutput = 0;

    int m_totalStrikes = 5;
    int m_currentStrikes = 0;
    float m_strikeRadius = 5;    ///< Of the mark; the missiles land a third as far from its middle.
    float m_explosionRadius = 0; ///< Twice the reach of a blast.
    float m_explosionVFXRadius = 0;
    Vec3 m_initialTarget{0};
    float m_initialDuration = 0; ///< Of one missile's fall.
    float m_initialHeight = 0;
};

/// One meteor of the shower. It lands on a circle round where the player stood as it set out.
class MeteorShower : public PowerupEffect {
public:
    void Setup(const Ref<Object>& playerTransform, float pathDuration);

private:
    void Describe(Fields& fields) override;
    Routine MeteorRoutine();

    float m_strikeRadius = 10;   ///< Three times the radius of that circle.
    float m_explosionRadius = 1; ///< Twice the reach of the blast.
    SoundName m_meteorImpactSound;
    SoundName m_meteorSound;
    SoundName m_showerStartSound;
    Ref<Renderer> m_mesh;
    Ref<ParticleSystem> m_meteorTrails;
    float m_damageOutput = 0;

    Ref<Object> m_initialTarget;
    float m_initialDuration = 0;
    float m_initialHeight = 0;
    float m_offset = 0; ///< How far to the right it sets out.
};

/// Arms as it touches the ground, and lies until a zombie comes near or the level is over.
class Mine : public PowerupEffect {
public:
    void Setup(Vec3 targetPoint, float pathDuration, const Ref<IZombieKiller>& owner, float projectileHeight);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnContactBegin(const Contact& contact) override;

    void LieFlat();
    Routine DetectionRoutine();
    /// The bang without the damage.
    void FakeExplode();

    Ref<Collider> m_meshCollider;
    LayerMask m_groundLayerMask;
    SoundName m_explosionSound;
    SoundName m_armSound;
    float m_damageFactor = 1; ///< Times the level's base health.

    Ref<Rigidbody> m_rigidBody;
    float m_zombieDetectionRadius = 0;
    std::array<Ref<Collider>, 5> m_zombieDetectionColliders;
    float m_explosionRadius = 0;
    Ref<IZombieKiller> m_owner;
    float m_damage = 0;
};

/// Stops every zombie around its landing point for a while.
class StunGrenade : public PowerupEffect {
public:
    void Setup(Vec3 targetPoint, float pathDuration, float projectileHeight);

private:
    void Describe(Fields& fields) override;
    void Explode();

    SoundName m_explosionSound;
    float m_explosionRadius = 0;
    float m_stunDuration = 0;
};
