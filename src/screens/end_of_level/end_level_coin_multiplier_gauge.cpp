/*
 * Swings a needle over the multipliers and offers the reward of the sector it is in. A tap stops
 * the needle and passes on to the video button; after that either ClaimReward pays the amount last
 * shown, or OnClaimFail lets the needle swing again. m_paused ties this together: while it is set,
 * the needle, the reward and the timer stand still and further taps are ignored.
 */
#include "screens/end_of_level/end_level_coin_multiplier_gauge.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "screens/end_of_level/gauge_dial.h"
#include "services/ads/rewarded_ad_button.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/views/ui_view.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(EndLevelCoinMultiplierGauge);

namespace {

constexpr float kNeedleReach = 88; ///< Degrees to either side.

} // namespace

bool EndLevelCoinMultiplierGauge::IsDue() const {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const bool isAlternateLevel = Shortcuts::Get<LevelLogic>()->WasAlternateRun();
    return parameters.EnableCoinMultiplierGauge && !parameters.CoinsMultiplierInEOL && !isAlternateLevel &&
           IsPastFirstLevels() && IsWorthAVideo();
}

void EndLevelCoinMultiplierGauge::TryShow() {
    if (IsDue())
        Offer();
}

void EndLevelCoinMultiplierGauge::OnClick() {
    // The button is still there while the coins fly, and must not pay again.
    if (!std::exchange(m_paused, true))
        m_rvButton->OnClick();
}

void EndLevelCoinMultiplierGauge::ClaimReward() {
    // The view stays until the coins have landed. The needle is still held then, so the reward
    // cannot change between the tap and the payment.
    PayGaugeReward(*m_currencyFXUI, [this] { GetUIView()->Hide(); });
}

void EndLevelCoinMultiplierGauge::Describe(Fields& fields) {
    TimedCoinOffer::Describe(fields);
    fields.Required("m_multiplier", m_multiplier);
    fields.Required("m_rvButton", m_rvButton);
    fields.Required("m_dial", m_dial);
    fields.Required("m_cursor", m_cursor);
    fields.Required("m_currencyFXUI", m_currencyFXUI);
    fields.Optional("m_makeDisappear", m_makeDisappear);
    fields.Operation("OnClick", this, &EndLevelCoinMultiplierGauge::OnClick);
    fields.Operation("ClaimReward", this, &EndLevelCoinMultiplierGauge::ClaimReward);
    fields.Operation("OnClaimFail", this, &EndLevelCoinMultiplierGauge::OnClaimFail);
}

void EndLevelCoinMultiplierGauge::OnStart() {
    // In this mode the gauge neither follows the lobby nor switches itself off at the start.
    if (Shortcuts::GameParameters().CoinsMultiplierInEOL.Value())
        return;
    Shortcuts::GameStateManager().RegisterOnExitState(EGameState::LOBBY,
                                                      {this, &EndLevelCoinMultiplierGauge::OnExitLobby});
    Owner().SetActive(false);
}

void EndLevelCoinMultiplierGauge::OnShow() {
    m_swing.Restart();
    // Undoes the stop made when the view was last hidden; without this the needle would stay
    // still.
    m_paused = false;
    // A gauge that does not disappear never updates its ring later, so it is filled once here.
    if (!m_makeDisappear)
        ShowFullTimer();
}

void EndLevelCoinMultiplierGauge::VisibleUpdate() {
    if (m_paused)
        return;
    // The reward and the lit sector are renewed only when the swing reports a step, while the
    // needle below moves on each update.
    if (m_swing.Advance()) {
        SetCoinReward(GetCoinReward(m_multiplier.at(m_swing.Sector())));
        m_dial->Light(m_swing.Sector());
    }
    // The position runs from one side to the other: 0 turns the needle to 88 degrees, 0.25 to 44,
    // 0.5 to upright and 1 to -88.
    m_cursor->SetLocalEulerAngles({0, 0, Math::Lerp(kNeedleReach, -kNeedleReach, m_swing.Position())});
    if (m_makeDisappear) {
        ShowTimeLeft();
        CountDown();
    }
}

void EndLevelCoinMultiplierGauge::OnExitLobby() {
    // A stopped gauge may be waiting for its video or its coins, so it is left alone; ClaimReward
    // hides it once the coins are in.
    if (!m_paused && Owner().IsActive())
        GetUIView()->Hide();
}
