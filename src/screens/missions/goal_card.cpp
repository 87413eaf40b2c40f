/*
 * Draws a goal with its progress and reward, and pays that reward out. The card takes its figures
 * from the static RewardOf and RewardContext of GoalScreen, and CollectReward pays from the same
 * two, so that what is shown matches what is paid. After the payment, OnAnimationEnd finishes the
 * quest, redraws the unclaimed cards and then lets input through again.
 */
#include "screens/missions/goal_card.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/worlds/world_manager.h"

namespace {

constexpr float kFlyInSpeed = 1.5f;
constexpr float kDroneBarDelay = 0.3f;
constexpr float kUnblockSeconds = 0.2f;

} // namespace

void GoalCard::Describe(Fields& fields) {
    fields.Required("m_text", m_text);
    fields.Required("m_rewardIcon", m_rewardIcon);
    fields.Required("m_progressBarMask", m_progressBarMask);
    fields.Required("m_progressText", m_progressText);
    fields.Required("m_rewardText", m_rewardText);
    fields.Required("m_collectButton", m_collectButton);
    fields.Required("m_progressBar", m_progressBar);
    fields.Required("m_background", m_background);
    fields.Required("m_claimColor", m_claimColor);
    fields.Required("m_progressBarClaim", m_progressBarClaim);
    fields.Operation("CollectReward", this, &GoalCard::CollectReward);
}

void GoalCard::OnCreate() {
    // Both colours must be read before the first Paint. Later the images may hold the claim
    // colours, and an unfinished goal could not get its own look back.
    m_baseBackgroundColor = m_background->GetColor();
    m_baseProgressBarColor = m_progressBar->GetColor();
}

Vec3 GoalCard::IconPosition() const {
    return m_rewardIcon->Position();
}

void GoalCard::Init(MissionHandlerPtr missionHandler) {
    m_missionHandler = std::move(missionHandler);
    Owner().SetName(m_missionHandler->MissionDefinition().UniqueId);
    UpdateUI(true);
}

void GoalCard::UpdateUI(bool updateDescription) {
    // Needs a handler, so callers pass over free cards, as OnAnimationEnd does.
    const MissionHandler& handler = *m_missionHandler;
    if (updateDescription)
        m_text->SetText(handler.GetDescription());

    const bool finished = handler.IsFinished();
    m_collectButton->SetActive(finished);
    if (finished)
        Paint(m_claimColor, m_progressBarClaim);
    else
        Paint(m_baseBackgroundColor, m_baseProgressBarColor);
    RewardDisplay::Show(*GoalScreen::RewardOf(handler), GoalScreen::RewardContext(handler), *m_rewardIcon,
                        *m_rewardText);

    // Progress beyond the goal is cut for display: 7 of 5 reads "5 / 5".
    const int progress = std::min(handler.MissionData().Progress, handler.Goal());
    m_progressText->SetText(fmt::format("{0} / {1}", progress, handler.Goal()));
    // The cast keeps the fraction, so 2 of 4 fills half the bar instead of none. The lower bound
    // of 1 avoids dividing by a goal of zero, and a finished goal fills the bar whatever its
    // numbers say.
    m_progressBarMask->SetFillAmount(finished ? 1 : static_cast<float>(progress) / std::max(handler.Goal(), 1));
}

void GoalCard::Paint(Color background, Color progressBar) {
    m_background->SetColor(background);
    m_progressBar->SetColor(progressBar);
}

RewardBase::OverrideData GoalScreen::RewardContext(const MissionHandler& missionHandler) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    RewardBase::OverrideData context;
    // Only the main currency grows with the world: a factor of 2 and a world multiplier of 1.5
    // give 3. The gems below take their parameter alone.
    context.MainCurrencyFactor =
        parameters.DailyMissionRewardCoinFactor * Shortcuts::Get<WorldManager>()->GetCoinMultiplier();
    context.GemCurrencyFactor = parameters.DailyMissionRewardHCFactor;
    context.RandomData = missionHandler.MissionData().RandomData;
    return context;
}

std::shared_ptr<RewardBase> GoalScreen::RewardOf(const MissionHandler& missionHandler) {
    const std::shared_ptr<RewardBase>& reward = missionHandler.MissionDefinition().Reward;
    return missionHandler.MissionData().Claimed ? reward : RewardBase::OrStandIn(reward, RewardContext(missionHandler));
}

bool GoalScreen::CollectReward(GoalCard& card) {
    const MissionHandlerPtr& handler = card.Handler();
    if (IsPaying() || !handler || !handler->IsWaitingToBeClaimed())
        return false;
    // Begins with the same context as the card's display and adds only what concerns the payment's
    // animation and origin.
    RewardBase::OverrideData context = RewardContext(*handler);
    context.CurrencySpeedFactor = kFlyInSpeed;
    context.DroneProgressBarAnimDelay = kDroneBarDelay;
    context.Origin = Origin();
    // The callback holds its own copy of the handler, since the card may have let go of its
    // pointer by the time the payment ends.
    Pay(*RewardOf(*handler), context, card.CollectButton().Position(), card.IconPosition(),
        [this, handler] { OnAnimationEnd(handler); });
    if (IsCountingDroneParts())
        card.RewardText().Owner().SetActive(false);
    return true;
}

void GoalScreen::OnAnimationEnd(const MissionHandlerPtr& missionHandler) {
    // The quest is finished before the cards are redrawn, so that they reflect its effects. Their
    // descriptions stay as they are, hence the false below.
    FinishQuest(missionHandler);
    // It may have made another card's prize useless.
    for (const Ref<GoalCard>& card : GetComponentsInChildren<GoalCard>()) {
        if (card->Handler() && !card->Handler()->MissionData().Claimed)
            card->UpdateUI(false);
    }
    // Another payment may have begun within this delay. The block is then left alone, and the end
    // of that payment schedules its own release. The delay runs in unscaled time, so a paused game
    // does not hold it up.
    Tween::After(this, kUnblockSeconds, [this] {
        if (!IsPaying())
            Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
    }).Unscaled();
}
