/*
 * Fires one aimed bullet for each target, with perks that depend on the weapon's type. Shoot and
 * ShootNPC share the virtual ShootAux, which ElectricArcWeapon replaces to launch lightning
 * instead. Levels write into m_bulletPenetration, m_stunDuration or the fire rate, and the next
 * shot picks those values up.
 */
#include "combat/weapons/rifle.h"

#include "combat/projectiles/bullet_provider.h"
#include "combat/projectiles/electric_arc_bullet.h"
#include "core/parameters/game_parameter_list.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"

REGISTER_COMPONENT(AimedGun);
REGISTER_COMPONENT(Rifle);
REGISTER_COMPONENT(ElectricArcWeapon);

bool AimedGun::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!HasTargets(zombiesInRange, amount))
        return false;
    // The flash and kick come with each target, but the case and the sound come once a call: 3
    // targets mean three bullets, one case and one sound.
    for (const ZombiePtr& target : FirstTargets(zombiesInRange, amount))
        ShootAux(baseDamage, target);
    if (m_isFireArm)
        EjectCase();
    Audio::Play(m_shootSound);
    return true;
}

bool AimedGun::ShootNPC(const ZombiePtr& target, float baseDamage) {
    ShootAux(baseDamage, target);
    if (m_isFireArm)
        EjectCase();
    Audio::PlayAt(m_shootSoundNPC, Position());
    return true;
}

void AimedGun::MakeGolden() {
    Gun::MakeGolden();
    m_bulletProvider->MakeGolden();
}

void AimedGun::MakeNotGolden() {
    Gun::MakeNotGolden();
    m_bulletProvider->MakeNotGolden();
}

void AimedGun::Describe(Fields& fields) {
    Gun::Describe(fields);
    fields.Optional("m_bulletPenetration", m_bulletPenetration);
    fields.Optional("m_isFireArm", m_isFireArm);
}

void AimedGun::ShootAux(float baseDamage, const ZombiePtr& target) {
    if (m_isFireArm)
        Replay(m_muzzleFlashFX);
    Kick();
    FireAt(target, baseDamage, m_bulletPenetration, m_stunDuration);
}

// The base call comes first because the crossbow's bonus is added to the fire rate that it leaves,
// while the other two perks overwrite their fields. For any other type the exception comes after
// the base stats have been applied.
void Rifle::ApplyLevelStats(int level) {
    Gun::ApplyLevelStats(level);
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (m_weaponType == ::WeaponType::CROSSBOW)
        m_fireRateFactor +=
            static_cast<float>(AtLevel(parameters.CrossbowAdditionalFireRateFactorFormula, level).EvaluateInt());
    else if (m_weaponType == ::WeaponType::DESERT_EAGLE)
        m_bulletPenetration = AtLevel(parameters.DesertEaglePenetrationFormula, level).EvaluateInt();
    else if (m_weaponType == ::WeaponType::RIFLE)
        m_stunDuration = AtLevel(parameters.RifleStunDurationFormula, level).EvaluateFloat();
    else
        throw std::logic_error(fmt::format("A rifle has no level stats for {}", EnumName(m_weaponType)));
}

void ElectricArcWeapon::Describe(Fields& fields) {
    Rifle::Describe(fields);
    fields.Optional("m_hits", m_hits);
}

// Flashes whatever m_isFireArm says, unlike the plain gun. The arc gets the muzzle object itself
// besides its position, and also the provider and the number of hits, where a plain bullet needs
// only its target and info.
void ElectricArcWeapon::ShootAux(float baseDamage, const ZombiePtr& target) {
    ShowShot();
    BulletInfo info = MakeBulletInfo(baseDamage);
    info.Hits = m_hits;
    info.SpawnTransform = m_bulletSpawnTransform;
    const auto arc = m_bulletProvider->ProvideBullet(m_bulletSpawnTransform->Position()).As<ElectricArcBullet>();
    arc->Setup(target, info, m_bulletProvider, nullptr);
}
