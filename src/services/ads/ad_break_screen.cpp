/*
 * Counts down to an interstitial ad, filling a mask and sounding each new second. Enabling the
 * component restarts the countdown, updates advance it unless another ad holds it up, and its end
 * asks the ad manager for the ad and hides the view.
 */
#include "services/ads/ad_break_screen.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "services/ads/ad_manager.h"
#include "services/ads/dasko_tolva_ad_handler.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(AdBreakScreen);

void AdBreakScreen::Describe(Fields& fields) {
    fields.Required("m_mask", m_mask);
    fields.Optional("m_smoothing", m_smoothing);
    fields.Required("m_timerText", m_timerText);
    fields.Optional("m_secondSound", m_secondSound);
}

void AdBreakScreen::OnCreate() {
    Shortcuts::InitSingleton(this);
    // Entering a game uses up the remaining wait, so the next update that is not held up asks for
    // the ad.
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, [this] { m_adTimer = m_adDelay; }});
}

void AdBreakScreen::OnEnable() {
    m_adTimer = 0;
    m_adDelay = Shortcuts::GameParameters().AdBreakTime.Value();
    m_isTimerEnabled = true;
    // Reset before ShowSecondsLeft, so that the first number counts as a change and is sounded.
    m_secondsLeft = 0;
    m_currentVelocity = 0;
    m_mask->SetFillAmount(0);
    ShowSecondsLeft();
}

void AdBreakScreen::OnUpdate() {
    // This component goes on running while the view fades out. A video is pending until its reward, and then plays on.
    if (!m_isTimerEnabled || Shortcuts::Get<AdManager>()->IsRewardedAdPending() || DaskoTolvaAdHandler::IsAdPlaying())
        return;
    m_adTimer += Time::Delta();
    // A delay of 0 counts as complete, which avoids dividing by zero.
    const float progress = m_adDelay > 0 ? m_adTimer / m_adDelay : 1;
    // The mask trails the true progress, with its velocity kept between frames. The timer, not the
    // mask, ends the countdown.
    m_mask->SetFillAmount(
        Math::SmoothDamp(m_mask->FillAmount(), progress, m_currentVelocity, m_smoothing, Time::Delta()));
    ShowSecondsLeft();
    if (m_adTimer >= m_adDelay)
        AskForInterstitial();
}

void AdBreakScreen::AskForInterstitial() {
    // Stops further updates from asking again; OnEnable sets it back.
    m_isTimerEnabled = false;
    Shortcuts::Get<AdManager>()->ShowInterstitialAfterAdBreak();
    UIViewManager::HideView(kViewName);
}

void AdBreakScreen::ShowSecondsLeft() {
    // Rounds up, so 2.1 seconds left reads as 3, and an overrun reads as 0, which stays silent.
    const int seconds = std::max(Math::CeilToInt(m_adDelay - m_adTimer), 0);
    m_timerText->SetText(I18n::GetString("ad_break_countdown", seconds));
    if (std::exchange(m_secondsLeft, seconds) != seconds && seconds > 0)
        Audio::Play(m_secondSound);
}
