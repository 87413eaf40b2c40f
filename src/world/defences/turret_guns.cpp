#include "world/defences/turret_guns.h"

#include "core/parameters/game_parameter_list.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/physics/collider.h"
#include "world/defences/turret.h"
#include "world/defences/turret_holder.h"
#include "world/defences/turret_stats.h"

REGISTER_COMPONENT(BulletTurretGun);
REGISTER_COMPONENT(LaserTurretGun);

namespace {

constexpr std::string_view TurretFiringAnimTrigger = "Fire";
constexpr std::string_view TurretStopAnimTrigger = "Stop";
constexpr std::size_t kMaxBeamHits = 32;

/// An idle gun is told to stop on every frame; the trigger left over from that must not cut its next shot short.
void AnimateFiring(Animator& animator, bool firing) {
    animator.ResetTrigger(firing ? TurretStopAnimTrigger : TurretFiringAnimTrigger);
    animator.SetTrigger(firing ? TurretFiringAnimTrigger : TurretStopAnimTrigger);
}

} // namespace

bool BulletTurretGun::Shoot(std::span<const ZombiePtr> /*zombiesInRange*/, int /*amount*/, float /*baseDamage*/) {
    throw std::logic_error("A turret's gun fires at one target, through ShootNPC");
}

bool BulletTurretGun::ShootNPC(const ZombiePtr& target, float baseDamage) {
    ShootAux(baseDamage, target);
    if (m_isFireArm)
        EjectCase();
    AnimateFiring(*m_firingAnimator, true);
    Audio::PlayAt(m_shootSoundNPC, Position());
    return true;
}

void BulletTurretGun::ApplyLevelStats(int /*level*/) {
    const int turretLevel = TurretHolder::LevelAbove(*this);
    const TurretStats stats = TurretStats::Of(TurretType::Bullet);
    m_damageFactor = stats.Damage(turretLevel);
    m_fireRateFactor = stats.FireRate(turretLevel);
    m_stunDuration = AtLevel(Shortcuts::GameParameters().RifleStunDurationFormula, turretLevel).EvaluateFloat();
}

void BulletTurretGun::StopAttacking() {
    AnimateFiring(*m_firingAnimator, false);
}

void BulletTurretGun::ShootAux(float baseDamage, const ZombiePtr& target) {
    if (m_isFireArm)
        Replay(m_muzzleFlashFX);
    FireAt(target, baseDamage, m_bulletPenetration, m_stunDuration);
}

void BulletTurretGun::Describe(Fields& fields) {
    Gun::Describe(fields);
    fields.Required("m_firingAnimator", m_firingAnimator);
    fields.Optional("m_bulletPenetration", m_bulletPenetration);
    fields.Optional("m_isFireArm", m_isFireArm);
}

bool LaserTurretGun::ShootNPC(const ZombiePtr& target, float baseDamage) {
    AnimateFiring(*m_firingAnimator, true);
    return ContinuousLaserWeapon::ShootNPC(target, baseDamage);
}

void LaserTurretGun::ApplyLevelStats(int level) {
    const int turretLevel = TurretHolder::LevelAbove(*this);
    const TurretStats stats = TurretStats::Of(TurretType::Laser);
    m_damageFactor = stats.Damage(turretLevel);
    m_fireRateFactor = stats.FireRate(turretLevel);
    m_chargingTime = AtLevel(Shortcuts::GameParameters().LasergunChargeDurationFormula, level).EvaluateFloat();
}

void LaserTurretGun::StopAttacking() {
    AnimateFiring(*m_firingAnimator, false);
    ContinuousLaserWeapon::StopAttacking();
}

void LaserTurretGun::Describe(Fields& fields) {
    ContinuousLaserWeapon::Describe(fields);
    fields.Required("m_firingAnimator", m_firingAnimator);
    fields.Optional("m_minimumShootRange", m_minimumShootRange);
}

void LaserTurretGun::OnCreate() {
    m_Turret = GetComponentInParent<Turret>();
    ContinuousLaserWeapon::OnCreate();
}

std::optional<CastHit> LaserTurretGun::CastBeam(const Ray& ray) const {
    std::array<CastHit, kMaxBeamHits> hits;
    const int count =
        Physics::RaycastAll(ray.origin, ray.direction, m_Turret->Reach(), hits, m_laserLayerMask, Triggers::Ignore);
    const Vec3 mount = WeaponWielder->GetPosition();
    for (const CastHit& hit : std::span(hits).first(count)) {
        const Vec3 offset = Math::WithY(hit.collider->Position(), ray.origin.y) - mount;
        if (Math::SqrLength(offset) >= m_minimumShootRange * m_minimumShootRange)
            return hit;
    }
    return std::nullopt;
}

void LaserTurretGun::Burn(const ZombiePtr& zombie, float charge) {
    m_Turret->SetTarget(zombie);
    ContinuousLaserWeapon::Burn(zombie, charge);
}
