/*
 * Holds what the coin offers have in common: the amount with its text, the payment, and a
 * countdown for those that leave by themselves. A timed offer is opened with Offer, which fills
 * the timer; its subclass then calls ShowTimeLeft and CountDown on its visible updates.
 */
#include "screens/end_of_level/coin_offer.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/views/ui_view.h"
#include "world/game_logic.h"
#include "world/level/level_logic.h"

bool CoinOffer::IsPastFirstLevels() {
    // The minimum is inclusive and is compared with the level index as it is: with a minimum of 3,
    // index 2 is too early and index 3 passes.
    return Shortcuts::GameParameters().FirstRVMinimumLevel.Value() <= Shortcuts::LevelManager().CurrentLevelIndex();
}

void CoinOffer::Describe(Fields& fields) {
    fields.Required("m_coinText", m_coinText);
}

void CoinOffer::SetCoinReward(int reward) {
    m_coinReward = reward;
    m_coinText->SetText(fmt::format("+{}", reward));
}

void CoinOffer::PayGaugeReward(CurrencyFXUI& flyIn, std::function<void()> onEnd) const {
    Shortcuts::Get<GameLogic>()->EnableGlobalCoinMagnetThisLevel();
    Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Source,
                                                          "soft_currency", static_cast<float>(m_coinReward), "reward",
                                                          "levelEndCoinMultiplierGauge");
    flyIn.Play(m_coinReward, true, std::move(onEnd));
}

void TimedCoinOffer::Describe(Fields& fields) {
    CoinOffer::Describe(fields);
    fields.Required("m_timerImage", m_timerImage);
    fields.Optional("m_timerColorGradient", m_timerColorGradient);
}

int TimedCoinOffer::ExtraCoins(float multiplier) {
    // The coins already earned are not paid again, hence the minus one: a multiplier of 3 on 40
    // coins adds 80, and a multiplier of 1 adds nothing.
    return Math::RoundToInt((multiplier - 1) * static_cast<float>(Shortcuts::Get<LevelLogic>()->CoinEarnedThisLevel));
}

void TimedCoinOffer::Offer() {
    if (!IsPastFirstLevels())
        return;
    // The subclasses may switch their object off while they wait, so it has to be active before
    // its view can show.
    Owner().SetActive(true);
    GetUIView()->Show();
    m_disappearTimer = Shortcuts::GameParameters().EndLevelCoinMultiplierDuration.Value();
}

void TimedCoinOffer::ShowTimeLeft() const {
    // The ring shows the share that is left: 6 seconds of 8 fill it to 0.75.
    ShowTimer(m_disappearTimer / Shortcuts::GameParameters().EndLevelCoinMultiplierDuration.Value());
}

void TimedCoinOffer::CountDown() {
    // The time is tested before it is reduced, so the view leaves on the update after the timer
    // drops below zero. A player who walks away ends the offer at once, whatever time is left.
    if (m_disappearTimer < 0 || LobbyFloor::IsPlayerAway())
        GetUIView()->Hide();
    else if (!LobbyFloor::IsTaken() && !LobbyFloor::HasPanel())
        m_disappearTimer -= Time::Delta();
}

void TimedCoinOffer::ShowTimer(float fill) const {
    m_timerImage->SetFillAmount(fill);
    m_timerImage->SetColor(m_timerColorGradient.Evaluate(m_timerImage->FillAmount()));
}
