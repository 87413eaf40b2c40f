#pragma once

#include "combat/i_zombie_killer.h"
#include "combat/projectiles/bullet_info.h"
#include "combat/weapons/i_weapon_wielder.h"
#include "combat/weapons/weapon_enums.h"
#include "core/parameters/game_parameter_reference.h"
#include "core/save/game_enums.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class Formula;
class Material;
class ParticleSystem;
class Recoil;
class Renderer;

/// What every weapon shares: its stats, its price and its golden look. A wielder makes a copy of the weapon's template
/// under a hand, calls `Setup`, `ApplyLevelStats` and `TryMakeGolden`, and then fires it.
///
/// A weapon's `Owner` is whoever gets its kills, so its object is reached through `WeaponObject`.
class WeaponBase : public Component {
public:
    Object& WeaponObject() const { return Component::Owner(); }

    void Setup(const Ref<IWeaponWielder>& weaponWielder, const Ref<IZombieKiller>& owner);

    /// Fires at up to `amount` of the zombies, nearest first. False when there is nothing to fire at, which is also how
    /// a continuous weapon learns to stop.
    virtual bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) = 0;
    /// For turrets, drones and other shooters of one target. Melee and thrown weapons throw.
    virtual bool ShootNPC(const ZombiePtr& target, float baseDamage) = 0;
    virtual void StopAttacking() {}

    /// With the saved level, or on trial the player's highest; in an infinite run every weapon starts afresh.
    void ApplyLevelStats();
    virtual void ApplyLevelStats(int level);
    virtual void ApplyDroneLevelStats(int /*level*/) {}
    void SwitchInfiniteMode(bool isInfiniteMode);
    /// After an upgrade bought during an infinite run.
    void UpgradeFireDamage();
    virtual void UpgradeFireRate();

    // The wielder passes on the events of its clips.
    virtual void OnWeaponAnimHit() {}
    virtual void OnWeaponAnimCheckNeedHit() {}
    virtual void OnWeaponAnimPlayFX() {}

    /// Gold is a look, and changes no stat.
    void TryMakeGolden();
    virtual void MakeGolden();
    virtual void MakeNotGolden();

    /// The configured factors; 1 where the configuration has none.
    float GetUpgradeDamage(int level) const;
    float GetUpgradeFireRate(int level) const;
    /// What the weapon screens show. These do not come from the configuration.
    float GetDamageForLevel(int level) const;
    float GetFireRateForLevel(int level) const;
    /// How many projectiles one shot sends out, each with the full damage.
    virtual int GetProjectilesForLevel(int /*level*/) const { return 1; }
    float GetUpgradeDamagePercentage() const;
    float GetUpgradeFireRatePercentage() const;
    /// In gems.
    int GetUnlockCost() const;

    /// For the template, whose factors are what the screens start from.
    void SetFirstStats(float damage, float fireRate) {
        m_damageFactor = damage;
        m_fireRateFactor = fireRate;
    }
    float GetBaseDamage() const { return m_damageFactor; }
    float GetBaseFireRate() const { return m_fireRateFactor; }
    float GetBaseFireRange() const { return ShootRange; }
    float FireRateFactor() const { return m_fireRateFactor; }

    bool IsPremium() const { return m_isPremium; }
    int UnlockInWorld() const { return m_unlockInWorld; }
    ::WeaponType WeaponType() const { return m_weaponType; }
    ::WeaponAnimationType WeaponAnimationType() const { return m_weaponAnimationType; }
    ::WeaponHand WeaponHand() const { return m_weaponHand; }
    bool AutoDiscovered() const { return m_autoDiscovered; }
    void SetAutoDiscovered(bool discovered) { m_autoDiscovered = discovered; }
    void AutoDiscoverWeapon() { m_autoDiscovered = true; }
    bool AutoUnlocked() const { return m_autoUnlocked; }
    void SetAutoUnlocked(bool unlocked) { m_autoUnlocked = unlocked; }
    bool HideInInventory() const { return m_hideInInventory; }
    const Ref<ParticleSystem>& GoldVFX() const { return m_goldVFX; }
    Vec3 InventoryCharacterOffset() const { return m_inventoryCharacterOffset; }
    int UnlockCost() const { return m_unlockCost.GetValue(); }

    EWeaponRarity WeaponRarity = EWeaponRarity::COMMON;
    float ShootRange = 10;
    std::string UINameKey;
    std::string UIDescriptionKey;
    Ref<IZombieKiller> Owner;
    Ref<IWeaponWielder> WeaponWielder;

protected:
    void Describe(Fields& fields) override;

    static bool HasTargets(std::span<const ZombiePtr> zombiesInRange, int amount) {
        return amount != 0 && !zombiesInRange.empty();
    }
    /// Projectiles fly level, at the height where they start.
    static Vec3 AimDirection(Vec3 from, const ZombieInfo& target);
    static const Formula& AtLevel(const GameParameter<std::string>& formula, int level);
    /// How far a charge has come, from 0 to 1. A weapon that needs no time is always fully charged.
    static float ChargeFraction(float timer, float chargingTime);
    /// The part of the record that every projectile gets.
    BulletInfo MakeBulletInfo(float baseDamage) const;
    /// Makes the weapon and its wielder's body jerk back.
    void Kick() const;
    static void Replay(const Ref<ParticleSystem>& effect);
    /// Tells `listener` when the bot that owns this weapon dies, or else when the player does.
    void ListenToOwnerDeath(const Delegate<>& listener) const;

    ::WeaponType m_weaponType = ::WeaponType::RIFLE;
    float m_damageFactor = 1;
    float m_fireRateFactor = 1;
    float m_knockbackForce = 0;
    SoundName m_shootSound;
    SoundName m_shootSoundNPC;

private:
    void SetMaterial(const Ref<Material>& material);

    bool m_isPremium = false;
    int m_unlockInWorld = 0;
    ::WeaponAnimationType m_weaponAnimationType = ::WeaponAnimationType::TWO_HANDED_GUN;
    ::WeaponHand m_weaponHand = ::WeaponHand::RIGHT;
    bool m_autoDiscovered = false;
    bool m_autoUnlocked = false;
    bool m_hideInInventory = false;
    Ref<ParticleSystem> m_goldVFX;
    std::vector<Ref<Renderer>> m_goldAffectedRenderers;
    Ref<Recoil> m_recoil;
    Vec3 m_inventoryCharacterOffset{0};
    GameParameterReference<int> m_unlockCost;
};
