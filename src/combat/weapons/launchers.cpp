/*
 * Fires explosive projectiles at the first zombie of the list. Shoot and ShootNPC both lead to the
 * virtual ShootAux: the launchers of single shots go through Launch to get a projectile, while the
 * quad launcher starts a routine that spends its salvo over time. SetupUpgradeFormula points each
 * launcher at its own radius formula, and the radius read through it goes along with each
 * projectile.
 */
#include "combat/weapons/launchers.h"

#include "combat/projectiles/bullet_provider.h"
#include "combat/projectiles/rocket_bullet.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"

REGISTER_COMPONENT(RocketLauncher);
REGISTER_COMPONENT(GrenadeLauncher);
REGISTER_COMPONENT(QuadRocketLauncher);

namespace {

constexpr float kSalvoInterval = 0.1f;
constexpr float kLeadSeconds = 0.5f; ///< As long as a rocket of the salvo flies.

Vec3 Scatter(float reach) {
    return {Random::Range(-reach, reach), 0, Random::Range(-reach, reach)};
}

} // namespace

bool RocketLauncher::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!HasTargets(zombiesInRange, amount))
        return false;
    // The first zombie alone is fired at, whatever the amount. Calling front() needs a list that
    // is not empty, so the check has to come before it.
    ShootAux(zombiesInRange.front(), baseDamage);
    // A salvo sounds rocket by rocket.
    if (m_weaponType != ::WeaponType::QUAD_ROCKET_LAUNCHER)
        Audio::Play(m_shootSound);
    return true;
}

bool RocketLauncher::ShootNPC(const ZombiePtr& target, float baseDamage) {
    ShootAux(target, baseDamage);
    Audio::PlayAt(m_shootSoundNPC, Position());
    return true;
}

void RocketLauncher::ApplyLevelStats(int level) {
    WeaponBase::ApplyLevelStats(level);
    // Replaces the radius that OnCreate took from level 0. The formula pointer must be set by
    // then.
    m_rocketExplosionRadius = AtLevel(Shortcuts::GameParameters().*m_upgradeFormula, level).EvaluateFloat();
}

void RocketLauncher::Describe(Fields& fields) {
    WeaponBase::Describe(fields);
    fields.Required("m_bulletSpawnTransform", m_bulletSpawnTransform);
    fields.Optional("m_muzzleFlashFX", m_muzzleFlashFX);
}

void RocketLauncher::SetupUpgradeFormula() {
    m_upgradeFormula = &GameParameterList::RocketExplosionRadiusFormula;
}

void RocketLauncher::ShootAux(const ZombiePtr& target, float baseDamage) {
    const auto [rocket, direction] = Launch(*target);
    rocket.As<RocketBullet>()->Setup(direction, MakeBulletInfo(baseDamage), m_rocketExplosionRadius);
}

std::pair<Ref<BulletBase>, Vec3> RocketLauncher::Launch(const ZombieInfo& target) const {
    Replay(m_muzzleFlashFX);
    Kick();
    // One reading of the muzzle serves both the aim and the spawn, so the projectile starts on the
    // line along which it is sent.
    const Vec3 start = m_bulletSpawnTransform->Position();
    const Vec3 direction = AimDirection(start, target);
    return {m_bulletProvider->ProvideBullet(start, Math::LookRotation(direction)), direction};
}

void RocketLauncher::OnCreate() {
    m_bulletProvider = GetComponent<BulletProvider>();
    // Has to come before the radius is read, because the formula pointer is null until this call
    // sets it.
    SetupUpgradeFormula();
    // A drone's launcher never gets level stats.
    m_rocketExplosionRadius = AtLevel(Shortcuts::GameParameters().*m_upgradeFormula, 0).EvaluateFloat();
}

void GrenadeLauncher::MakeGolden() {
    RocketLauncher::MakeGolden();
    m_bulletProvider->MakeGolden();
}

void GrenadeLauncher::MakeNotGolden() {
    RocketLauncher::MakeNotGolden();
    m_bulletProvider->MakeNotGolden();
}

void GrenadeLauncher::SetupUpgradeFormula() {
    m_upgradeFormula = &GameParameterList::GrenadeLauncherExplosionRadiusFormula;
}

void GrenadeLauncher::ShootAux(const ZombiePtr& target, float baseDamage) {
    const auto [grenade, direction] = Launch(*target);
    grenade.As<GrenadeBullet>()->Setup(target, direction, MakeBulletInfo(baseDamage), m_rocketExplosionRadius);
}

// The size and the side are drawn apart, which keeps the result out of the gap around 0. With 1
// and 2.5, a size of 1.8 and a second draw of 0.3 give -1.8.
float QuadRocketLauncher::RandomOffset(float min, float max) {
    const float magnitude = Random::Range(min, max);
    return Random::Value() > 0.5f ? magnitude : -magnitude;
}

void QuadRocketLauncher::Describe(Fields& fields) {
    RocketLauncher::Describe(fields);
    fields.Optional("m_smokeFX", m_smokeFX);
}

void QuadRocketLauncher::SetupUpgradeFormula() {
    m_upgradeFormula = &GameParameterList::QuadRocketExplosionRadiusFormula;
}

void QuadRocketLauncher::ShootAux(const ZombiePtr& target, float baseDamage) {
    Replay(m_smokeFX);
    const Vec3 start = m_bulletSpawnTransform->Position();
    const Vec3 direction = AimDirection(start, *target);
    const Vec3 ground = Math::Flat(target->Position());
    // How far a zombie walks towards the launcher while a rocket is in the air: at a speed of 2,
    // that is 1 unit along a direction of length 1.
    const Vec3 lead = direction * (Shortcuts::Get<CrowdController>()->BaseZombieSpeed() * kLeadSeconds);
    const auto wide = [] { return Vec3{RandomOffset(1, 2.5f), 0, RandomOffset(1, 2.5f)}; };
    // Two rockets land wide, at least 1 off on both axes and so about 1.4 or more from the zombie.
    // The third falls short by the lead, to meet a zombie that walks on, and the last lands near
    // where it stands now.
    const std::array<Vec3, kRockets> targets{ground + wide(), ground + wide(), ground - lead + Scatter(0.2f),
                                             ground + Scatter(0.7f)};
    StartRoutine(ShootWithDelay(MakeBulletInfo(baseDamage), start, Math::LookRotation(direction), targets));
}

// The parameters are taken by value because the routine outlives the ShootAux that starts it;
// references to that call's locals would dangle after the first wait. The start and rotation are
// fixed for the whole salvo, so all four rockets leave from one point even if the launcher moves.
Routine QuadRocketLauncher::ShootWithDelay(BulletInfo info, Vec3 spawnPos, Quat direction,
                                           std::array<Vec3, kRockets> targets) {
    for (const Vec3& target : targets) {
        const auto rocket = m_bulletProvider->ProvideBullet(spawnPos, direction).As<QuadRocketBullet>();
        rocket->Setup(info, m_rocketExplosionRadius, target);
        Replay(m_muzzleFlashFX);
        Kick();
        Audio::Play(m_shootSound);
        co_await Seconds(kSalvoInterval);
    }
}
