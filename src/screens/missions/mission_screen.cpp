/*
 * Runs a fixed set of mission cards that are filled, emptied and filled again as missions come and
 * go, with countdowns for the next ones in daily mode. A claim passes from the card to
 * GoalScreen's payment; once the mission counts as claimed, VisibleUpdate sees it and lets the
 * card leave. A card without a handler is free, and OnNewMission gives it the next mission. The
 * state of the countdowns and the skip button is read from the saved times on each update, so
 * changing those times is enough to move both.
 */
#include "screens/missions/mission_screen.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/missions/mission_button.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/localisation/countdown.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(MissionWidget);
REGISTER_COMPONENT(MissionTimeWidget);
REGISTER_COMPONENT(MissionScreen);

namespace {

constexpr float kScaleSeconds = 0.3f;
constexpr float kCountdownDelay = 0.5f;
constexpr float kSkipButtonDelay = 0.7f;
constexpr float kGuidanceDelay = 0.5f;

MissionManager& Missions() {
    return *Shortcuts::Get<MissionManager>();
}

// Grows the object from nothing to full size in unscaled time, so it also plays while the game is
// paused.
Tween PopIn(const Ref<Object>& object, float delay = 0) {
    return Tween::Scale(object, 1, kScaleSeconds).From(0).Delay(delay).Unscaled();
}

} // namespace

void MissionWidget::OnShow() {
    // A free card has nothing to draw, and UpdateUI would dereference its null handler.
    if (!m_missionHandler)
        return;
    // The text too, since the language may have changed.
    UpdateUI(true);
    const std::vector<MissionHandlerPtr> finished = Missions().GetFinishedQuests();
    // Just the card of the first finished mission takes part, so that a single button is pointed
    // at even if several can be collected.
    if (Missions().IsFtueFlowInProgress && !finished.empty() && finished.front() == m_missionHandler)
        StartRoutine(FirstFTUERoutine());
}

Routine MissionWidget::FirstFTUERoutine() {
    // The block lives as long as the routine, so input is held back during the delay and comes
    // back once the highlight is up.
    const ScopedInputBlock block;
    m_isShowingFTUE = true;
    co_await RealSeconds(kGuidanceDelay);
    MissionButton::PointAt(CollectButton());
}

void MissionWidget::CollectReward() {
    // A copy, because Leave clears the card's own pointer, while the mission's id is still needed
    // after the claim has started.
    const MissionHandlerPtr handler = m_missionHandler;
    if (!Shortcuts::Get<MissionScreen>()->CollectReward(*this))
        return;
    DaskoTolva::Bridge().TrackDesignEvent("Mission Claim: " + handler->MissionData().MissionId);
    // Only the guided card gets past this. The saved flag keeps MissionButton from starting the
    // guidance again.
    if (std::exchange(m_isShowingFTUE, false)) {
        Shortcuts::Get<FTUEHighlight>()->Hide();
        Missions().IsFtueFlowInProgress = false;
        Shortcuts::SaveData().MissionFTUEShown = true;
    }
}

void MissionWidget::Arrive(MissionHandlerPtr missionHandler) {
    Owner().SetActive(true);
    Init(std::move(missionHandler));
    // A shrink begun by Leave may still be running. It would work against the pop-in and switch
    // the card off at its end.
    m_scaleTween.Kill();
    m_scaleTween = PopIn(Owner());
}

void MissionWidget::Leave() {
    // Cleared before the animation starts, which frees the card at once for OnNewMission and keeps
    // ReleaseClaimedCards from making it leave again on every update. The mission manager hears of
    // it only when the card has shrunk away.
    m_missionHandler = nullptr;
    m_scaleTween.Kill();
    m_scaleTween = Tween::Scale(Owner(), 0, kScaleSeconds).Unscaled().OnComplete([this] {
        Owner().SetActive(false);
        Missions().OnMissionWidgetHidden();
    });
}

void MissionTimeWidget::Describe(Fields& fields) {
    fields.Required("m_text", m_text);
}

void MissionTimeWidget::ShowTimeLeft(TimeSpan left) {
    ShowCountdown(*m_text, left, "ui_next_mission_in_x");
}

void MissionScreen::Describe(Fields& fields) {
    GoalScreen::Describe(fields);
    fields.Required("m_missionWidgetTemplate", m_missionWidgetTemplate);
    fields.Required("m_missionTimeWidgetTemplate", m_missionTimeWidgetTemplate);
    fields.Required("m_newMissionsTextTemplate", m_newMissionsTextTemplate);
    fields.Required("m_widgetContainer", m_widgetContainer);
    fields.Required("m_skipTimeButton", m_skipTimeButton);
    fields.Operation("SkipTimes", this, &MissionScreen::SkipTimes);
}

void MissionScreen::OnCreate() {
    Shortcuts::InitSingleton(this);
    GoalScreen::OnCreate();
}

void MissionScreen::OnShow() {
    // Holds back the pop-in for the first update after a show, so countdowns that were already due
    // to be seen appear at once.
    m_shallAnimateTimeWidget = false;
    if (m_missionWidgets.empty())
        CreateCards();
    for (const Ref<MissionWidget>& card : m_missionWidgets)
        card->OnShow();

    // Recorded here so that UpdateSkipButton finds no change on its first run and does not animate
    // a button that is already in place.
    m_isSkipOffered = MissionManager::IsDailyMode() && !Shortcuts::SaveData().NextMissionTimes.empty();
    // A tween cut short could have left the button small, so it is stopped before the full scale
    // is restored.
    m_skipButtonTween.Kill();
    m_skipTimeButton->SetLocalScale(1);
    m_skipTimeButton->SetActive(m_isSkipOffered);
}

