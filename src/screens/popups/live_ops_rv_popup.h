#pragma once

#include "screens/popups/fly_in_popup.h"

class AdaptiveRVRewardSlot;

/// The base of the popups that offer live-ops rewards for a video.
class LiveOpsRvPopup : public FlyInPopup {
public:
    using Rewards = std::vector<std::shared_ptr<RewardBase>>;

    /// The list is emptied afterwards, so a popup keeps its own copies.
    virtual void Show(const Rewards& rewards) = 0;
    /// Does nothing while a fly-in is pending.
    void Hide();
    /// Closes, and lets the popup chain go on.
    virtual void OnNoThanksClicked();

protected:
    void Describe(Fields& fields) override;

    /// For a popup whose slots are placed with its view. With too few rewards it stays shut, and the chain goes on.
    void ShowInPlacedSlots(const Rewards& rewards);
    /// Tells the live-ops service, unless the player has decided already.
    void Report(bool taken) const;

    std::vector<Ref<AdaptiveRVRewardSlot>> m_rewardSlots;

private:
    void CloseAfterClaim() override { Hide(); }
};

/// A list of rewards, all for one video.
class AdaptiveRvPopup : public LiveOpsRvPopup {
public:
    void Show(const Rewards& rewards) override;
    void Claim();
    void OnNoThanksClicked() override;

private:
    void Describe(Fields& fields) override;

    Ref<AdaptiveRVRewardSlot> m_rewardSlot;
    Ref<Object> m_rewardsContainer;
};

/// A choice between two rewards, each for a video.
class RvVsRvPopup : public LiveOpsRvPopup {
public:
    void Show(const Rewards& rewards) override { ShowInPlacedSlots(rewards); }
    void ClaimReward(int index);
    void OnNoThanksClicked() override;

private:
    void Describe(Fields& fields) override;
};

/// The first of three rewards for nothing, or all of them for a video.
class GetOneVsGetAllPopup : public LiveOpsRvPopup {
public:
    void Show(const Rewards& rewards) override { ShowInPlacedSlots(rewards); }
    void GetOneClicked();
    void GetAllClicked();

private:
    void Describe(Fields& fields) override;
};
