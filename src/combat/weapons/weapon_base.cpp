#include "combat/weapons/weapon_base.h"

#include "combat/h_math_utils.h"
#include "combat/player/player_controller.h"
#include "combat/weapons/recoil.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "economy/upgrades/upgrade_system.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "engine/render/material.h"
#include "world/modes/infinite_mode.h"

namespace {

using Stats = std::vector<float> WeaponConfiguration::Weapon::*;

const WeaponConfiguration::Weapon* FindRecord(WeaponType type) {
    const Ref<WeaponManager> manager = Shortcuts::Get<WeaponManager>();
    return manager ? manager->Configuration().Find(type) : nullptr;
}

float ConfiguredFactor(WeaponType type, Stats stats, int level) {
    if (!HandWeapon::Find(type))
        Log::Error("No upgrade percentage specified for: {}", EnumName(type));
    const WeaponConfiguration::Weapon* record = FindRecord(type);
    return record && level >= 0 && level < std::ssize(record->*stats) ? (record->*stats)[level] : 1;
}

/// An infinite run can buy more levels than the lists have; each further one adds as much as the last did.
float RunFactor(WeaponType type, Stats stats, EUpgradeType upgrade) {
    constexpr int kLast = WeaponManager::kMaxLevel;
    const int level = Shortcuts::Get<UpgradeSystem>()->GetUpgradeLevel(upgrade);
    if (level <= kLast)
        return ConfiguredFactor(type, stats, level);
    const float last = ConfiguredFactor(type, stats, kLast);
    return last + (last - ConfiguredFactor(type, stats, kLast - 1)) * static_cast<float>(level - kLast);
}

/// A weapon that the player has on loan is as far upgraded as his best. A new one would lose him the level.
int LevelInHand(const WeaponBase& weapon) {
    auto& records = Shortcuts::SaveData().AllWeaponData;
    const WeaponData& own = records[weapon.WeaponType()];
    if (own.Unlocked || weapon.HideInInventory() || !weapon.WeaponWielder.As<PlayerController>())
        return own.Level;
    return std::ranges::max(records | std::views::values | std::views::transform(&WeaponData::Level));
}

} // namespace

void WeaponBase::Setup(const Ref<IWeaponWielder>& weaponWielder, const Ref<IZombieKiller>& owner) {
    WeaponWielder = weaponWielder;
    Owner = owner;
}

void WeaponBase::ApplyLevelStats() {
    ApplyLevelStats(InfiniteMode::IsRunning() ? 0 : LevelInHand(*this));
}

void WeaponBase::ApplyLevelStats(int level) {
    if (InfiniteMode::IsRunning()) {
        UpgradeFireDamage();
        UpgradeFireRate();
    } else {
        m_damageFactor = GetUpgradeDamage(level);
        m_fireRateFactor = GetUpgradeFireRate(level);
    }
}

void WeaponBase::SwitchInfiniteMode(bool isInfiniteMode) {
    if (isInfiniteMode)
        ApplyLevelStats(0);
    else
        ApplyLevelStats();
}

void WeaponBase::UpgradeFireDamage() {
    m_damageFactor = RunFactor(m_weaponType, &WeaponConfiguration::Weapon::damages, EUpgradeType::DAMAGE);
}

void WeaponBase::UpgradeFireRate() {
    m_fireRateFactor = RunFactor(m_weaponType, &WeaponConfiguration::Weapon::fireRates, EUpgradeType::FIRE_RATE);
}

void WeaponBase::TryMakeGolden() {
    if (Shortcuts::SaveData().AllWeaponData[m_weaponType].IsGolden)
        MakeGolden();
}

void WeaponBase::MakeGolden() {
    SetMaterial(Shortcuts::Get<WeaponManager>()->GoldenWeaponMaterial());
    if (m_goldVFX && !m_goldVFX->IsEmitting())
        m_goldVFX->Play();
}

void WeaponBase::MakeNotGolden() {
    SetMaterial(Shortcuts::Get<WeaponManager>()->WeaponMaterial());
    if (m_goldVFX)
        m_goldVFX->Stop();
}

float WeaponBase::GetUpgradeDamage(int level) const {
    return ConfiguredFactor(m_weaponType, &WeaponConfiguration::Weapon::damages, level);
}

float WeaponBase::GetUpgradeFireRate(int level) const {
    return ConfiguredFactor(m_weaponType, &WeaponConfiguration::Weapon::fireRates, level);
}

