/*
 * Reads live-ops payloads from JSON and turns their items into rewards. Deserialize fills a frame
 * through its Describe, and frames with separate item fields gather them in Items, which gives
 * nothing if one is missing. The two public conversions share Convert, which goes by the first
 * three characters of an item's type. It returns a list only if no unique item in it is unknown or
 * refused.
 */
#include "services/live_ops/event_data.h"

#include "core/parameters/weapon_configuration.h"
#include "core/shortcuts.h"
#include "economy/rewards/currency_rewards.h"
#include "economy/rewards/free_use_rewards.h"
#include "economy/rewards/unlock_rewards.h"
#include "engine/assets/serial.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

namespace {

// The underscore is part of a code: "wp_dynamite" splits into "wp_" and "dynamite". A new code
// must have this length to be matched.
constexpr std::size_t kCodeLength = 3;
constexpr int kLevelsForKeeps = 100; ///< A weapon's trial of this length is the weapon itself.

using RewardPtr = std::shared_ptr<RewardBase>;

/// Null for a code that is not one of an amount.
RewardPtr MakeCounted(std::string_view code, int amount) {
    // Only the start of the type has been compared, so "coi" and "coins" give the same reward.
    if (code == "coi")
        return std::make_shared<RewardCurrency>(Shortcuts::MainCurrency(), amount);
    if (code == "gem")
        return std::make_shared<RewardCurrency>(Shortcuts::HardCurrency(), amount);
    if (code == "pu_")
        return std::make_shared<RewardPowerUps>(amount);
    if (code == "wof")
        return std::make_shared<RewardWheelOfFortuneSpins>(amount);
    if (code == "arn")
        return std::make_shared<RewardArenaLevel>(amount);
    return nullptr;
}

RewardPtr MakeWeapon(std::string_view name, int levels) {
    const std::optional<WeaponType> type = ParseEnum<WeaponType>(name);
    // These have no place in the inventory.
    if (!type || type == WeaponType::DYNAMITE || !HandWeapon::Find(*type))
        return nullptr;
    // 99 levels make a trial, while 100 or more give the weapon.
    if (levels >= kLevelsForKeeps)
        return std::make_shared<RewardWeapon>(*type);
    return std::make_shared<RewardTryWeapon>(*type, levels);
}

/// What is had only once. Nothing for another code, and null for a name that is not known.
std::optional<RewardPtr> MakeUnique(std::string_view code, const ItemReward& item, bool isOffer) {
    // Upper case, to match the enumerators' names: "wp_dynamite" gives "DYNAMITE". The code is
    // itself the start of the type, so the cut cannot lie past its end.
    const std::string name = Strings::ToUpper(std::string_view(item.ItemType).substr(code.size()));
    if (code == "wp_")
        return MakeWeapon(name, item.ItemAmount);
    if (code == "sk_") {
        const std::optional<EPlayerSkinType> skin = ParseEnum<EPlayerSkinType>(name);
        // An unknown skin gives an optional that holds null, not an empty one. Convert tells the
        // two apart: null spoils the list, and empty means an unknown code.
        return skin ? std::make_shared<RewardSkin>(*skin) : nullptr;
    }
    // Outside an offer these two codes count as unknown, so they are skipped with a warning.
    if (isOffer && code == "noA")
        return std::make_shared<RewardNoAds>();
    if (isOffer && code == "bot")
        return std::make_shared<RewardP2Bot>();
    return std::nullopt;
}

std::optional<RewardList> Convert(const ItemList& items, bool isOffer) {
    RewardList rewards;
    bool isSpoilt = false;
    for (const ItemReward& item : items) {
        // A type shorter than three characters gives a shorter code, which matches nothing.
        const std::string_view code = std::string_view(item.ItemType).substr(0, kCodeLength);
        // A trial is counted in levels.
        if (code == "wp_" && item.ItemAmount <= 0)
            continue;
        // The amount is tested inside the branch, so that a known code with zero or less is
        // dropped quietly and not reported as unknown.
        if (RewardPtr counted = MakeCounted(code, item.ItemAmount)) {
            if (item.ItemAmount > 0)
                rewards.push_back(std::move(counted));
        } else if (const std::optional<RewardPtr> unique = MakeUnique(code, item, isOffer)) {
            // One unique item that is unknown or cannot be rewarded spoils the whole list. The
            // null test comes first because it guards the call. The loop goes on, so later unknown
            // types are still logged, and a null pushed below is discarded with the list.
            isSpoilt |= !*unique || !(*unique)->CanBeRewarded({});
            rewards.push_back(*unique);
        } else if (isOffer) {
            Log::Warning("Unknown data type: {}", item.ItemType);
        } else {
            Log::Warning("Unknown Type");
        }
    }
    // If every item was skipped and none spoilt it, the result is an empty list, which is not the
    // same as nothing.
    return isSpoilt ? std::nullopt : std::optional(std::move(rewards));
}

} // namespace

