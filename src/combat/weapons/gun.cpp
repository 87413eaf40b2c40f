/*
 * Turns an aim at a zombie into bullets that the BulletProvider of the same object supplies at the
 * muzzle, already turned along their flight. A subclass narrows its list with FirstTargets, fires
 * with FireAt or FireAtAngle, and shows the shot with ShowShot and EjectCase. OnCreate has to run
 * before the first bullet, because it finds the provider.
 */
#include "combat/weapons/gun.h"

#include "combat/projectiles/bullet_base.h"
#include "combat/projectiles/bullet_provider.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"

void Gun::Describe(Fields& fields) {
    WeaponBase::Describe(fields);
    fields.Optional("m_fallingRoundFX", m_fallingRoundFX);
    fields.Optional("m_muzzleFlashFX", m_muzzleFlashFX);
    fields.Required("m_bulletSpawnTransform", m_bulletSpawnTransform);
}

void Gun::OnCreate() {
    m_bulletProvider = GetComponent<BulletProvider>();
}

std::span<const ZombiePtr> Gun::FirstTargets(std::span<const ZombiePtr> zombiesInRange, int amount) {
    // A negative amount is raised to 0 first, since it would turn huge as a size_t. Asking for 5
    // of 3 zombies gives 3.
    return zombiesInRange.first(std::min<std::size_t>(std::max(amount, 0), zombiesInRange.size()));
}

Ref<BulletBase> Gun::ProvideBullet(Vec3 direction) const {
    return m_bulletProvider->ProvideBullet(m_bulletSpawnTransform->Position(), Math::LookRotation(direction));
}

void Gun::FireAt(const ZombiePtr& target, float baseDamage, int penetration, float stunSeconds) const {
    BulletInfo info = MakeBulletInfo(baseDamage);
    info.Penetration = penetration;
    info.StunDuration = stunSeconds;
    ProvideBullet(AimAt(*target))->Setup(target, info);
}

void Gun::FireAtAngle(const ZombieInfo& target, float degrees, float baseDamage) const {
    const Vec3 direction = Math::AngleAxis(degrees, Math::kUp) * AimAt(target);
    ProvideBullet(direction)->Setup(direction, MakeBulletInfo(baseDamage));
}

void Gun::ShowShot() const {
    Replay(m_muzzleFlashFX);
    Kick();
}

void Gun::EjectCase() const {
    if (m_fallingRoundFX)
        m_fallingRoundFX->Play();
}
