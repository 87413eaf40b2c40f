#include "screens/hud/in_game_screen.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/canvas/graphic.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "world/level/level_logic.h"
#include "world/modes/bonus_level_manager.h"
#include "world/modes/infinite_mode.h"

REGISTER_COMPONENT(InGameScreen);

namespace {

/// Of game time, which a choice of powerups stops before it has run out.
constexpr float kLevelStartDelay = 0.15f;

} // namespace

void InGameScreen::Describe(Fields& fields) {
    fields.Required("m_levelProgressBar", m_levelProgressBar);
    fields.Required("m_bonusLevelPanel", m_bonusLevelPanel);
    fields.Required("m_infiniteModePanel", m_infiniteModePanel);
    fields.Required("m_infiniteModeCounter", m_infiniteModeCounter);
    fields.Required("m_infiniteModeCounterAnim", m_infiniteModeCounterAnim);
    fields.Optional("m_counterImages", m_counterImages);
    fields.Required("m_waveProgressBar", m_waveProgressBar);
    fields.Optional("m_levelStartSound", m_levelStartSound);
}

void InGameScreen::OnStart() {
    m_bonusLevelPanel->SetActive(false);
    ShowInfinitePanel(false);
    if (const auto arena = Shortcuts::Get<BonusLevelManager>()) {
        arena->OnBonusLevelLoaded.Add(this, &InGameScreen::OnBonusLevelLoaded);
        arena->OnBonusLevelExit.Add(this, &InGameScreen::OnBonusLevelExit);
    }
    if (const auto infinite = Shortcuts::Get<InfiniteMode>())
        infinite->OnEndInfiniteMode.Add(this, &InGameScreen::OnEndInfiniteMode);
    for (const Ref<Graphic>& graphic : m_counterImages)
        m_counterImageColors.push_back(graphic->GetColor());
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &InGameScreen::OnEnterIngame});
    states.RegisterOnExitState(EGameState::INGAME, {this, [this] { m_levelStart.Stop(); }});
}

void InGameScreen::OnEnterIngame(EGameState /*newState*/, EGameState oldState) {
    // A revive goes on with the same level.
    if (oldState != EGameState::GAMEOVER)
        m_levelStart = BehaviourExt::InvokeAfter(this, kLevelStartDelay, [this] { Audio::Play(m_levelStartSound); });
}

void InGameScreen::OnShow() {
    const bool infinite = InfiniteMode::IsRunning();
    m_levelProgressBar->SetActive(!infinite && !Shortcuts::Get<LevelLogic>()->IsCurrentLevelBonus());
    m_waveProgressBar->SetActive(infinite);
    if (!infinite)
        return;
    ShowInfinitePanel(true);
    for (std::size_t i = 0; i < m_counterImageColors.size(); ++i)
        m_counterImages[i]->SetColor(m_counterImageColors[i]);
    m_infiniteModeCounterAnim->Play();
}

void InGameScreen::ShowBonusPanel(bool shown) {
    m_levelProgressBar->SetActive(!shown);
    m_bonusLevelPanel->SetActive(shown);
}

void InGameScreen::ShowInfinitePanel(bool shown) {
    m_infiniteModePanel->SetActive(shown);
    m_infiniteModeCounter->SetActive(shown);
}
