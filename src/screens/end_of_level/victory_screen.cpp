#include "screens/end_of_level/victory_screen.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "screens/end_of_level/coin_offer.h"
#include "screens/end_of_level/piggy_bank_victory_widget.h"
#include "screens/win_streak/win_streak_ui.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(VictoryScreen);

namespace {

// The streak's bar and the gauge have the same place. With both, the result shrinks and the bar moves up into the gap.
constexpr float kCrowdedResultScale = 0.8f;
constexpr float kCrowdedStreakLift = 420;

} // namespace

bool VictoryScreen::ShowsGauge() {
    return Shortcuts::GameParameters().CoinsMultiplierInEOL.Value() && CoinOffer::IsPastFirstLevels();
}

void VictoryScreen::GoToLobby() {
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
}

void VictoryScreen::HideScreen() {
    m_isHidden = true;
    m_victoryGauge->SetActive(false);
    GoToLobby();
}

void VictoryScreen::Describe(Fields& fields) {
    fields.Required("m_hideDelay", m_hideDelay);
    fields.Required("m_piggyBankVictoryWidget", m_piggyBankVictoryWidget);
    fields.Required("m_piggyBankIcon", m_piggyBankIcon);
    fields.Required("m_victoryGauge", m_victoryGauge);
    fields.Optional("m_winStreakUI", m_winStreakUI);
    fields.Required("m_result", m_result);
    fields.Required("m_continueButton", m_continueButton);
    fields.Operation("GoToLobby", this, &VictoryScreen::GoToLobby);
    fields.Operation("HideScreen", this, &VictoryScreen::HideScreen);
}

void VictoryScreen::OnShow() {
    m_victoryGauge->SetActive(ShowsGauge());
    m_continueButton->SetActive(!ShowsGauge() && !ShowsWinStreak());
    UIViewManager::HideView("IngameScreen");
    m_shownTime = Time::Now();
    m_isHidden = false;

    m_piggyBankVictoryWidget->Owner().SetActive(false);
    m_piggyBankIcon->SetActive(false);
    StartRoutine(m_piggyBankVictoryWidget->GaugeAnimation());

    if (m_winStreakUI) {
        m_winStreakUI->Owner().SetActive(ShowsWinStreak());
        m_winStreakUI->Owner().SetLocalScale(0);
        const bool isCrowded = ShowsWinStreak() && ShowsGauge();
        m_result->SetLocalScale(isCrowded ? kCrowdedResultScale : 1);
        m_winStreakUI->Owner().SetLocalPosition({0, isCrowded ? kCrowdedStreakLift : 0, 0});
    }
    if (ShowsWinStreak()) {
        m_winStreakUI->Setup();
        Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
        m_winStreakUI->PlayPopupAnimation();
    }
}

void VictoryScreen::OnUpdate() {
    if (!m_isHidden && Time::Now() > m_shownTime + m_hideDelay && !ShowsWinStreak() && !ShowsGauge())
        HideScreen();
}

bool VictoryScreen::ShowsWinStreak() const {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    return m_winStreakUI && parameters.WinStreakEnabled.Value() &&
           Shortcuts::LevelManager().CurrentLevelIndex() >= parameters.WinStreakFirstLevel.Value();
}
