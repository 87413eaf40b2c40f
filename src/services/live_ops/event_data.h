#pragma once

// The payloads of live-ops events, and the rewards that they name. A member that a payload may not lack is optional.

#include <memory>
#include <optional>
#include <string>
#include <vector>

class Fields;
class RewardBase;

using RewardList = std::vector<std::shared_ptr<RewardBase>>;

struct ItemReward {
    std::string ItemType; ///< A code of three characters, then the name of a weapon or a skin.
    int ItemAmount = 0;

    void Describe(Fields& fields);
};

/// A product's ids in the stores.
struct RealPrice {
    std::string AndroidID;
    std::string IOSID;

    void Describe(Fields& fields);
};

using ItemList = std::vector<ItemReward>;

struct RVFrame {
    std::optional<ItemList> ItemRewardsList;

    std::optional<ItemList> Items() const { return ItemRewardsList; }
    void Describe(Fields& fields);
};

struct RvVsRvFrame {
    std::optional<ItemReward> ItemReward1;
    std::optional<ItemReward> ItemReward2;

    std::optional<ItemList> Items() const;
    void Describe(Fields& fields);
};

struct GetOneVsGetAllFrame : RvVsRvFrame {
    std::optional<ItemReward> ItemReward3;

    std::optional<ItemList> Items() const;
    void Describe(Fields& fields);
};

/// What both kinds of timed offer have.
struct OfferFrame {
    int OfferTime = 0;            ///< Days.
    float DiscountPercentage = 0; ///< The share of the full price that is asked.
    std::optional<RealPrice> PlatformIDData;

    void Describe(Fields& fields);
};

struct IAPFrame : OfferFrame {
    std::optional<ItemList> ItemRewards;

    std::optional<ItemList> Items() const { return ItemRewards; }
    void Describe(Fields& fields);
};

struct IAPVSRVFrame : OfferFrame {
    std::optional<::ItemReward> ItemReward;
    int RewardVideoCount = 0;

    std::optional<ItemList> Items() const;
    void Describe(Fields& fields);
};

template <class Frame>
struct BaseEventData {
    std::optional<Frame> DeserializedData;

    /// What cannot be read is logged, and leaves the frame empty.
    void Deserialize(const std::string& json);
    /// Payloads only ever come in: this throws `std::logic_error`.
    std::string Serialize() const;
};

using RVData = BaseEventData<RVFrame>;
using RvVsRvData = BaseEventData<RvVsRvFrame>;
using GetOneVsGetAllData = BaseEventData<GetOneVsGetAllFrame>;
using IAPData = BaseEventData<IAPFrame>;
using IAPVSRVData = BaseEventData<IAPVSRVFrame>;

/// Unknown codes and amounts of nothing are skipped. One weapon or skin that is unknown, or that the player has, spoils
/// the whole list.
std::optional<RewardList> ConvertToAdaptiveReward(const ItemList& items);
/// The same for a timed offer, which may also hold the ally or no-ads.
std::optional<RewardList> ConvertToIAPReward(const ItemList& items);