std::optional<RewardList> ConvertToAdaptiveReward(const ItemList& items) {
    return Convert(items, false);
}

std::optional<RewardList> ConvertToIAPReward(const ItemList& items) {
    return Convert(items, true);
}

void ItemReward::Describe(Fields& fields) {
    fields.Optional("item_type", ItemType);
    fields.Optional("item_amount", ItemAmount);
}

void RealPrice::Describe(Fields& fields) {
    fields.Optional("android_id", AndroidID);
    fields.Optional("ios_id", IOSID);
}

void RVFrame::Describe(Fields& fields) {
    fields.Optional("item_rewards", ItemRewardsList);
}

std::optional<ItemList> RvVsRvFrame::Items() const {
    // Both sides or nothing, so a caller does not get half of the choice.
    if (!ItemReward1 || !ItemReward2)
        return std::nullopt;
    return ItemList{*ItemReward1, *ItemReward2};
}

void RvVsRvFrame::Describe(Fields& fields) {
    fields.Optional("items_1", ItemReward1);
    fields.Optional("items_2", ItemReward2);
}

std::optional<ItemList> GetOneVsGetAllFrame::Items() const {
    // Stricter than the base: with only items_1 and items_2 present, the base gives two items and
    // this gives nothing.
    if (!ItemReward1 || !ItemReward2 || !ItemReward3)
        return std::nullopt;
    return ItemList{*ItemReward1, *ItemReward2, *ItemReward3};
}

void GetOneVsGetAllFrame::Describe(Fields& fields) {
    // The base reads the first two items, so only the third is added here.
    RvVsRvFrame::Describe(fields);
    fields.Optional("items_3", ItemReward3);
}

void OfferFrame::Describe(Fields& fields) {
    fields.Optional("offer_time", OfferTime);
    fields.Optional("discount_percentage", DiscountPercentage);
    fields.Optional("real_price", PlatformIDData);
}

void IAPFrame::Describe(Fields& fields) {
    OfferFrame::Describe(fields);
    fields.Optional("item_rewards", ItemRewards);
}

std::optional<ItemList> IAPVSRVFrame::Items() const {
    if (!ItemReward)
        return std::nullopt;
    return ItemList{*ItemReward};
}

void IAPVSRVFrame::Describe(Fields& fields) {
    OfferFrame::Describe(fields);
    // The key is plural, but it holds a single item.
    fields.Optional("items", ItemReward);
    fields.Optional("reward_video_count", RewardVideoCount);
}

template <class Frame>
void BaseEventData<Frame>::Deserialize(const std::string& json) {
    try {
        // The payload is built in place, and replaces one from an earlier call before the reading
        // starts.
        Serial::FromJson(json, DeserializedData.emplace());
    } catch (const AssetError& error) {
        // Drops a payload that may be half read, so after an AssetError there is no data. Other
        // exceptions pass to the caller.
        DeserializedData.reset();
        Log::Error("Error Converting Json: {}", error.what());
    }
}

template <class Frame>
std::string BaseEventData<Frame>::Serialize() const {
    throw std::logic_error("Serialize is not implemented for a live-ops payload");
}

// The member templates are defined in this source file, so a new frame type needs its own line
// here, or its users will not link.
template struct BaseEventData<RVFrame>;
template struct BaseEventData<RvVsRvFrame>;
template struct BaseEventData<GetOneVsGetAllFrame>;
template struct BaseEventData<IAPFrame>;
template struct BaseEventData<IAPVSRVFrame>;
