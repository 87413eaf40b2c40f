/*
 * Chooses which reward a video earns for the focused weapon card, and grants it once the video is
 * claimed. Card events lead to SetButton, which hides the button or picks an upgrade or a trial;
 * SetOffer stores that choice, and ClaimAdReward later acts on it. A matching suggestion from the
 * merchant replaces the plain offer with a larger deal and animates the title.
 */
#include "screens/weapons/weapon_try_button.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "economy/weapons/merchant_indicator_handler.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "screens/weapons/try_gun_popup_button.h"
#include "screens/weapons/weapon_card.h"
#include "screens/weapons/weapon_upgrade_controller.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(WeaponTryButton);

namespace {

bool IsTrialRunning() {
    return !Shortcuts::Get<TryGunPopupButton>()->IsTryingWeaponTimeExpired();
}

/// Uses up the merchant's suggestion if it is of that kind.
bool TakeDeal(MerchentState deal) {
    MerchantIndicatorHandler& merchant = *Shortcuts::Get<MerchantIndicatorHandler>();
    if (merchant.ActiveMerchentSuggestionData.GetActiveState() != deal)
        return false;
    // Cleared as soon as it is put on the button, so the next SetButton makes the plain offer.
    merchant.ClearMerchantState();
    return true;
}

} // namespace

void WeaponTryButton::Describe(Fields& fields) {
    RewardedAdButton::Describe(fields);
    fields.Required("m_ButtonTitle", m_ButtonTitle);
    fields.Required("m_titleAnimation", m_titleAnimation);
    fields.Operation("ClaimAdReward", this, &WeaponTryButton::ClaimAdReward);
}

void WeaponTryButton::OnCreate() {
    RewardedAdButton::OnCreate();
    WeaponCard::OnFocusChanged.Add(this, &WeaponTryButton::SetButton);
    WeaponCard::OnWeaponUnlocked.Add(this, &WeaponTryButton::SetButton);
    WeaponCard::OnWeaponUpgraded.Add(this, &WeaponTryButton::OnUpgrade);
}

void WeaponTryButton::SetButton(WeaponCard& card) {
    // Stops the animation left by an earlier deal; only a new deal starts it again.
    ToggleButtonTextAnimation(false);
    m_focusedWeaponCard = card;
    // An owned weapon has an offer until the top level. A locked one has an offer only while no
    // trial is running, of any weapon, and trials are enabled.
    const bool hasOffer = card.IsUnlocked()
                              ? card.Level() < WeaponManager::kMaxLevel
                              : !IsTrialRunning() && Shortcuts::GameParameters().RevampedTryWeaponEnabled.Value();
    if (!hasOffer || WeaponUpgradeController::IsRevampedLightOnBoardingInitiated())
        return Owner().SetActive(false);
    if (!Owner().IsActiveSelf()) {
        Owner().SetActive(true);
        // A button that was hidden comes back at full size, whatever scale it was left with.
        Owner().SetLocalScale(1);
    }
    card.IsUnlocked() ? OfferUpgrade() : OfferTrial();
}

void WeaponTryButton::OfferUpgrade() {
    if (TakeDeal(MerchentState::UPGRADE_OFFER)) {
        SetOffer(WeaponRewardType::FreeNextMultipleUpgrades, "UpgradeDealRV");
        m_ButtonTitle->SetTextFast("ui_upgrade_x", Shortcuts::GameParameters().WeaponUpgradeDealAmount.Value());
        return ToggleButtonTextAnimation(true);
    }
    SetOffer(WeaponRewardType::FreeNextUpgrade, "NewFreeWeaponUpgrade");
    // Where the upgrade is to be had only for a video, the title doesn't call it free.
    const bool onlyWay = m_focusedWeaponCard->IsNextUpgradeOnlyFromRV() || WeaponCard::IsRVUpgradeProbabilityMet;
    m_ButtonTitle->SetTextFast(onlyWay ? "ui_upgrade" : "ui_free");
}

void WeaponTryButton::OfferTrial() {
    // The title is set first because it serves both kinds of trial, and the plain one returns
    // early.
    m_ButtonTitle->SetTextFast("ui_try_it");
    if (!TakeDeal(MerchentState::TRIAL_OFFER))
        return SetOffer(WeaponRewardType::FreeTemporaryUnlock, "NewTryWeapon");
    SetOffer(WeaponRewardType::FreeTemporaryUnlockXLevels, "TrialDealRV");
    ToggleButtonTextAnimation(true);
}

void WeaponTryButton::SetOffer(WeaponRewardType rewardType, std::string adName) {
    m_weaponRewardType = rewardType;
    SetAdName(std::move(adName));
}

void WeaponTryButton::ToggleButtonTextAnimation(bool playing) {
    playing ? m_titleAnimation->Play() : m_titleAnimation->Stop();
}

void WeaponTryButton::ClaimAdReward() {
    ToggleButtonTextAnimation(false);
    // The card is held by reference and may be gone by the time the video ends.
    if (!m_focusedWeaponCard)
        return;
    const GameParameterList& parameters = Shortcuts::GameParameters();
    switch (m_weaponRewardType) {
    case WeaponRewardType::FreeTemporaryUnlock:
        return StartTrial(TryGunPopupButton::kPlainTrialGames);
    case WeaponRewardType::FreeTemporaryUnlockXLevels:
        return StartTrial(parameters.WeaponTrialDealAmount.Value());
    case WeaponRewardType::FreeNextUpgrade:
        return m_focusedWeaponCard->OnUpgrade();
    case WeaponRewardType::FreeNextMultipleUpgrades:
        const int levelsLeft = WeaponManager::kMaxLevel - m_focusedWeaponCard->Level();
        // The count is fixed before the loop, since each upgrade raises Level. A deal of 3 with 1
        // level left gives one upgrade.
        for (int levels = std::min(parameters.WeaponUpgradeDealAmount.Value(), levelsLeft); levels > 0; --levels)
            m_focusedWeaponCard->OnUpgrade();
    }
}

void WeaponTryButton::StartTrial(int games) {
    // Tested again at the claim, because a trial may have begun after the offer was made, and a
    // new one would replace it.
    if (IsTrialRunning())
        return;
    // The trial is recorded before OnTry, whose redraw asks TryGunPopupButton whether this weapon
    // is on trial.
    Shortcuts::Get<TryGunPopupButton>()->StartTrial(m_focusedWeaponCard->Type(), games);
    Owner().SetActive(false);
    m_focusedWeaponCard->OnTry();
}
