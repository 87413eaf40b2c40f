#pragma once

#include "economy/rewards/reward_base.h"
#include "engine/scene/component.h"

class Text;

inline namespace QuillLib {
class TranslateTMP;
}

/// A card that shows one reward of a live-ops popup, and pays it from where its picture stands.
class LiveOpsRewardSlot : public Component {
public:
    const std::shared_ptr<RewardBase>& RewardDefinition() const { return m_rewardDefinition; }
    RewardBase::RewardType RewardType() const { return m_rewardDefinition->rewardType; }

    void Setup(std::shared_ptr<RewardBase> reward);

protected:
    void Describe(Fields& fields) override;
    /// `onEnd` may run before this returns.
    void Pay(const Ref<CurrencyFXUI>& coinFx, const Ref<CurrencyFXUI>& gemFx, std::string origin,
             std::function<void()> onEnd);

private:
    virtual std::string QuantityText(const RewardBase& reward) const = 0;

    Ref<Image> m_rewardImage;
    Ref<TranslateTMP> m_rewardName;
    Ref<Text> m_rewardQuantity;
    std::shared_ptr<RewardBase> m_rewardDefinition;
};

/// In a `LiveOpsRvPopup`.
class AdaptiveRVRewardSlot : public LiveOpsRewardSlot {
public:
    void ClaimReward();

private:
    std::string QuantityText(const RewardBase& reward) const override;
};

/// In an `AdaptiveIAPPopup`.
class AdaptiveIAPRewardSlot : public LiveOpsRewardSlot {
public:
    void ClaimReward();

private:
    std::string QuantityText(const RewardBase& reward) const override;
};

/// Replaces `slots` by one copy of the template for each reward.
template <class Slot>
void RebuildSlots(std::vector<Ref<Slot>>& slots, const Ref<Slot>& slotTemplate, const Ref<Object>& container,
                  const std::vector<std::shared_ptr<RewardBase>>& rewards) {
    for (; !slots.empty(); slots.pop_back())
        slots.back()->Owner().Destroy();
    for (const std::shared_ptr<RewardBase>& reward : rewards) {
        // A save may name a kind of reward that no longer exists.
        if (reward)
            slots.emplace_back(Instantiate(slotTemplate, container))->Setup(reward);
    }
}
