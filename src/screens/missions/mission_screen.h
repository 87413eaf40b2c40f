#pragma once

#include "economy/missions/mission_manager.h"
#include "engine/animation/tween.h"
#include "screens/missions/goal_card.h"

/// The card of one active mission.
class MissionWidget : public GoalCard {
public:
    /// The first time, this goes on with the guidance that the mission button began.
    void OnShow();
    void CollectReward() override;

    /// Takes a new mission and pops in, also in mid-shrink.
    void Arrive(MissionHandlerPtr missionHandler);
    /// Frees the card at once, and shrinks it away.
    void Leave();

private:
    Routine FirstFTUERoutine();

    Tween m_scaleTween;
    bool m_isShowingFTUE = false;
};

/// The card that counts down to the next mission.
class MissionTimeWidget : public Component {
public:
    void ShowTimeLeft(TimeSpan left);

private:
    void Describe(Fields& fields) override;

    Ref<TranslateTMP> m_text;
};

/// The missions' tab: a card for each active mission and, in the daily mode, a countdown for each that is to come.
class MissionScreen : public GoalScreen {
public:
    /// Makes every waiting mission due now.
    void SkipTimes();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;
    void VisibleUpdate() override;
    std::string Origin() const override { return "dailyMission"; }
    void FinishQuest(const MissionHandlerPtr& missionHandler) override;

    void CreateCards();
    void OnNewMission(const MissionHandlerPtr& handler);
    void ReleaseClaimedCards();
    void UpdateSkipButton();
    void UpdateCountdowns();

    Ref<MissionWidget> m_missionWidgetTemplate;
    Ref<MissionTimeWidget> m_missionTimeWidgetTemplate;
    Ref<Object> m_newMissionsTextTemplate;
    Ref<Object> m_widgetContainer;
    Ref<Object> m_skipTimeButton;

    std::vector<Ref<MissionWidget>> m_missionWidgets;         ///< Empty until the first show.
    std::vector<Ref<MissionTimeWidget>> m_missionTimeWidgets; ///< Only in the daily mode.
    bool m_shallAnimateTimeWidget = false;
    bool m_isSkipOffered = false;
    Tween m_skipButtonTween;
};