void MissionScreen::CreateCards() {
    const auto& active = Shortcuts::SaveData().ActiveMissions;
    // The number of cards does not depend on how many missions are active. A slot that is missing,
    // null or without a handler gives a free, inactive card for a later mission.
    for (std::size_t i = 0; i < MissionManager::MISSION_COUNT; ++i) {
        const Ref<MissionWidget> card = Instantiate(m_missionWidgetTemplate, m_widgetContainer);
        const auto handler =
            i < active.size() && active[i] ? Missions().MissionDataToHandler().Find(*active[i]) : nullptr;
        if (handler)
            card->Init(handler);
        card->Owner().SetActive(handler != nullptr);
        m_missionWidgets.push_back(card);
    }
    if (MissionManager::IsDailyMode()) {
        // Countdowns exist in daily mode alone; elsewhere the empty vector tells the other methods
        // to leave out that part.
        for (int i = 0; i < MissionManager::MISSION_COUNT; ++i)
            m_missionTimeWidgets.push_back(Instantiate(m_missionTimeWidgetTemplate, m_widgetContainer));
    } else if (MissionManager::IsListMode()) {
        Instantiate(m_newMissionsTextTemplate, m_widgetContainer);
    }
    // Subscribed here because the cards are made once. Missions that came before the first show
    // are found in ActiveMissions above.
    Missions().OnNewMission.Add(this, &MissionScreen::OnNewMission);
}

void MissionScreen::OnNewMission(const MissionHandlerPtr& handler) {
    // It may come in the very frame of a claim's end.
    ReleaseClaimedCards();
    const auto free = std::ranges::find_if(m_missionWidgets, [](const auto& card) { return !card->Handler(); });
    // With every card taken, the new mission gets no card here.
    if (free == m_missionWidgets.end())
        return;
    (*free)->Arrive(handler);
    // Moves the card to the last place before the countdowns. With cards at 0 to 2 and the first
    // countdown at 3, card 0 goes to 2; the other two move up and the countdown stays at 3, hence
    // the minus one.
    if (!m_missionTimeWidgets.empty())
        (*free)->Owner().SetSiblingIndex(m_missionTimeWidgets.front()->Owner().SiblingIndex() - 1);
}

void MissionScreen::VisibleUpdate() {
    ReleaseClaimedCards();
    if (m_missionTimeWidgets.empty())
        return;
    UpdateSkipButton();
    UpdateCountdowns();
}

void MissionScreen::ReleaseClaimedCards() {
    for (const Ref<MissionWidget>& card : m_missionWidgets) {
        // Leave clears the handler, so each claimed card passes this test once.
        if (card->Handler() && card->Handler()->MissionData().Claimed)
            card->Leave();
    }
}

void MissionScreen::UpdateSkipButton() {
    const bool waiting = !Shortcuts::SaveData().NextMissionTimes.empty();
    // Stores the new state and goes on only if it differs from the old one; otherwise the tween
    // would restart on every update.
    if (std::exchange(m_isSkipOffered, waiting) == waiting)
        return;
    m_skipButtonTween.Kill();
    if (waiting) {
        m_skipTimeButton->SetActive(true);
        m_skipButtonTween = PopIn(m_skipTimeButton, kSkipButtonDelay).Ease(Ease::OutBack);
    } else {
        // The button is switched off only after it has shrunk, or the animation would not be seen.
        m_skipButtonTween = Tween::Scale(m_skipTimeButton, 0, kScaleSeconds)
                                .Ease(Ease::InBack)
                                .Unscaled()
                                .OnComplete([button = m_skipTimeButton] { button->SetActive(false); });
    }
}

void MissionScreen::UpdateCountdowns() {
    const std::vector<DateTime>& times = MissionManager::NextMissionTimes();
    const DateTime now = DateTime::Now();
    // The first countdown card takes the first time, and so on; cards beyond the list are hidden.
    // With three cards and one time, only the first is seen.
    for (std::size_t i = 0; i < m_missionTimeWidgets.size(); ++i) {
        MissionTimeWidget& card = *m_missionTimeWidgets[i];
        const bool shown = i < times.size();
        // Must come before SetActive, since it looks for a card that is still off and about to be
        // switched on. After that call, no card would pop in.
        if (shown && !card.Owner().IsActiveSelf() && m_shallAnimateTimeWidget)
            PopIn(card.Owner(), kCountdownDelay);
        card.Owner().SetActive(shown);
        if (shown)
            card.ShowTimeLeft(times[i] - now);
    }
    m_shallAnimateTimeWidget = true;
}

void MissionScreen::SkipTimes() {
    // The times are set to now and not removed, so the skip button stays until the list itself has
    // been emptied.
    std::ranges::fill(Shortcuts::SaveData().NextMissionTimes, DateTime::Now());
}

void MissionScreen::FinishQuest(const MissionHandlerPtr& missionHandler) {
    Missions().FinishQuest(missionHandler);
}
