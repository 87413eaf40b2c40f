/*
 * Draws an arc between two moving ends, hurts the zombie at the far end once, and spreads to
 * others. `Setup` does the damage at once and starts `SpawnArcs`, which after a short wait sets up
 * sibling arcs with a weakened copy of the record. Each frame `FollowAnchors` refreshes the two
 * end positions and `Stretch` lays the effect between them, so they must run in that order.
 */
#include "combat/projectiles/electric_arc_bullet.h"

#include "combat/effects/return_to_pool.h"
#include "combat/h_math_utils.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

REGISTER_COMPONENT(ElectricArcBullet);

namespace {

constexpr float kForkDelay = 0.1f;

// Lifts low points only: a height of 0.2 becomes 1.5, while 1.8 stays.
Vec3 Raised(Vec3 point) {
    return Math::WithY(point, std::max(point.y, ElectricArcBullet::PreferredHeight));
}

} // namespace

void ElectricArcBullet::Setup(const ZombiePtr& target, const BulletInfo& bulletInfo,
                              const Ref<BulletProvider>& bulletProvider, const ZombiePtr& fromTarget) {
    m_bulletInfo = bulletInfo;
    m_bulletProvider = bulletProvider;
    m_currentTarget = target;
    m_fromTarget = m_startAnchor = fromTarget;
    m_lifeCooldown = m_lifeDuration;
    // Stands in as the start when there is neither a zombie nor a `SpawnTransform` to follow.
    m_prevSpawnPosition = Raised(Position());
    FollowAnchors();
    Audio::PlayAt(m_hitSound, Position());
    PlayPooledEffect(Shortcuts::Get<MasterPoolReference>()->TeslaHitFX, m_prevTargetPosition);
    Stretch();
    // The arc is still shown on a zombie that is dead or already doomed, but it neither hurts it
    // nor forks from it.
    if (target->WillDie() || target->IsDead())
        return;

    target->ShotLaunched(bulletInfo.Damage);
    target->Hit(bulletInfo.Owner);
    // Weakens only this arc's own copy, after its hit, so the loss reaches the forks. With a
    // factor of 0.5, 100 damage here becomes 50 for them and 25 for theirs.
    m_bulletInfo.Damage *= m_damageReductionFactor;
    // With `Hits` at 2, this arc forks and passes on 1, those forks fork again and pass on 0, and
    // the last ones stop.
    if (m_bulletInfo.Hits-- >= 1)
        StartRoutine(SpawnArcs());
}

void ElectricArcBullet::Describe(Fields& fields) {
    fields.Required("m_zombieLayerMask", m_zombieLayerMask);
    fields.Optional("m_hitSound", m_hitSound);
    fields.Required("m_nextTargetRadius", m_nextTargetRadius);
    fields.Required("m_lifeDuration", m_lifeDuration);
    fields.Optional("m_damageReductionFactor", m_damageReductionFactor);
    fields.Required("m_maxArcShot", m_maxArcShot);
    fields.Required("m_fxTransform", m_fxTransform);
}

void ElectricArcBullet::OnCreate() {
    m_baseFxScale = m_fxTransform->LocalScale();
}

void ElectricArcBullet::OnUpdate() {
    // The weapon's own arc has no `m_fromTarget`, so it lasts its full time even if its target
    // dies.
    if (m_lifeCooldown < 0 || (m_currentTarget->IsDead() && m_fromTarget && m_fromTarget->IsDead()))
        return ReturnBullet();
    m_lifeCooldown -= Time::Delta();
    FollowAnchors();
    Stretch();
}

Routine ElectricArcBullet::SpawnArcs() {
    co_await Seconds(kForkDelay);
    // `Stretch` keeps the object midway between its ends, so the search is centred there and not
    // on the struck zombie.
    const Vec3 centre = Position();
    std::array<Ref<Collider>, 10> colliders;
    const int count = Physics::OverlapSphere(centre, m_nextTargetRadius, colliders, m_zombieLayerMask);
    // Only real forks count toward `m_maxArcShot`; skipped colliders do not use it up.
    for (int i = 0, forks = 0; i < count && forks < m_maxArcShot; ++i) {
        const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->Find(*colliders[i]);
        if (!zombie || zombie == m_currentTarget || zombie->WillDie() || zombie->IsDead())
            continue;
        m_startAnchor = m_currentTarget;
        m_bulletInfo.SpawnTransform = m_currentTarget->ZombieObject;
        const auto fork = ProvideSibling(m_bulletProvider, centre).As<ElectricArcBullet>();
        fork->Setup(zombie, m_bulletInfo, m_bulletProvider, m_currentTarget);
        ++forks;
    }
}

void ElectricArcBullet::FollowAnchors() {
    m_prevTargetPosition = Raised(m_currentTarget->Position());
    if (m_startAnchor)
        m_prevSpawnPosition = Raised(m_startAnchor->Position());
    else if (m_bulletInfo.SpawnTransform)
        m_prevSpawnPosition = Raised(m_bulletInfo.SpawnTransform->Position());
}

void ElectricArcBullet::Stretch() {
    const Vec3 span = m_prevTargetPosition - m_prevSpawnPosition;
    Owner().SetPositionAndRotation(m_prevSpawnPosition + span * 0.5f,
                                   Math::LookRotation(HMathUtils::FastNormalized(span)));
    // The effect is one metre long, so the length of the span serves as its scale: 4 metres apart
    // gives 4 times the authored depth.
    m_fxTransform->SetLocalScale(m_baseFxScale * Vec3(1, 1, glm::length(span)));
}
