/*
 * Three reward popups share one way of being filled, closed and reported. Showing fills the slots,
 * either rebuilt from a template or placed with the view beforehand, and then opens the popup.
 * Claim handlers report the choice first and then pass one slot or all of them to `ClaimSlots`. A
 * refusal closes the view and moves on to the end-of-level screen.
 */
#include "screens/popups/live_ops_rv_popup.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/popups/dynamic_popup_manager.h"
#include "screens/popups/reward_slots.h"
#include "services/live_ops/user_wise_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(AdaptiveRvPopup);
REGISTER_COMPONENT(RvVsRvPopup);
REGISTER_COMPONENT(GetOneVsGetAllPopup);

void LiveOpsRvPopup::Describe(Fields& fields) {
    FlyInPopup::Describe(fields);
    fields.Operation("OnNoThanksClicked", this, &LiveOpsRvPopup::OnNoThanksClicked);
}

void LiveOpsRvPopup::Hide() {
    // A view that is hidden or already closing is left alone, so a repeated call does not lift the
    // input block again.
    if (!HasEverythingArrived() || !GetUIView()->IsVisible() || GetUIView()->IsHiding())
        return;
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
    GetUIView()->Hide();
}

void LiveOpsRvPopup::OnNoThanksClicked() {
    // A second tap while the view is closing would ask for the end-of-level screen twice.
    if (GetUIView()->IsHiding() || !HasEverythingArrived())
        return;
    GetUIView()->Hide();
    Shortcuts::Get<DynamicPopupManager>()->ShowEndOfLevelScreen();
}

void LiveOpsRvPopup::ShowInPlacedSlots(const Rewards& rewards) {
    // With two slots, one reward is turned away, while three fill both slots and the third is
    // ignored.
    if (rewards.size() < m_rewardSlots.size())
        return Shortcuts::Get<DynamicPopupManager>()->CheckDynamicPopupAvailable();
    for (std::size_t i = 0; i < m_rewardSlots.size(); ++i)
        m_rewardSlots[i]->Setup(rewards[i]);
    Open();
}

void LiveOpsRvPopup::Report(bool taken) const {
    if (IsUndecided())
        Shortcuts::Get<UserWiseManager>()->AssignRvPopupAttribute(taken);
}

void AdaptiveRvPopup::Describe(Fields& fields) {
    LiveOpsRvPopup::Describe(fields);
    fields.Required("m_rewardSlot", m_rewardSlot);
    fields.Required("m_rewardsContainer", m_rewardsContainer);
    fields.Operation("Claim", this, &AdaptiveRvPopup::Claim);
}

void AdaptiveRvPopup::Show(const Rewards& rewards) {
    // The slots are rebuilt from the list, so no minimum number is checked.
    RebuildSlots(m_rewardSlots, m_rewardSlot, m_rewardsContainer, rewards);
    Open();
}

void AdaptiveRvPopup::Claim() {
    Report(true);
    ClaimSlots(m_rewardSlots);
}

void AdaptiveRvPopup::OnNoThanksClicked() {
    Report(false);
    LiveOpsRvPopup::OnNoThanksClicked();
}

void RvVsRvPopup::Describe(Fields& fields) {
    LiveOpsRvPopup::Describe(fields);
    fields.Required("m_rewardSlots", m_rewardSlots);
    fields.Operation("ClaimReward", this, &RvVsRvPopup::ClaimReward);
}

void RvVsRvPopup::ClaimReward(int index) {
    Report(true);
    // `at` throws for an index without a slot, so a wrong one claims nothing. Index 1 claims the
    // second slot alone.
    ClaimSlots(std::vector{m_rewardSlots.at(static_cast<std::size_t>(index))});
}

void RvVsRvPopup::OnNoThanksClicked() {
    Report(false);
    LiveOpsRvPopup::OnNoThanksClicked();
}

void GetOneVsGetAllPopup::Describe(Fields& fields) {
    LiveOpsRvPopup::Describe(fields);
    fields.Required("m_rewardSlots", m_rewardSlots);
    fields.Operation("GetOneClicked", this, &GetOneVsGetAllPopup::GetOneClicked);
    fields.Operation("GetAllClicked", this, &GetOneVsGetAllPopup::GetAllClicked);
}

void GetOneVsGetAllPopup::GetOneClicked() {
    // The single reward is reported as not taken; true stands for the whole set.
    Report(false);
    ClaimSlots(std::vector{m_rewardSlots.at(0)});
}

void GetOneVsGetAllPopup::GetAllClicked() {
    Report(true);
    ClaimSlots(m_rewardSlots);
}
