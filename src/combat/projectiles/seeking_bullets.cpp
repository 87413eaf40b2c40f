/*
 * Flies projectiles to a zombie's current position frame by frame and lands the hit on arrival,
 * with no collision test on the way. Setup announces the damage with ShotLaunched, and the
 * matching Hit, which carries no amount, follows when the projectile gets there. OnUpdate drives
 * the flight through the shared FlyToward, whose last direction Strike uses for the knockback. A
 * target that has died in the meantime is not hit, but the projectile still completes its course.
 * Setup has to run before a homing bullet or a hammer is updated, because both dereference their
 * target unchecked.
 */
#include "combat/projectiles/seeking_bullets.h"

#include "combat/effects/return_to_pool.h"
#include "combat/weapons/weapon_level_visual_handler.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_shake.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(HomingBullet);
REGISTER_COMPONENT(ShurikenBullet);
REGISTER_COMPONENT(ThunderHammerBullet);

namespace {

using NearbyColliders = std::array<Ref<Collider>, 10>;

constexpr float kArrivalDistance = 0.01f;
constexpr float kRagdollImpulse = 10;
constexpr float kHomingHeight = 1.5f;
constexpr float kShurikenSpin = 720; ///< Degrees a second.
constexpr float kHammerTrauma = 0.3f;
constexpr float kBoltImpulse = 5;
constexpr float kBoltHeight = 0.01f;

} // namespace

void SeekingBullet::Setup(Vec3 /*direction*/, const BulletInfo& /*bulletInfo*/) {
    throw std::logic_error("A seeking projectile cannot be fired along a direction");
}

void SeekingBullet::Describe(Fields& fields) {
    fields.Optional("m_speed", m_speed);
}

// The step is capped at the distance left, so a fast projectile stops on the point instead of
// passing it. At speed 10 and a frame of 0.02 s the step is 0.2; from 0.15 away it becomes 0.15,
// nothing remains and the projectile has arrived. The floor of 0.001 keeps the division defined
// when it is already there.
bool SeekingBullet::FlyToward(Vec3 point) {
    const Vec3 offset = point - Position();
    const float distance = std::max(glm::length(offset), 0.001f);
    const float step = std::min(m_speed * Time::Delta(), distance);
    m_flightDirection = offset / distance;
    Owner().SetPosition(Position() + m_flightDirection * step);
    return distance - step < kArrivalDistance;
}

// Keeps the projectile at its own height, so arrival depends on the horizontal distance alone.
bool SeekingBullet::FlyLevelToward(const ZombieInfo& target) {
    return FlyToward(Math::WithY(target.Position(), Position().y));
}

void SeekingBullet::Strike(ZombieInfo& target, Ragdoll::RagdollMaterial material) const {
    target.Hit(m_bulletInfo.Owner);
    // Asked after the hit, because the hit decides whether there is a body to throw or a living
    // zombie to push.
    if (target.IsDead())
        Ragdoll::Spawn(target, material)->ApplyImpulse(Owner().Forward() * kRagdollImpulse);
    else
        target.AddKnockbackForce(m_flightDirection, m_bulletInfo.KnockbackForce);
}

void HomingBullet::Setup(const ZombiePtr& target, const BulletInfo& bulletInfo) {
    m_bulletInfo = bulletInfo;
    m_target = target;
    // Needs m_target, which AimPoint reads. The bullet turns only here, so a ragdoll is thrown
    // along the heading at launch, while knockback follows the last step of the flight.
    Owner().LookAt(AimPoint());
    target->ShotLaunched(bulletInfo.Damage);
}

void HomingBullet::Describe(Fields& fields) {
    SeekingBullet::Describe(fields);
    fields.Optional("m_ragdollMaterial", m_ragdollMaterial);
}

void HomingBullet::OnUpdate() {
    if (!FlyToward(AimPoint()))
        return;
    // Another shot may have killed the zombie during the flight; the bullet then goes back without
    // stunning or hitting.
    if (!m_target->IsDead()) {
        m_target->Stun(m_bulletInfo.StunDuration);
        Strike(*m_target, m_ragdollMaterial);
    }
    ReturnBullet();
}

