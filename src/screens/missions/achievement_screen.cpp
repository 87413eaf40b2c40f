/*
 * Lists the achievements as cards that are made once, on the first show, and then refreshed and
 * reordered on each show. A tap on a card goes to the screen's CollectReward, which pays and calls
 * FinishQuest from the payment's callback.
 */
#include "screens/missions/achievement_screen.h"

#include "core/shortcuts.h"
#include "economy/missions/achievement_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/scroll_view.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(AchievementWidget);
REGISTER_COMPONENT(AchievementScreen);

void AchievementWidget::Describe(Fields& fields) {
    GoalCard::Describe(fields);
    fields.Required("m_rewardTypeText", m_rewardTypeText);
    fields.Optional("m_onClaimed", m_onClaimed);
    fields.Required("m_claimedColor", m_claimedColor);
}

void AchievementWidget::UpdateUI(bool updateDescription) {
    GoalCard::UpdateUI(updateDescription);
    // This and the claimed look come after the base update, which paints the card in its ordinary
    // or claimable colours and would cover them.
    RewardDisplay::ShowKind(*GoalScreen::RewardOf(*m_missionHandler), *m_rewardTypeText);
    if (m_missionHandler->MissionData().Claimed)
        ShowClaimed();
}

void AchievementWidget::CollectReward() {
    // A refused claim leaves no trace: no event and no claimed look. An accepted one changes the
    // card at once, although FinishQuest runs only in the payment's callback.
    if (!Shortcuts::Get<AchievementScreen>()->CollectReward(*this))
        return;
    DaskoTolva::Bridge().TrackDesignEvent("Achievement Claim: " + m_missionHandler->MissionData().MissionId);
    ShowClaimed();
}

void AchievementWidget::ShowClaimed() {
    // Runs on every UpdateUI of a claimed card, not just at the claim, so whatever is wired to it
    // must bear being repeated.
    m_onClaimed();
    Paint(m_claimedColor, m_progressBarClaim);
}

void AchievementScreen::Describe(Fields& fields) {
    GoalScreen::Describe(fields);
    fields.Required("m_widgetTemplate", m_widgetTemplate);
    fields.Required("m_container", m_container);
}

void AchievementScreen::OnCreate() {
    Shortcuts::InitSingleton(this);
    GoalScreen::OnCreate();
}

void AchievementScreen::CreateCards() {
    for (const MissionHandlerPtr& handler : Shortcuts::Get<AchievementManager>()->MissionDataToHandler().Handlers()) {
        m_widgets.push_back(Instantiate(m_widgetTemplate, m_container));
        m_widgets.back()->Init(handler);
    }
}

void AchievementScreen::OnShow() {
    if (m_widgets.empty())
        CreateCards();
    // Walks m_widgets and not the container's children, so moving cards does not disturb the loop.
    // Collectable cards end up in reverse: from A B C D with B and D collectable, B moves first (B
    // A C D), then D, which gives D B A C.
    for (const Ref<AchievementWidget>& card : m_widgets) {
        if (card->Handler()->MissionData().Claimed)
            card->Owner().SetSiblingIndex(m_container->ChildCount());
        else if (card->Handler()->IsFinished())
            card->Owner().SetSiblingIndex(0);
        card->OnShow();
    }
    // What the badge promised is at the top.
    m_container->GetComponentInParent<ScrollView>()->SetVerticalPosition(1);
}

void AchievementScreen::FinishQuest(const MissionHandlerPtr& missionHandler) {
    Shortcuts::Get<AchievementManager>()->FinishQuest(missionHandler);
}
