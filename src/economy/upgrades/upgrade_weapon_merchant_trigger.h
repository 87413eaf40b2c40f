#pragma once

#include "economy/upgrades/merchant_trigger.h"

/// The merchant who upgrades weapons. He flags an upgrade that the player can afford, has an arrow point at his
/// suggestion, and, where rooms are mandatory, keeps all upgrades locked until the level's room is bought.
class UpgradeWeaponMerchantTrigger : public MerchantTrigger {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnReset(EGameState newState, EGameState oldState) override;
    void OnLevelEnd(EGameState newState, EGameState oldState) override;
    void OnPlayerEnter() override;
    /// His screen has its own close button, and stays.
    void OnPlayerExit() override;
    void OnSectionUnlocked(Section& section) override;
    void ProcessGameStart(EGameState newState, EGameState oldState) override;
    void ProcessGameReset(EGameState newState, EGameState oldState) override;

    void LockIfRoomIsMissing(int levelIndex);
    void Grow(const Ref<Object>& object) const;
    void ToggleIndicator(bool shown) const;

    Ref<Object> lockedMerchantUI; ///< Stands in for the circle while upgrades are locked.
    Ref<Object> weaponUpgradeNotification;
    Ref<Object> merchantWeaponIconTransform;
    bool m_isDisabledForSectionUnlock = false; ///< He does not come back after a level.
    std::vector<int> roomUnlockLevels;
};
