#pragma once

#include "core/save/game_enums.h"
#include "engine/canvas/sprite.h"
#include "engine/scene/component.h"

class Texture;

enum class EUpgradePurchaseResponse { NOT_ENOUGH_MONEY, MAX_LEVEL, VALID };

/// How screens picture an upgrade.
struct UpgradeDefinition {
    Sprite Icon;
    Ref<::Texture> Texture;

    void Describe(Fields& fields);
};

/// The permanent upgrades that coins buy between levels: their levels, prices and caps. In infinite mode the same
/// calls work on the levels of the run, which cost nothing.
///
/// REVIVE exists only there: asking for its price or its cap throws `std::out_of_range`.
class UpgradeSystem : public Component {
public:
    Event<EUpgradeType> OnUpgrade;
    /// The room that opens the upgrades has not been bought. Only the buttons look at this.
    bool isUpgradeLocked = false;

    const std::map<EUpgradeType, UpgradeDefinition>& AllUpgradeDefinition() const { return m_upgradeDefinition; }
    const UpgradeDefinition& DefinitionOf(EUpgradeType type) const;
    /// The translation key of the upgrade's name.
    static std::string NameKeyOf(EUpgradeType type);

    /// Buys or grants one level. Does nothing at the cap, or when it is too dear.
    void Upgrade(EUpgradeType type, bool isFree);
    int GetUpgradeLevel(EUpgradeType type) const;
    /// Without a check or a price.
    void SetUpgradeLevel(EUpgradeType type, int newLevel);

    /// What the current level is worth, such as the player's speed. Throws for damage and fire rate, whose worth
    /// depends on the weapon.
    float GetUpgradeValue(EUpgradeType type) const { return GetUpgradeValue(type, GetUpgradeLevel(type)); }
    float GetUpgradeValue(EUpgradeType type, int level) const;

    EUpgradePurchaseResponse CanUpgrade(EUpgradeType type) { return CanUpgrade(type, GetUpgradeLevel(type)); }
    /// Tests `level` against the cap, but always the current level's price against the wallet.
    EUpgradePurchaseResponse CanUpgrade(EUpgradeType type, int level);
    int GetUpgradePrice(EUpgradeType type) { return GetUpgradePrice(type, GetUpgradeLevel(type)); }
    /// Coins to leave `level`.
    int GetUpgradePrice(EUpgradeType type, int level);
    /// In the current world.
    int GetUpgradeMaxLevel(EUpgradeType type) const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override;
    void Pay(EUpgradeType type, int level);

    std::map<EUpgradeType, UpgradeDefinition> m_upgradeDefinition;
    float m_upgradecostFactor = 2; ///< On the prices of health, speed and barricades.
};
