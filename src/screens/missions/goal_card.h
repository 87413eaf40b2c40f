#pragma once

#include "economy/missions/mission_handler.h"
#include "screens/rewards/claim_screen.h"

/// What the cards of missions and achievements share: a goal, its progress, its reward and a button to collect that.
class GoalCard : public Component {
public:
    /// Null for a card that is free.
    const MissionHandlerPtr& Handler() const { return m_missionHandler; }
    Text& RewardText() const { return *m_rewardText; }
    Object& CollectButton() const { return *m_collectButton; }
    Vec3 IconPosition() const;

    /// Names the card's object after its goal.
    void Init(MissionHandlerPtr missionHandler);
    virtual void UpdateUI(bool updateDescription);
    /// The collect button.
    virtual void CollectReward() = 0;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void Paint(Color background, Color progressBar);

    MissionHandlerPtr m_missionHandler;
    Color m_progressBarClaim;

private:
    Ref<Text> m_text;
    Ref<Image> m_rewardIcon;
    Ref<Image> m_progressBarMask;
    Ref<Text> m_progressText;
    Ref<Text> m_rewardText;
    Ref<Object> m_collectButton;
    Ref<Image> m_progressBar;
    Ref<Image> m_background;
    Color m_claimColor;

    Color m_baseBackgroundColor;
    Color m_baseProgressBarColor;
};

/// What the screens of missions and achievements share: paying for a finished goal.
class GoalScreen : public ClaimScreen {
public:
    /// The factors and the random data with which that goal's reward is shown and paid.
    static RewardBase::OverrideData RewardContext(const MissionHandler& missionHandler);
    /// What it pays now. One that has been claimed keeps its own.
    static std::shared_ptr<RewardBase> RewardOf(const MissionHandler& missionHandler);

    /// False, and nothing happens, while another reward is being paid or when this one is not due.
    bool CollectReward(GoalCard& card);

private:
    virtual std::string Origin() const = 0;
    virtual void FinishQuest(const MissionHandlerPtr& missionHandler) = 0;

    void OnAnimationEnd(const MissionHandlerPtr& missionHandler);
};
