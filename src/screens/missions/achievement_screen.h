#pragma once

#include "engine/scene/authored_event.h"
#include "screens/missions/goal_card.h"

/// The card of one achievement, which stays once it is claimed.
class AchievementWidget : public GoalCard {
public:
    /// The text is refreshed too, since the language may have changed.
    void OnShow() { UpdateUI(true); }
    void UpdateUI(bool updateDescription) override;
    void CollectReward() override;

private:
    void Describe(Fields& fields) override;
    void ShowClaimed();

    Ref<TranslateTMP> m_rewardTypeText;
    AuthoredEvent m_onClaimed;
    Color m_claimedColor;
};

/// The achievements' tab. Those that can be collected come first, and those that have been come last.
class AchievementScreen : public GoalScreen {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;
    std::string Origin() const override { return "achievement"; }
    void FinishQuest(const MissionHandlerPtr& missionHandler) override;

    void CreateCards();

    Ref<AchievementWidget> m_widgetTemplate;
    Ref<Object> m_container;

    std::vector<Ref<AchievementWidget>> m_widgets; ///< In the authored order; empty until the first show.
};
