/*
 * Turns a bullet into a carrier for an `Explosion`, with three ways to reach the moment of
 * `Explode`. The rocket keeps the base class's sweep and explodes where that would end its flight.
 * The grenade is moved by its rigidbody and waits for contacts and a timer, and the salvo rocket
 * follows a tween and explodes when it completes. Each `Setup` fills in the damage, knockback and
 * radius that `Explode` reads, so it must come first.
 */
#include "combat/projectiles/rocket_bullet.h"

#include "combat/layer_helper.h"
#include "combat/projectiles/curved_path.h"
#include "combat/projectiles/explosion.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_shake.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigidbody.h"

REGISTER_COMPONENT(RocketBullet);
REGISTER_COMPONENT(GrenadeBullet);
REGISTER_COMPONENT(QuadRocketBullet);

namespace {

constexpr float kLaunchSpeedShare = 0.3f;
constexpr float kAcceleration = 1.4f; ///< Times its speed, each second.
constexpr float kSalvoFlightSeconds = 0.5f;

} // namespace

void RocketBullet::Setup(Vec3 direction, const BulletInfo& info, float explosionRadius) {
    PhysicBullet::Setup(direction, info);
    m_explosionRadius = explosionRadius;
    // Must follow the base `Setup`, whose speed it replaces, so the record's `SpeedFactor` has no
    // effect here. A top speed of 20 starts at 6.
    m_speed = m_maxSpeed * kLaunchSpeedShare;
}

void RocketBullet::Explode() {
    // Built before `ReturnBullet`, so that it takes the position while the rocket is still in
    // flight.
    const Explosion explosion(Position(), m_explosionRadius, m_zombieLayerMask);
    ReturnBullet();
    explosion.HitZombies(m_bulletInfo.Owner, m_damage, m_knockbackForce);
    explosion.Show(Shortcuts::Get<MasterPoolReference>()->RocketExplosionFX, m_explosionRadius * m_effectScale);
    Audio::PlayAt(m_explosionSound, explosion.centre);
    explosion.Rumble(m_shakeProfile);
}

void RocketBullet::Describe(Fields& fields) {
    PhysicBullet::Describe(fields);
    fields.Required("m_zombieLayerMask", m_zombieLayerMask);
    fields.Optional("m_effectScale", m_effectScale);
    fields.Optional("m_explosionSound", m_explosionSound);
    fields.Optional("m_shakeProfile", m_shakeProfile);
}

void RocketBullet::OnCreate() {
    PhysicBullet::OnCreate();
    m_maxSpeed = m_speed;
}

void RocketBullet::OnUpdate() {
    PhysicBullet::OnUpdate();
    // Growth is in proportion to the current speed: at 6, a frame of 0.02 seconds adds 0.168. A
    // step may pass the top speed slightly, and the next frame sets it back.
    m_speed = m_speed < m_maxSpeed ? m_speed + m_speed * kAcceleration * Time::Delta() : m_maxSpeed;
}

bool RocketBullet::OnTargetReached(ZombieInfo& /*zombie*/) {
    // The zombie that was struck gets no damage of its own, only that of the blast. The false
    // keeps the base loop from going on with a spent rocket.
    Explode();
    return false;
}

void GrenadeBullet::Setup(const ZombiePtr& target, Vec3 direction, const BulletInfo& info, float explosionRadius) {
    RocketBullet::Setup(direction, info, explosionRadius);
    m_isArmed = false;
    // With a force of 2, a target 5 metres away gives a start speed of 10; a distance-independent
    // grenade leaves at 2.
    const float reach = m_isDistanceIndependent ? 1 : glm::distance(Position(), target->Position());
    // A reused body may still carry the speed of its last flight, and the launch below adds to
    // what is there.
    m_rigidbody->SetVelocity(Vec3(0));
    m_rigidbody->AddForce(direction * m_propulsionForce * reach, ForceMode::VelocityChange);
}

void GrenadeBullet::Describe(Fields& fields) {
    RocketBullet::Describe(fields);
    fields.Optional("m_armDuration", m_armDuration);
    fields.Required("m_propulsionForce", m_propulsionForce);
    fields.Optional("m_isDistanceIndependent", m_isDistanceIndependent);
    fields.Optional("m_bounceSound", m_bounceSound);
}

void GrenadeBullet::OnCreate() {
    RocketBullet::OnCreate();
    m_rigidbody = GetComponent<Rigidbody>();
}

void GrenadeBullet::OnUpdate() {
    // The base update is not called, so neither the sweep nor the range applies. Until a first
    // contact arms it, no timer runs.
    if (!m_isArmed)
        return;
    m_timeBeforeExplode -= Time::Delta();
    if (m_timeBeforeExplode < 0)
        Explode();
}

void GrenadeBullet::OnContactBegin(const Contact& contact) {
    // One step can bring several contacts, and the first may have set it off.
    if (!Owner().IsActive())
        return;
    if (LayerHelper::IsZombieLayer(contact.other->Layer()))
        return Explode();
    // Only the first touch arms it and plays the sound; later bounces do not restart the timer.
    if (!std::exchange(m_isArmed, true)) {
        m_timeBeforeExplode = m_armDuration;
        Audio::PlayAt(m_bounceSound, contact.point);
    }
}

void QuadRocketBullet::Setup(const BulletInfo& info, float explosionRadius, Vec3 targetPoint) {
    m_bulletInfo = info;
    m_knockbackForce = info.KnockbackForce;
    m_damage = info.Damage;
    m_explosionRadius = explosionRadius;
    // The tween alone moves this rocket, as its `OnUpdate` is empty, and the explosion comes half
    // a second later, when it completes. `OnDisable` kills the tween, so a rocket that is switched
    // off early does not explode afterwards.
    m_flight = FlyCurvedPath(Owner(), targetPoint, Random::Range(3.0f, 4.0f), kSalvoFlightSeconds)
                   .Ease(Ease::InSine)
                   .OnComplete([this] { Explode(); });
}
