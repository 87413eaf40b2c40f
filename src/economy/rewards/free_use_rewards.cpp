/*
 * Grants free uses and lasting unlocks by writing them to the save data. Counted rewards add to a
 * balance, so several claims add up, while the lasting ones set a flag that also stops the reward
 * from being offered again. Pictures come from the managers for adaptive offers, and names are
 * either a translation key or plain English text, as the caller asks.
 */
#include "economy/rewards/free_use_rewards.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/offers/adaptive_iap_manager.h"
#include "economy/offers/adaptive_rv_manager.h"
#include "engine/assets/fields.h"
#include "screens/popups/adaptive_iap_popup.h"

REGISTER_TYPE(RewardArenaLevel);
REGISTER_TYPE(RewardPowerUps);
REGISTER_TYPE(RewardWheelOfFortuneSpins);
REGISTER_TYPE(RewardNoAds);
REGISTER_TYPE(RewardP2Bot);

bool FreeUseReward::GenerateRandomValue(RewardRandomData&) const {
    // Throws instead of returning false, so a caller that tries to draw for one of these kinds is
    // stopped at once. The override is final, so no subclass can change that.
    throw std::logic_error(fmt::format("GenerateRandomValue is not implemented for {}", EnumName(rewardType)));
}

void RewardArenaLevel::Describe(Fields& fields) {
    RewardBase::Describe(fields);
    // The counted rewards all load into m_count, but each under a field name of its own. Authored
    // data depends on these names.
    fields.Required("m_freeAccessCount", m_count);
}

Sprite RewardArenaLevel::GetTexture(const OverrideData&) const {
    return Shortcuts::Get<AdaptiveRVManager>()->ArenaRewardTexture();
}

std::string RewardArenaLevel::GetName(const OverrideData&, bool translation) const {
    return translation ? "ui_arena_level" : "Arena Level";
}

void RewardArenaLevel::Grant() {
    Shortcuts::SaveData().ArenaFreeAccessCount += m_count;
}

void RewardPowerUps::Describe(Fields& fields) {
    RewardBase::Describe(fields);
    fields.Required("m_freePowerupsCount", m_count);
}

Sprite RewardPowerUps::GetTexture(const OverrideData&) const {
    return Shortcuts::Get<AdaptiveRVManager>()->PowerupRewardTexture();
}

bool RewardPowerUps::CanBeRewarded(const OverrideData&) const {
    // Once powerups are free for good, a further reward of them would add nothing.
    return !Shortcuts::SaveData().IsPowerupFree;
}

std::string RewardPowerUps::GetName(const OverrideData&, bool translation) const {
    return translation ? "ui_free_powerups" : "Free Powerups";
}

void RewardPowerUps::Grant() {
    // The limit itself still counts: 100 adds 100 uses, while 101 sets the flag and leaves the
    // counter alone.
    if (m_count > kMostCounted)
        Shortcuts::SaveData().IsPowerupFree = true;
    else
        Shortcuts::SaveData().FreePowerups += m_count;
}

void RewardWheelOfFortuneSpins::Describe(Fields& fields) {
    RewardBase::Describe(fields);
    fields.Required("m_numberOfSpins", m_count);
}

Sprite RewardWheelOfFortuneSpins::GetTexture(const OverrideData&) const {
    return Shortcuts::Get<AdaptiveRVManager>()->WofRewardTexture();
}

std::string RewardWheelOfFortuneSpins::GetName(const OverrideData&, bool translation) const {
    return translation ? "ui_wof_spins" : "Wheel Of Fortune Spins";
}

void RewardWheelOfFortuneSpins::Grant() {
    // Adds to the spins that are left over from earlier rewards.
    Shortcuts::SaveData().FreeWheelOfFortuneSpins += m_count;
}

Sprite RewardNoAds::GetTexture(const OverrideData&) const {
    return Shortcuts::Get<AdaptiveIAPManager>()->NoAdsRewardTexture;
}

std::string RewardNoAds::GetName(const OverrideData&, bool translation) const {
    return translation ? "ui_shop_no_ads" : "No Ads";
}

void RewardNoAds::Grant() {
    // CanBeRewarded is false for this kind, so code that asks first does not get here.
    throw std::logic_error("Claim is not implemented for NOADS");
}

Sprite RewardP2Bot::GetTexture(const OverrideData&) const {
    return Shortcuts::Get<AdaptiveIAPManager>()->P2BotRewardTexture;
}

bool RewardP2Bot::CanBeRewarded(const OverrideData&) const {
    // The flag that Grant sets, so the bot can be rewarded only until it is free.
    return !Shortcuts::SaveData().IsBotFree;
}

std::string RewardP2Bot::GetName(const OverrideData&, bool translation) const {
    return translation ? "ui_free_bot" : "Free Bot";
}

void RewardP2Bot::Grant() {
    // Set before the popup is told, so code that runs in response already finds the bot free.
    Shortcuts::SaveData().IsBotFree = true;
    AdaptiveIAPPopup::OnBotPurchased();
}
