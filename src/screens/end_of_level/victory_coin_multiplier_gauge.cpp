#include "screens/end_of_level/victory_coin_multiplier_gauge.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/end_of_level/gauge_dial.h"
#include "services/ads/rewarded_ad_button.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/views/ui_view.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(VictoryCoinMultiplierGauge);

namespace {

constexpr float kBullseyeMultiplier = 3;
/// The arc's centre lies just below its marks, so that the shorter way between them is over the top.
constexpr float kCentreDrop = 0.07f;

} // namespace

void VictoryCoinMultiplierGauge::OnClick() {
    // The button is still there while the coins fly, and must not pay again.
    if (std::exchange(m_paused, true))
        return;
    if (Shortcuts::LevelManager().CurrentLevelIndex() < Shortcuts::GameParameters().CoinsMultiplierFree.Value())
        ClaimReward();
    else
        m_rvButton->OnClick();
}

int VictoryCoinMultiplierGauge::GetCoinReward(float sectorMultiplier) const {
    const int earned = Shortcuts::Get<LevelLogic>()->GetCurrentLevelCoinsEarned(true);
    return Math::RoundToInt(static_cast<float>(earned) * sectorMultiplier);
}

void VictoryCoinMultiplierGauge::ClaimReward() {
    if (m_multiplierSector >= kBullseyeMultiplier)
        m_bullseyePrompt->Play();
    m_multiplierText->SetText(fmt::format("x{}", m_multiplierSector));
    m_multiplierPrompt->Play();
    PayGaugeReward(*m_currencyFXUI, [this] { GoToLobby(); });
}

void VictoryCoinMultiplierGauge::GoToLobby() {
    // The player may have gone on while the coins were flying.
    if (GameStateManager& states = Shortcuts::GameStateManager();
        states.State() == EGameState::VICTORY && !states.IsChanging())
        states.SetState(EGameState::LOBBY);
}

void VictoryCoinMultiplierGauge::Describe(Fields& fields) {
    CoinOffer::Describe(fields);
    fields.Required("m_multiplier", m_multiplier);
    fields.Required("m_rvButton", m_rvButton);
    fields.Required("m_dial", m_dial);
    fields.Required("m_cursor", m_cursor);
    fields.Required("m_cursorStart", m_cursorStart);
    fields.Required("m_cursorEnd", m_cursorEnd);
    fields.Required("m_currencyFXUI", m_currencyFXUI);
    fields.Required("m_bullseyePrompt", m_bullseyePrompt);
    fields.Required("m_multiplierPrompt", m_multiplierPrompt);
    fields.Required("m_multiplierText", m_multiplierText);
    fields.Operation("OnClick", this, &VictoryCoinMultiplierGauge::OnClick);
    fields.Operation("ClaimReward", this, &VictoryCoinMultiplierGauge::ClaimReward);
    fields.Operation("OnClaimFail", this, &VictoryCoinMultiplierGauge::OnClaimFail);
    fields.Operation("GoToLobby", this, &VictoryCoinMultiplierGauge::GoToLobby);
}

void VictoryCoinMultiplierGauge::OnStart() {
    if (Shortcuts::GameParameters().CoinsMultiplierInEOL.Value()) {
        Shortcuts::GameStateManager().RegisterOnExitState(EGameState::VICTORY,
                                                          {this, &VictoryCoinMultiplierGauge::OnExitVictory});
    }
}

void VictoryCoinMultiplierGauge::OnShow() {
    m_swing.Restart();
    m_paused = false;
}

void VictoryCoinMultiplierGauge::VisibleUpdate() {
    if (m_paused)
        return;
    if (m_swing.Advance()) {
        m_multiplierSector = m_multiplier.at(m_swing.Sector());
        SetCoinReward(GetCoinReward(m_multiplierSector));
        m_dial->Light(m_swing.Sector());
    }
    PlaceCursor();
}

void VictoryCoinMultiplierGauge::PlaceCursor() const {
    const Vec3 centre =
        (m_cursorStart->LocalPosition() + m_cursorEnd->LocalPosition()) / 2.0f - Math::kUp * kCentreDrop;
    const Vec3 from = m_cursorStart->LocalPosition() - centre;
    const Vec3 to = m_cursorEnd->LocalPosition() - centre;
    const float along = m_swing.Position();
    const float angle =
        Math::LerpAngle(std::atan2(from.y, from.x) * Math::kRadToDeg, std::atan2(to.y, to.x) * Math::kRadToDeg, along) *
        Math::kDegToRad;
    const float radius = Math::Lerp(glm::length(from), glm::length(to), along);
    m_cursor->SetLocalPosition(centre + Vec3(std::cos(angle), std::sin(angle), 0) * radius);
}

void VictoryCoinMultiplierGauge::OnExitVictory() {
    for (const Ref<UIAnimationPlayer>& prompt : {m_bullseyePrompt, m_multiplierPrompt}) {
        prompt->Stop();
        prompt->Owner().SetLocalScale(0);
    }
    GetUIView()->Hide();
}