Vec3 HomingBullet::AimPoint() const {
    return m_target->Position() + Math::kUp * kHomingHeight;
}

void ShurikenBullet::Setup(const ZombiePtr& target, const BulletInfo& bulletInfo) {
    m_bulletInfo = bulletInfo;
    m_nextTarget = target;
    m_isShot = true;
    target->ShotLaunched(bulletInfo.Damage);
    // An absolute rotation, which also wipes out whatever spin the object had before.
    Owner().SetRotation(Math::AngleAxis(90, Math::kForward));
}

// A paid pick spends its hit first, even if the last target was dead on arrival. With Hits at 3,
// the picks after the first and second zombies leave 2 and 1, and the one after the third leaves 0
// and ends the flight. A free pick also fails when no hits are left.
bool ShurikenBullet::PickNextTarget(bool isFree) {
    if (!isFree)
        --m_bulletInfo.Hits;
    if (m_bulletInfo.Hits <= 0)
        return false;

    NearbyColliders colliders;
    // The buffer holds ten colliders, so in a denser crowd the nearest is the nearest of those
    // returned.
    const int count = Physics::OverlapSphere(Position(), m_nextTargetRadius, colliders, m_zombieLayerMask);
    ZombiePtr nearest;
    float nearestSqrDistance = Math::kInfinity;
    for (const Ref<Collider>& collider : std::span(colliders).first(count)) {
        const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->Find(*collider);
        const float sqrDistance = Math::SqrLength(collider->Position() - Position());
        // Only the zombie just visited is ruled out, so the blade may return to an earlier one.
        // Squared distances give the same order as real ones.
        if (zombie && zombie != m_nextTarget && sqrDistance < nearestSqrDistance) {
            nearest = zombie;
            nearestSqrDistance = sqrDistance;
        }
    }
    if (!nearest)
        return false;
    m_nextTarget = nearest;
    // Each bounce is a new launch and announces its damage just as Setup does; the Hit follows on
    // arrival.
    m_nextTarget->ShotLaunched(m_bulletInfo.Damage);
    return true;
}

void ShurikenBullet::Describe(Fields& fields) {
    SeekingBullet::Describe(fields);
    fields.Required("m_zombieLayerMask", m_zombieLayerMask);
    fields.Optional("m_hitSound", m_hitSound);
    fields.Required("m_nextTargetRadius", m_nextTargetRadius);
}

void ShurikenBullet::OnUpdate() {
    if (!m_isShot)
        return;
    Owner().Rotate(Math::kRight * kShurikenSpin * Time::Delta());
    if (!FlyLevelToward(*m_nextTarget))
        return;
    if (!m_nextTarget->IsDead()) {
        Strike(*m_nextTarget, Ragdoll::RagdollMaterial::DEFAULT);
        Audio::PlayAt(m_hitSound, Position());
    }
    if (!PickNextTarget(false))
        ReturnBullet();
}

void ThunderHammerBullet::Setup(const ZombiePtr& target, const BulletInfo& bulletInfo) {
    m_bulletInfo = bulletInfo;
    // Undoes what Land did at the end of an earlier flight. The renderer must have been fetched by
    // OnEnable before this.
    m_renderer->SetEnabled(true);
    m_target = target;
    m_hasHit = false;
    target->ShotLaunched(bulletInfo.Damage);
    Owner().SetForward(Math::Flat(target->Position() - Position()));
}

void ThunderHammerBullet::Describe(Fields& fields) {
    SeekingBullet::Describe(fields);
    fields.Required("m_zombieLayerMask", m_zombieLayerMask);
    fields.Optional("m_hitSound", m_hitSound);
    fields.Optional("m_boltSound", m_boltSound);
    fields.Required("m_boltsRadius", m_boltsRadius);
    fields.Optional("m_boltsDamageFactor", m_boltsDamageFactor);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
    fields.Required("m_cameraShakeProfile", m_cameraShakeProfile);
    fields.Required("m_weaponLevelVisualHandler", m_weaponLevelVisualHandler);
}

