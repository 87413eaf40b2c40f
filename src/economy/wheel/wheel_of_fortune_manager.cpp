/*
 * Turns the wheel's slot ids into rewards and pays a spin that was left unpaid. The lists are
 * copied from the settings, stripped of what can no longer be rewarded, and then read by
 * `GetRewardForId`, which falls back to the token or to gems when a list has nothing left. A
 * spin's id stays in `OwedPrizes` until `TakeOwedPrize` empties it; whatever is still there one
 * frame after the start is paid by `PayOwedPrize`.
 */
#include "economy/wheel/wheel_of_fortune_manager.h"

#include "core/parameters/game_parameter_list.h"
#include "core/parameters/weapon_configuration.h"
#include "core/shortcuts.h"
#include "core/time/behaviour_ext.h"
#include "economy/rewards/owed_prizes.h"
#include "economy/rewards/unlock_rewards.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

REGISTER_SETTINGS(WheelOfFortuneSettings, "wheel_of_fortune");
REGISTER_COMPONENT(WheelOfFortuneManager);

namespace {

// The null check matters for `BestReward`, which stays empty while the wheel is off, although an
// owed prize may still be looked up then.
bool IsWorthGiving(const WheelOfFortuneRewardDefinition& definition) {
    return definition.RewardBase && definition.RewardBase->CanBeRewarded({});
}

void RemoveUnlockedRewards(WheelOfFortuneSettings::Definitions& list) {
    for (const WheelOfFortuneRewardDefinition& definition : list)
        Log::Info("WOF Refresh Skin Reward: {}", definition.RewardBase->GetName({}, false));
    std::erase_if(list, std::not_fn(IsWorthGiving));
}

} // namespace

void WheelOfFortuneRewardDefinition::Describe(Fields& fields) {
    fields.Required("UniqueId", UniqueId);
    fields.Required("RewardBase", RewardBase);
}

void WheelOfFortuneSettings::Describe(Fields& fields) {
    fields.Required("GemRewards", GemRewards);
    fields.Required("SkinRewards", SkinRewards);
    fields.Required("WeaponRewards", WeaponRewards);
    fields.Required("PlayerUpgradeReward", PlayerUpgradeReward);
    fields.Required("WeaponTokenReward", WeaponTokenReward);
}

void WheelOfFortuneManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    // Also while the wheel is off, since the debug menu may switch it on.
    const WheelOfFortuneSettings& settings = *Shortcuts::Get<WheelOfFortuneSettings>();
    // The lists are copies, so erasing from them leaves the settings whole. The reward objects
    // inside are shared, so `SetGemAmounts` changes the amounts that the settings see too.
    gemRewards = settings.GemRewards;
    skinRewards = settings.SkinRewards;
    weaponRewards = settings.WeaponRewards;
    playerUpgradeReward = settings.PlayerUpgradeReward;
    weaponTokenReward = settings.WeaponTokenReward;
}

void WheelOfFortuneManager::OnStart() {
    if (Shortcuts::GameParameters().WofEnabled) {
        // Has to precede `SetBestReward`, which may take the first weapon of the list and should
        // find it already filtered.
        RefreshRewards();
        SetGemAmounts();
        SetBestReward();
    }
    // By then whatever grants a prize has started too.
    BehaviourExt::InvokeNextFrame(this, [this] { PayOwedPrize(); });
}

void WheelOfFortuneManager::RefreshRewards() {
    RemoveUnlockedRewards(skinRewards);
    RemoveUnlockedRewards(weaponRewards);
}

void WheelOfFortuneManager::SetGemAmounts() {
    const std::vector<std::string> amounts = Strings::Split(Shortcuts::GameParameters().WofGemsReward.Value(), '_');
    // The shorter of the two lists decides: "10_20_30" with two gem rewards sets 10 and 20 and
    // ignores 30. A word that is no number leaves its reward's amount as it was.
    for (std::size_t i = 0; i < std::min(amounts.size(), gemRewards.size()); ++i) {
        if (const std::optional<int> amount = Strings::ParseInt(amounts[i]))
            gemRewards[i].RewardBase->SetAmount({}, *amount);
    }
}

void WheelOfFortuneManager::SetBestReward() {
    std::optional<WeaponType> weapon =
        ParseEnum<WeaponType>(Strings::ToUpper(Shortcuts::GameParameters().WofBestReward.Value()));
    // The turrets' guns have names too.
    if (!weapon || !HandWeapon::Find(*weapon)) {
        Log::Error("Wheel of Fortune Cannot Parse String");
        weapon = WeaponType::SHOTGUN;
    }
    BestReward.UniqueId = "BestReward";
    // For the dynamite no `RewardWeapon` is made; the first weapon left in the list takes its
    // place, or the token if there is none.
    BestReward.RewardBase = weapon == WeaponType::DYNAMITE ? FirstOrToken(weaponRewards).RewardBase
                                                           : std::make_shared<RewardWeapon>(*weapon);
}

const WheelOfFortuneRewardDefinition& WheelOfFortuneManager::FirstOrToken(const Definitions& list) const {
    return list.empty() ? weaponTokenReward : list.front();
}

WheelOfFortuneRewardDefinition WheelOfFortuneManager::GetRewardForId(std::string_view id) const {
    const std::vector<std::string> words = Strings::Split(id, '_');
    const std::string& kind = words.front();
    // Gem ids count from 1, so "Gem_3" gives the element at 2. With 0 or no number the index wraps
    // round and `at` throws.
    if (kind == "Gem")
        return gemRewards.at(static_cast<std::size_t>(Strings::ParseInt(words.back()).value_or(0)) - 1);
    if (kind == "Skin")
        return FirstOrToken(skinRewards);
    if (kind == "Weapon")
        return IsWorthGiving(BestReward) ? BestReward : FirstOrToken(weaponRewards);
    // The search runs for every kind that gets this far, but its result counts for "PlayerUpgrade"
    // alone. An unknown kind, or no upgrade worth giving, ends at the last gem reward.
    if (const auto upgrade = std::ranges::find_if(playerUpgradeReward, IsWorthGiving);
        kind == "PlayerUpgrade" && upgrade != playerUpgradeReward.end())
        return *upgrade;
    return gemRewards.at(gemRewards.size() - 1);
}

RewardBase::OverrideData WheelOfFortuneManager::ClaimContext() {
    return OwedPrizes::Context("wheelOfFortune");
}

void WheelOfFortuneManager::OwePrize(std::string rewardId) {
    OwedPrizes::Load()->WheelRewardId = std::move(rewardId);
}

bool WheelOfFortuneManager::TakeOwedPrize() {
    return !std::exchange(OwedPrizes::Load()->WheelRewardId, {}).empty();
}

void WheelOfFortuneManager::PayOwedPrize() {
    // Copied first, since `TakeOwedPrize` empties the saved id. Emptying it before the payment
    // keeps a second call from paying again.
    const std::string rewardId = OwedPrizes::Load()->WheelRewardId;
    if (!TakeOwedPrize())
        return;
    // `OnStart` skips this while the wheel is off, and a prize may be owed even then.
    RefreshRewards();
    OwedPrizes::PayUnseen(*GetRewardForId(rewardId).RewardBase, ClaimContext());
}
