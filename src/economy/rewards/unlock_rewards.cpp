/*
 * Grants skins, weapons, weapon trials and upgrade levels, and tells screens how to show them.
 * Each reward holds little more than an enum value and looks up the rest in the manager concerned
 * whenever it is asked, so the managers must exist before a reward is shown or claimed. A claim
 * arrives through `InstantReward::Claim`, which calls the `Grant` of the kind. None of the grants
 * checks `CanBeRewarded`; that is left to the caller.
 */
#include "economy/rewards/unlock_rewards.h"

#include "combat/weapons/weapon_base.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/skins/player_skin.h"
#include "economy/skins/player_skin_reference.h"
#include "economy/upgrades/upgrade_system.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/strings.h"
#include "engine/render/material.h"
#include "screens/weapons/try_gun_popup_button.h"
#include "ui_framework/preview/ui_3d_image.h"

REGISTER_TYPE(RewardSkin);
REGISTER_TYPE(RewardWeapon);
REGISTER_TYPE(RewardTryWeapon);
REGISTER_TYPE(RewardPlayerUpgrade);

namespace {

constexpr const char* kRewardSound = "UI_Reward";

// Makes a readable English text of an enumerator: `SUPER_HERO` becomes "SUPER HERO".
template <class E>
std::string SpacedName(E value) {
    return Strings::Replace(EnumName(value), "_", " ");
}

// The list is filled in `PlayerSkinReference::OnCreate`, in enum order, so the enum value is the
// index. Before that, or for a value beyond the list, `at` throws `std::out_of_range`.
const SkinPreviewOutput& PreviewOf(EPlayerSkinType type) {
    return Shortcuts::Get<PlayerSkinReference>()->SkinPreviewTextures.at(static_cast<std::size_t>(type));
}

} // namespace

void RewardSkin::Describe(Fields& fields) {
    RewardBase::Describe(fields);
    fields.Required("m_playerSkinType", m_playerSkinType);
}

Sprite RewardSkin::GetTexture(const OverrideData&) const {
    return PreviewOf(m_playerSkinType).Figure;
}

// Null for a skin without an authored `UIMaterial`, because `BuildPreview` makes the copy only
// when there is one.
Ref<Material> RewardSkin::GetUIMaterial(const OverrideData&) const {
    return PreviewOf(m_playerSkinType).MaterialWithPlayer;
}

bool RewardSkin::CanBeRewarded(const OverrideData&) const {
    return !Shortcuts::SaveData().PlayerSkinData[m_playerSkinType].Unlocked;
}

std::string RewardSkin::GetName(const OverrideData&, bool translation) const {
    if (!translation)
        return SpacedName(m_playerSkinType);
    return Shortcuts::Get<PlayerSkinReference>()
        ->SkinPreview()
        .at(static_cast<std::size_t>(m_playerSkinType))
        .UINameKey;
}

void RewardSkin::Grant() {
    // `UnlockSkin` does nothing for a skin that is already owned, but the sound plays all the
    // same.
    Shortcuts::Get<PlayerSkin>()->UnlockSkin(m_playerSkinType);
    Audio::Play(kRewardSound);
}

void WeaponRewardBase::Describe(Fields& fields) {
    RewardBase::Describe(fields);
    fields.Required("m_weaponType", m_weaponType);
}

Sprite WeaponRewardBase::GetTexture(const OverrideData&) const {
    // The picture comes from the weapon's placeholder object, not from a sprite of its own. `at`
    // throws if the type has no placeholder.
    const Ref<Object> placeholder = Shortcuts::Get<WeaponManager>()->WeaponPlaceholders.at(m_weaponType);
    return Sprite::Of(UI3DImage::BakedTexture(placeholder, "default"));
}

// This serves the trial too: once the weapon is owned, lending it is as pointless as unlocking it.
bool WeaponRewardBase::CanBeRewarded(const OverrideData&) const {
    return !Shortcuts::SaveData().AllWeaponData[m_weaponType].Unlocked;
}

std::string WeaponRewardBase::GetName(const OverrideData&, bool translation) const {
    return translation ? Shortcuts::Get<WeaponManager>()->Weapons.at(m_weaponType)->UINameKey
                       : SpacedName(m_weaponType);
}

void RewardWeapon::Grant() {
    Shortcuts::Get<WeaponManager>()->UnlockWeapon(WeaponType());
    Audio::Play(kRewardSound);
}

void RewardTryWeapon::Describe(Fields& fields) {
    // The base adds the reward type and the weapon, so leaving out this call would lose both.
    WeaponRewardBase::Describe(fields);
    fields.Required("m_tryLevels", m_tryLevels);
}

// For 3 levels the count starts at 4: three level starts bring it to 3, 2 and 1 with the weapon
// still lent, and the fourth brings it to 0.
void RewardTryWeapon::Grant() {
    // The level start that brings the count to 0 ends the trial, so it takes one more.
    Shortcuts::Get<TryGunPopupButton>()->StartPrizeTrial(WeaponType(), m_tryLevels + 1);
}

void RewardPlayerUpgrade::Describe(Fields& fields) {
    RewardBase::Describe(fields);
    fields.Required("m_upgradeType", m_upgradeType);
}

Sprite RewardPlayerUpgrade::GetTexture(const OverrideData&) const {
    const UpgradeDefinition& definition = Shortcuts::Get<UpgradeSystem>()->DefinitionOf(m_upgradeType);
    // The texture takes precedence, and the icon serves only upgrades that have none.
    return definition.Texture ? Sprite::Of(definition.Texture) : definition.Icon;
}

bool RewardPlayerUpgrade::CanBeRewarded(const OverrideData&) const {
    // Only the top level makes the reward pointless. Any other refusal to sell the upgrade does
    // not count, since the level is given for free.
    return Shortcuts::Get<UpgradeSystem>()->CanUpgrade(m_upgradeType) != EUpgradePurchaseResponse::MAX_LEVEL;
}

// Both values of `translation` give the same English text, so `DisplayName` hands this text, and
// not a key, to the localisation.
std::string RewardPlayerUpgrade::GetName(const OverrideData&, bool) const {
    switch (m_upgradeType) {
    case EUpgradeType::FIRE_RATE:
        return "FIRE RATE";
    case EUpgradeType::PLAYER_SPEED:
        return "SPEED";
    default:
        return std::string(EnumName(m_upgradeType));
    }
}

void RewardPlayerUpgrade::Grant() {
    Shortcuts::Get<UpgradeSystem>()->Upgrade(m_upgradeType, true);
    Audio::Play(kRewardSound);
}