void ThunderHammerBullet::OnUpdate() {
    if (m_hasHit)
        return;
    AnimateHammerLightning(*m_renderer);
    Owner().Rotate(Math::kRight * m_rotationSpeed * Time::Delta());
    if (FlyLevelToward(*m_target))
        Land();
}

// Runs at every enabling, so the hammer animates and hides the model of the weapon level that is
// current then.
void ThunderHammerBullet::GetWeaponData() {
    m_renderer = m_weaponLevelVisualHandler->GetCurrentWeaponTransform()->GetComponent<Renderer>();
}

void ThunderHammerBullet::Land() {
    if (!m_target->IsDead())
        Strike(*m_target, Ragdoll::RagdollMaterial::LIGHTNING);
    // Stops the flight in OnUpdate while the bolts fall. Only the renderer is switched off; the
    // object itself is returned at the end of StruckBolts.
    m_hasHit = true;
    m_renderer->SetEnabled(false);
    m_cameraShakeProfile->AddTrauma(kHammerTrauma);
    Audio::PlayAt(m_hitSound, Position());
    PlayPooledEffect(Shortcuts::Get<MasterPoolReference>()->ThunderHammerHitFX, Position());
    StartRoutine(StruckBolts());
}

Routine ThunderHammerBullet::StruckBolts() {
    NearbyColliders colliders;
    const int count = Physics::OverlapSphere(Position(), m_boltsRadius, colliders, m_zombieLayerMask);
    // Records, not colliders, are kept through the pauses: a dead zombie's object may be a new one far away by then.
    std::array<ZombiePtr, colliders.size()> zombies;
    for (int i = 0; i < count; ++i)
        zombies[i] = Shortcuts::Get<CrowdController>()->Find(*colliders[i]);

    // Hits limits the bolts alone, since the hammer's own blow does not use one up. Each pass
    // handles one slot of the list made at landing.
    for (int i = 0; i < count && m_bulletInfo.Hits > 0; ++i) {
        if (const ZombiePtr& zombie = zombies[i]; zombie && !zombie->IsDespawned()) {
            // The main target has had its blow, and a zombie that is dead or about to die needs no
            // bolt. Skipping one takes no pause, whereas an empty or despawned slot still does.
            if (zombie == m_target || zombie->IsDead() || zombie->WillDie())
                continue;
            // Parity goes by slot, not by bolts struck: bolts for slots 1 and 3 are both silent.
            StrikeBolt(*zombie, i % 2 == 0);
        }
        co_await Seconds(Random::Range(0.1f, 0.2f));
    }
    ReturnBullet();
}

void ThunderHammerBullet::StrikeBolt(ZombieInfo& zombie, bool withSound) {
    --m_bulletInfo.Hits;
    const Vec3 ground = Math::WithY(zombie.Position(), kBoltHeight);
    PlayPooledEffect(Shortcuts::Get<MasterPoolReference>()->ThunderHammerBoltFX, ground);
    if (withSound)
        Audio::PlayAt(m_boltSound, ground);
    // A bolt has no flight, so its damage is announced and landed in one go. With a damage of 50
    // and a factor of 0.5 it deals 25.
    zombie.ShotLaunched(m_bulletInfo.Damage * m_boltsDamageFactor);
    zombie.Hit(m_bulletInfo.Owner);
    if (zombie.IsDead())
        Ragdoll::Spawn(zombie, Ragdoll::RagdollMaterial::LIGHTNING)->ApplyImpulse(Math::kUp * kBoltImpulse);
}

void AnimateHammerLightning(const Renderer& hammer) {
    static const ShaderProperty kUnscaledTimeProperty("UnscaledTime");
    // The shader gets its time from here, so this has to be called every frame for the lightning
    // to move. It sits in the second material slot, which the model must have.
    hammer.GetMaterial(1)->SetFloat(kUnscaledTimeProperty, static_cast<float>(Time::UnscaledNow()));
}
