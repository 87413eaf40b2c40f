/*
 * Moves a bullet in a straight line and resolves what it met on the way. Each frame `OnUpdate`
 * moves it through `MoveBullet`, checks the range, sweeps the step just made through
 * `ColliderCast`, and hands new zombies to `OnTargetReached`, or ends the flight at an obstacle.
 * Subclasses replace these steps and keep the loop. Bullets are reused, so `Setup` must reset
 * whatever a flight changes, such as the damage, the speed and the list of zombies already hit.
 */
#include "combat/projectiles/physic_bullet.h"

#include "combat/effects/return_to_pool.h"
#include "combat/h_math_utils.h"
#include "combat/layer_helper.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/ragdoll.h"
#include "combat/zombies/zombie_info.h"
#include "core/pools/master_pool.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/physics/collider.h"

REGISTER_COMPONENT(PhysicBullet);
REGISTER_COMPONENT(LightArcBullet);

namespace {

constexpr int kImpactPoolSize = 8;
constexpr float kArcHalfHeight = 5;
constexpr float kArcSoundInterval = 0.1f;

} // namespace

void PhysicBullet::Setup(const ZombiePtr& target, const BulletInfo& bulletInfo) {
    // The height difference is dropped, so the bullet flies level at the height where it was
    // spawned.
    Setup(HMathUtils::FastNormalized(Math::Flat(target->Position() - Position())), bulletInfo);
}

void PhysicBullet::Setup(Vec3 direction, const BulletInfo& bulletInfo) {
    m_bulletInfo = bulletInfo;
    m_knockbackForce = bulletInfo.KnockbackForce;
    m_spawnPos = Position();
    m_direction = Math::Normalized(direction);
    m_damage = bulletInfo.Damage;
    m_remainingPenetration = bulletInfo.Penetration;
    m_hitZombies.clear();
    // Starts from the authored speed and not from `m_speed`, or the factors of successive flights
    // would multiply. An authored 20 with a factor of 1.5 gives 30 every time.
    m_speed = m_originalSpeed * (bulletInfo.SpeedFactor > 0 ? bulletInfo.SpeedFactor : 1);
}

void PhysicBullet::Describe(Fields& fields) {
    fields.Optional("m_speed", m_speed);
    fields.Optional("m_maxDistance", m_maxDistance);
    fields.Optional("m_bulletHitMask", m_bulletHitMask);
    fields.Optional("m_hitRadius", m_hitRadius);
    fields.Optional("m_damageReductionFactor", m_damageReductionFactor);
    fields.Optional("m_impactFX", m_impactFX);
}

void PhysicBullet::OnCreate() {
    // `m_speed` is both the authored field and the running speed, so the authored value is set
    // aside before any flight changes it.
    m_originalSpeed = m_speed;
    m_sqrMaxDistance = m_maxDistance * m_maxDistance;
    m_hitZombies.reserve(m_raycastHits.size());
    if (m_impactFX)
        MasterPool::RegisterObject(m_impactFX, true, kImpactPoolSize);
}

void PhysicBullet::OnUpdate() {
    Vec3 prevPosition;
    Vec3 addedTrajectory;
    m_currentPosition = MoveBullet(prevPosition, addedTrajectory);
    // The step that passes the range ends the flight before the sweep, so nothing on that last
    // step is hit.
    if (Math::SqrLength(m_currentPosition - m_spawnPos) > m_sqrMaxDistance)
        return OnMaxDistanceReached();

    // Sweeps from the previous position over the whole step, so a fast bullet cannot jump over a
    // thin target between two frames.
    const int count = ColliderCast(prevPosition, addedTrajectory);
    for (const CastHit& hit : std::span(m_raycastHits).first(count)) {
        const bool onZombieLayer = LayerHelper::IsZombieLayer(hit.collider->Layer());
        const ZombiePtr zombie = onZombieLayer ? Shortcuts::Get<CrowdController>()->Find(*hit.collider) : nullptr;
        // A collider on the zombie layer for which no zombie is found also counts as an obstacle.
        if (!zombie) {
            // It can only have started in there: the gun of a player with his shoulder to a wall pokes into it.
            if (hit.distance <= 0)
                continue;
            ShowImpact(prevPosition + m_direction * hit.distance);
            return OnObstacleReached();
        }
        // The list lasts for the whole flight, since the sweeps of later frames can meet the same
        // zombie again. A repeat costs neither penetration nor damage.
        if (std::ranges::find(m_hitZombies, zombie) != m_hitZombies.end())
            continue;
        m_hitZombies.push_back(zombie);
        // On false the bullet has already gone back to the pool, so the loop must stop here.
        if (!OnTargetReached(*zombie))
            return;
        // With a factor of 0.5, a bullet of 100 damage deals 100, 50 and 25 in turn.
        m_damage *= m_damageReductionFactor;
    }
}

