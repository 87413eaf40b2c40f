/*
 * Declares the rewards that take effect at once and involve no currency or fly-in. Each class
 * supplies its looks and a private `Grant`, which the final `InstantReward::Claim` calls before it
 * runs the callback. The weapon classes share the weapon, its picture and its name through a
 * common base, and differ in what they grant and in whether an amount is shown. The setters change
 * only the reward object; the player's save is touched by a claim.
 */
#pragma once

#include "economy/rewards/reward_base.h"

/// Unlocks a skin, without putting it on.
class RewardSkin : public InstantReward {
public:
    // The default argument allows a reward to be made empty and filled in afterwards, by
    // `Describe` or `SetSkinReward`.
    explicit RewardSkin(EPlayerSkinType type = EPlayerSkinType::DEFAULT)
        : InstantReward(RewardType::SKIN), m_playerSkinType(type) {}

    EPlayerSkinType PlayerSkinType() const { return m_playerSkinType; }
    // Picture, name and availability are looked up at each call, so they follow the new skin
    // without any refresh.
    void SetSkinReward(EPlayerSkinType skinType) { m_playerSkinType = skinType; }

    Sprite GetTexture(const OverrideData& overrideData) const override;
    Ref<Material> GetUIMaterial(const OverrideData& overrideData) const override;
    // `GetAmount` keeps the base's 1, which would say nothing next to a skin.
    bool DisplayAmount(const OverrideData&) const override { return false; }
    bool CanBeRewarded(const OverrideData& overrideData) const override;
    std::string GetName(const OverrideData& overrideData, bool translation) const override;
    void Describe(Fields& fields) override;

private:
    // Private, so that a grant goes through `Claim` and the caller's `onEnd` is not skipped.
    void Grant() override;

    EPlayerSkinType m_playerSkinType;
};

/// A weapon that is still locked, to keep or to try.
class WeaponRewardBase : public InstantReward {
public:
    ::WeaponType WeaponType() const { return m_weaponType; }
    void SetWeaponType(::WeaponType type) { m_weaponType = type; }

    Sprite GetTexture(const OverrideData& overrideData) const override;
    bool CanBeRewarded(const OverrideData& overrideData) const override;
    std::string GetName(const OverrideData& overrideData, bool translation) const override;
    void Describe(Fields& fields) override;

protected:
    // Both weapon kinds report `WEAPON`, so `rewardType` cannot tell a weapon to keep from one to
    // try. Code that needs the difference has to look at the class itself.
    explicit WeaponRewardBase(::WeaponType type) : InstantReward(RewardType::WEAPON), m_weaponType(type) {}

private:
    ::WeaponType m_weaponType;
};

/// Unlocks a weapon.
class RewardWeapon : public WeaponRewardBase {
public:
    explicit RewardWeapon(::WeaponType type = ::WeaponType::RIFLE) : WeaponRewardBase(type) {}

    bool DisplayAmount(const OverrideData&) const override { return false; }

private:
    void Grant() override;
};

/// Lends a weapon for some levels. It stays locked.
class RewardTryWeapon : public WeaponRewardBase {
public:
    // With the default of 0 levels the trial would end at the first level start, so set a count
    // before claiming.
    explicit RewardTryWeapon(::WeaponType type = ::WeaponType::RIFLE, int tryLevels = 0)
        : WeaponRewardBase(type), m_tryLevels(tryLevels) {}

    int TryLevels() const { return m_tryLevels; }
    void SetTryLevels(int levels) { m_tryLevels = levels; }

    // The amount is the number of levels lent, without the extra one that `Grant` adds, so the
    // player sees the true figure.
    int GetAmount(const OverrideData&) const override { return m_tryLevels; }
    bool DisplayAmount(const OverrideData&) const override { return true; }
    void Describe(Fields& fields) override;

private:
    void Grant() override;

    int m_tryLevels;
};

/// One free level of an upgrade.
class RewardPlayerUpgrade : public InstantReward {
public:
    explicit RewardPlayerUpgrade(EUpgradeType type = EUpgradeType::DAMAGE)
        : InstantReward(RewardType::PLAYERUPGRADE), m_upgradeType(type) {}

    EUpgradeType UpgradeType() const { return m_upgradeType; }

    Sprite GetTexture(const OverrideData& overrideData) const override;
    bool DisplayAmount(const OverrideData&) const override { return false; }
    // Unlike a skin or a weapon, this can be won repeatedly, until the upgrade is at its top
    // level.
    bool CanBeRewarded(const OverrideData& overrideData) const override;
    std::string GetName(const OverrideData& overrideData, bool translation) const override;
    void Describe(Fields& fields) override;

private:
    void Grant() override;

    EUpgradeType m_upgradeType;
};
