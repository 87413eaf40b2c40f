#include "screens/lobby/lobby_controls.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(LobbyControls);
REGISTER_COMPONENT(RestsBeforeScreens);

namespace {

constexpr float kFadeSeconds = 0.3f;

} // namespace

void LobbyControls::Describe(Fields& fields) {
    fields.Optional("m_inFights", m_inFights);
}

bool LobbyControls::IsAtHome() const {
    return (m_inFights || LobbyFloor::IsOpen()) && !LobbyFloor::IsPlayerAway();
}

void LobbyControls::OnUpdate() {
    m_alpha = Math::MoveTowards(m_alpha, IsAtHome() ? 1.f : 0.f, Time::UnscaledDelta() / kFadeSeconds);
}

void LobbyControls::Affect(CanvasState& state) const {
    state.alpha *= m_alpha;
    if (!IsAtHome())
        state.interactable = state.blocksTouches = false;
}

void AwayInDefeat::OnCreate() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::GAMEOVER, {this, &AwayInDefeat::OnEnterGameOver});
    states.RegisterOnExitState(EGameState::GAMEOVER, {this, &AwayInDefeat::OnExitGameOver});
}

void AwayInDefeat::OnEnterGameOver() {
    GetUIView()->Hide(true);
}

void AwayInDefeat::OnExitGameOver() {
    GetUIView()->Show();
}

void RestsBeforeScreens::Describe(Fields& fields) {
    fields.Required("m_background", m_background);
    fields.Required("m_sparkle", m_sparkle);
    fields.Required("m_restingColor", m_restingColor);
}

void RestsBeforeScreens::OnUpdate() {
    const bool rests = LobbyFloor::IsPausing();
    m_sparkle->SetAlpha(rests ? 0 : 1);
    if (!rests && m_usualColor) {
        m_background->SetColor(*m_usualColor);
        m_usualColor.reset();
    }
    // The next level's look may come meanwhile.
    if (rests && m_background->GetColor() != m_restingColor) {
        m_usualColor = m_background->GetColor();
        m_background->SetColor(m_restingColor);
    }
}
