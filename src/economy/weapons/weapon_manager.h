#pragma once

#include "core/parameters/weapon_configuration.h"
#include "engine/scene/component.h"

class AnimatorController;
class Material;
class WeaponBase;
enum class EWeaponRarity;
enum class WeaponAnimationType;

/// Everything lasting about weapons: their templates, their prices and stats, and the player's progress with each. It
/// takes no payment and shows nothing: whoever sells an upgrade takes the price and then calls it.
class WeaponManager : public Component {
public:
    /// The last level that the screens sell, and that the configuration has stats for.
    static constexpr int kMaxLevel = WeaponConfiguration::kMaxLevel;
    static constexpr int kLevelsPerStar = 5;

    Event<WeaponType> OnDiscoverWeapon;
    Event<WeaponType> OnWeaponUnlocked;
    /// Also raised by a downgrade.
    Event<WeaponType> OnWeaponUpgraded;
    Event<WeaponType> OnWeaponGoldenUp;
    Event<WeaponType> OnWeaponGoldenDown;
    Event<> OnWeaponStarChanged;

    // Filled for every hand weapon from `templates/weapons/`, where its files are named after its type.
    std::map<WeaponType, Ref<WeaponBase>> Weapons;
    /// What pedestals and screens show of a weapon.
    std::map<WeaponType, Ref<Object>> WeaponPlaceholders;
    std::map<WeaponType, Ref<Object>> WeaponGoldenPlaceholders;
    std::map<WeaponType, EWeaponRarity> WeaponRarity;
    /// By rarity, then by type.
    std::vector<WeaponType> InventoryWeaponOrder;
    std::map<WeaponAnimationType, Ref<AnimatorController>> AnimatorForWeapon;

    /// Empty for a type that has no template.
    Ref<WeaponBase> GetWeaponTemplate(WeaponType type) const;
    Ref<Object> GetWeaponPlaceholderTemplate(WeaponType type) const;
    /// What the merchant deals in, by type: neither hidden weapons nor premium ones that are still locked.
    std::vector<Ref<WeaponBase>> MerchantWeapons() const;
    WeaponType GetDefaultWeapon() const { return WeaponType::RIFLE; }
    const WeaponConfiguration& Configuration() const;
    const Ref<Material>& WeaponMaterial() const { return m_regularWeaponMaterial; }
    const Ref<Material>& GoldenWeaponMaterial() const { return m_goldenWeaponMaterial; }
    /// Screens show damage and fire rate times this.
    float UIStatsMultiplier() const { return m_uiStatsMultiplier; }

    /// Makes a copy of the weapon in whichever hand it belongs in, in its template's pose. It is not yet set up.
    Ref<WeaponBase> CreateInHand(WeaponType type, const Ref<Object>& leftHand, const Ref<Object>& rightHand) const;

    void DiscoverWeapon(WeaponType type);
    void UnDiscoverWeapon(WeaponType type);
    void UnlockWeapon(WeaponType type);
    /// Neither of these two keeps the level within bounds.
    void UpgradeWeapon(WeaponType type);
    void DowngradeWeapon(WeaponType type);
    void GoldenUpWeapon(WeaponType type);
    void GoldenDownWeapon(WeaponType type);

    /// Coins for the next level; 500, with a warning, where the configuration has no price.
    int GetUpgradeCost(WeaponType type) const;
    /// Gems. Throws `std::out_of_range` for the dynamite and the turrets.
    int GetGoldenCost(WeaponType type) const;
    /// The record that a hand weapon's prices in gems are read from: the shipped one, if the server's configuration
    /// leaves the weapon out or cannot be read.
    const WeaponConfiguration::Weapon& GemPrices(WeaponType type) const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override;

    Ref<Material> m_regularWeaponMaterial;
    Ref<Material> m_goldenWeaponMaterial;
    float m_uiStatsMultiplier = 1;
    WeaponConfiguration m_shipped;
};