int PhysicBullet::ColliderCast(Vec3 prevPosition, Vec3 addedTrajectory) {
    return Physics::SphereCast(prevPosition, m_hitRadius, m_direction, glm::length(addedTrajectory), m_raycastHits,
                               m_bulletHitMask, Triggers::Ignore);
}

Vec3 PhysicBullet::MoveBullet(Vec3& prevPosition, Vec3& addedTrajectory) {
    prevPosition = Position();
    addedTrajectory = m_direction * m_speed * Time::Delta();
    Owner().SetPosition(prevPosition + addedTrajectory);
    return prevPosition + addedTrajectory;
}

bool PhysicBullet::OnTargetReached(ZombieInfo& zombie) {
    // A penetration of 3 passes two zombies and stops at the third; 0 drops to -1 and stops at the
    // first. A zombie already dead uses one up as well, though it takes no damage.
    const bool fliesOn = --m_remainingPenetration > 0;
    if (!fliesOn)
        ReturnBullet();
    if (zombie.IsDead())
        return fliesOn;
    zombie.ShotLaunched(m_damage);
    zombie.Hit(m_bulletInfo.Owner);
    zombie.AddKnockbackForce(m_direction, m_knockbackForce);
    if (zombie.IsDead())
        ZombieDeath(zombie);
    return fliesOn;
}

void PhysicBullet::ZombieDeath(ZombieInfo& zombie) {
    Ragdoll::Spawn(zombie)->ApplyImpulse(m_direction * kRagdollImpulse);
}

void PhysicBullet::ShowImpact(Vec3 position) const {
    if (m_impactFX)
        PlayPooledEffect(m_impactFX, position);
}

void LightArcBullet::Describe(Fields& fields) {
    PhysicBullet::Describe(fields);
    fields.Optional("m_arcHitSound", m_arcHitSound);
}

void LightArcBullet::OnUpdate() {
    m_hitSoundCooldown -= Time::Delta();
    PhysicBullet::OnUpdate();
}

int LightArcBullet::ColliderCast(Vec3 prevPosition, Vec3 addedTrajectory) {
    // Relies on `m_currentPosition`, which `OnUpdate` has set to the end of this step before the
    // cast.
    m_currentHitCenter = (prevPosition + m_currentPosition) * 0.5f;
    // These are half sizes, so the box is 10 high and reaches `m_hitRadius` to each side.
    m_currentHitHalfExtent = {m_hitRadius, kArcHalfHeight, glm::distance(prevPosition, m_currentPosition)};
    return Physics::BoxCast(m_currentHitCenter, m_currentHitHalfExtent, Math::LookRotation(Owner().Forward()),
                            m_direction, glm::length(addedTrajectory), m_raycastHits, m_bulletHitMask,
                            Triggers::Ignore);
}

bool LightArcBullet::OnTargetReached(ZombieInfo& zombie) {
    // A row of zombies struck in one frame sounds once: the first hit sets the cooldown, and only
    // `OnUpdate` runs it down.
    if (m_hitSoundCooldown < 0) {
        Audio::PlayAt(m_arcHitSound, zombie.Position());
        m_hitSoundCooldown = kArcSoundInterval;
    }
    return PhysicBullet::OnTargetReached(zombie);
}

void LightArcBullet::ZombieDeath(ZombieInfo& zombie) {
    Ragdoll::Spawn(zombie, Ragdoll::RagdollMaterial::LIGHTSABER)->ApplyImpulse(m_direction * kRagdollImpulse);
}