float WeaponBase::GetDamageForLevel(int level) const {
    const float factor = Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(m_weaponType)->m_damageFactor;
    return factor * (GetUpgradeDamagePercentage() * static_cast<float>(level) + 1);
}

float WeaponBase::GetFireRateForLevel(int level) const {
    const float factor = Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(m_weaponType)->m_fireRateFactor;
    return factor * (GetUpgradeFireRatePercentage() * static_cast<float>(level) + 1);
}

float WeaponBase::GetUpgradeDamagePercentage() const {
    if (const HandWeapon* weapon = HandWeapon::Find(m_weaponType))
        return Shortcuts::GameParameters().*weapon->damageUpgradePercentage;
    Log::Error("No upgrade percentage specified for: {}", EnumName(m_weaponType));
    return HandWeapon::kDefaultPercentage;
}

float WeaponBase::GetUpgradeFireRatePercentage() const {
    if (const HandWeapon* weapon = HandWeapon::Find(m_weaponType))
        return Shortcuts::GameParameters().*weapon->fireRateUpgradePercentage;
    Log::Error("No firerate upgrade percentage specified for: {}", EnumName(m_weaponType));
    return HandWeapon::kDefaultPercentage;
}

int WeaponBase::GetUnlockCost() const {
    if (HandWeapon::Find(m_weaponType) && m_weaponType != ::WeaponType::DYNAMITE)
        return Shortcuts::Get<WeaponManager>()->GemPrices(m_weaponType).unlockCost;
    Log::Error("No unlock cost specified for: {}", EnumName(m_weaponType));
    return 1;
}

void WeaponBase::Describe(Fields& fields) {
    fields.Optional("m_isPremium", m_isPremium);
    fields.Optional("m_unlockInWorld", m_unlockInWorld);
    fields.Required("m_weaponType", m_weaponType);
    fields.Optional("m_weaponAnimationType", m_weaponAnimationType);
    fields.Optional("m_weaponHand", m_weaponHand);
    fields.Optional("WeaponRarity", WeaponRarity);
    fields.Optional("m_autoDiscovered", m_autoDiscovered);
    fields.Optional("m_autoUnlocked", m_autoUnlocked);
    fields.Optional("m_hideInInventory", m_hideInInventory);
    fields.Optional("m_damageFactor", m_damageFactor);
    fields.Optional("m_fireRateFactor", m_fireRateFactor);
    fields.Optional("m_knockbackForce", m_knockbackForce);
    fields.Optional("m_shootSound", m_shootSound);
    fields.Optional("m_shootSoundNPC", m_shootSoundNPC);
    fields.Optional("m_goldVFX", m_goldVFX);
    fields.Optional("m_goldAffectedRenderers", m_goldAffectedRenderers);
    fields.Optional("m_recoil", m_recoil);
    fields.Optional("m_inventoryCharacterOffset", m_inventoryCharacterOffset);
    fields.Optional("m_unlockCost", m_unlockCost);
    fields.Optional("ShootRange", ShootRange);
    fields.Optional("UINameKey", UINameKey);
    fields.Optional("UIDescriptionKey", UIDescriptionKey);
}

Vec3 WeaponBase::AimDirection(Vec3 from, const ZombieInfo& target) {
    return HMathUtils::FastNormalized(Math::Flat(target.Position() - from));
}

const Formula& WeaponBase::AtLevel(const GameParameter<std::string>& formula, int level) {
    return FormulaOf(formula).Set("level", level);
}

float WeaponBase::ChargeFraction(float timer, float chargingTime) {
    return chargingTime > 0 ? Math::Clamp01(timer / chargingTime) : 1;
}

BulletInfo WeaponBase::MakeBulletInfo(float baseDamage) const {
    return {.Owner = Owner, .Damage = baseDamage * m_damageFactor, .KnockbackForce = m_knockbackForce};
}

void WeaponBase::Kick() const {
    if (m_recoil)
        m_recoil->Kick();
}

void WeaponBase::Replay(const Ref<ParticleSystem>& effect) {
    if (!effect)
        return;
    effect->Stop();
    effect->Play();
}

void WeaponBase::ListenToOwnerDeath(const Delegate<>& listener) const {
    if (const Ref<Fighter> fighter = Owner.As<Fighter>())
        fighter->OnDeath.Add(listener);
    else if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>())
        player->OnDeath.Add(listener);
}

void WeaponBase::SetMaterial(const Ref<Material>& material) {
    for (const Ref<Renderer>& renderer : m_goldAffectedRenderers)
        renderer->SetMaterial(material);
}
