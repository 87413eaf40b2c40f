/*
 * Keeps the weapon upgrade merchant in step with the game's states. When the scene starts with him
 * enabled, and at each game reset, he asks MerchantIndicatorHandler for an offer and an arrow to
 * his icon; a game start withdraws both. The end of a level looks ahead: if the coming level's
 * room is missing, the circle gives way to the locked UI and UpgradeSystem is told to refuse
 * upgrades. OnSectionUnlocked reverses that lock.
 */
#include "economy/upgrades/upgrade_weapon_merchant_trigger.h"

#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "economy/upgrades/upgrade_system.h"
#include "economy/weapons/merchant_indicator_handler.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/base/section.h"

REGISTER_COMPONENT(UpgradeWeaponMerchantTrigger);

namespace {

bool CanAffordWeaponUpgrade() {
    const GameSaveData& save = Shortcuts::SaveData();
    const auto weapon = save.AllWeaponData.find(save.CurrentWeapon);
    // GetUpgradeCost answers with a fallback price for a level outside its table, so without this
    // exit a rich player could be notified of an upgrade beyond the maximum.
    if (weapon != save.AllWeaponData.end() && weapon->second.Level >= WeaponManager::kMaxLevel)
        return false;
    const int price = Shortcuts::Get<WeaponManager>()->GetUpgradeCost(save.CurrentWeapon);
    return Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()) >= static_cast<float>(price);
}

} // namespace

void UpgradeWeaponMerchantTrigger::Describe(Fields& fields) {
    MerchantTrigger::Describe(fields);
    fields.Required("lockedMerchantUI", lockedMerchantUI);
    fields.Required("weaponUpgradeNotification", weaponUpgradeNotification);
    fields.Required("merchantWeaponIconTransform", merchantWeaponIconTransform);
    fields.Optional("m_isDisabledForSectionUnlock", m_isDisabledForSectionUnlock);
}

void UpgradeWeaponMerchantTrigger::OnStart() {
    // Parsed first, because LockIfRoomIsMissing searches this list.
    roomUnlockLevels = Section::ParseRoomUnlockLevels();
    LockIfRoomIsMissing(Shortcuts::LevelManager().CurrentLevelIndex());
    ToggleIndicator(m_isEnabled);
    MerchantTrigger::OnStart();
}

void UpgradeWeaponMerchantTrigger::LockIfRoomIsMissing(int levelIndex) {
    // The position in the list names the room: with unlock levels {3, 7, 12} and level 7, the
    // offset is 1 and the key becomes "Z1-2". A level that is not in the list locks nothing.
    const auto gate = std::ranges::find(roomUnlockLevels, levelIndex);
    if (!Shortcuts::GameParameters().RoomsNewUnlockMandatory || gate == roomUnlockLevels.end())
        return;
    Log::Info("Lock Upgrades");
    const std::string room = fmt::format("Z1-{0}", gate - roomUnlockLevels.begin() + 1);
    // A room has a record from its first coin on, and that is enough.
    if (Shortcuts::SaveData().SectionData.contains(room)) {
        Log::Info("Section key: {}", room);
        Log::Info("Don't Lock Upgrades");
        return;
    }
    m_circleImage->Owner().SetActive(false);
    Grow(lockedMerchantUI);
    Shortcuts::Get<UpgradeSystem>()->isUpgradeLocked = true;
}

void UpgradeWeaponMerchantTrigger::OnSectionUnlocked(Section& section) {
    if (!section.IsRoomOfFirstWorld())
        return;
    // The room is not compared with the one that caused the lock: any room of the first world
    // lifts it.
    lockedMerchantUI->SetActive(false);
    Grow(m_circleImage->Owner());
    Shortcuts::Get<UpgradeSystem>()->isUpgradeLocked = false;
    if (std::ranges::count(Shortcuts::SaveData().FTUETags, "BoughtUpgrade") > 0)
        UIViewManager::ShowView("StartButton");
}

void UpgradeWeaponMerchantTrigger::Grow(const Ref<Object>& object) const {
    object->SetActive(true);
    // Starts from nothing and, with OutBack, overshoots the base scale a little before it settles.
    Tween::Scale(object, m_baseScale, kCircleSeconds).From(0).Ease(Ease::OutBack);
}

void UpgradeWeaponMerchantTrigger::ToggleIndicator(bool shown) const {
    if (const Ref<MerchantIndicatorHandler> indicators = Shortcuts::Get<MerchantIndicatorHandler>())
        indicators->ToggleMerchantIndicator(shown, merchantWeaponIconTransform);
}

void UpgradeWeaponMerchantTrigger::ProcessGameStart(EGameState newState, EGameState oldState) {
    MerchantTrigger::ProcessGameStart(newState, oldState);
    ToggleIndicator(false);
}

void UpgradeWeaponMerchantTrigger::ProcessGameReset(EGameState newState, EGameState oldState) {
    MerchantTrigger::ProcessGameReset(newState, oldState);
    ToggleIndicator(true);
}

void UpgradeWeaponMerchantTrigger::OnReset(EGameState newState, EGameState oldState) {
    if (!m_isDisabledForSectionUnlock)
        MerchantTrigger::OnReset(newState, oldState);
}

void UpgradeWeaponMerchantTrigger::OnLevelEnd(EGameState /*newState*/, EGameState /*oldState*/) {
    // Asks about the level to come: after level 4 it looks up 5, whereas OnStart asks about the
    // current index itself.
    LockIfRoomIsMissing(Shortcuts::LevelManager().CurrentLevelIndex() + 1);
    if (m_isEnabled)
        weaponUpgradeNotification->SetActive(CanAffordWeaponUpgrade());
}

void UpgradeWeaponMerchantTrigger::OnPlayerEnter() {
    MerchantTrigger::OnPlayerEnter();
    if (m_canSpawnBubble)
        weaponUpgradeNotification->SetActive(false);
}

void UpgradeWeaponMerchantTrigger::OnPlayerExit() {
    // Worked out anew, since the visit may have changed the money or the weapon's level.
    if (m_canSpawnBubble)
        weaponUpgradeNotification->SetActive(CanAffordWeaponUpgrade());
}
