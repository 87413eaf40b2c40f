#include "world/level/start_level_trigger.h"

#include "combat/player/is_player.h"
#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/physics/collider.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "world/level/level_logic.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(StartLevelTrigger);

namespace {

constexpr float kScaleSeconds = 0.3f;

} // namespace

void StartLevelTrigger::Describe(Fields& fields) {
    fields.Required("m_progressImage", m_progressImage);
    fields.Required("m_levelText", m_levelText);
}

void StartLevelTrigger::OnStart() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &StartLevelTrigger::OnLevelStart});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &StartLevelTrigger::Refresh});
    Refresh();
}

void StartLevelTrigger::Refresh() {
    // A world's first level cannot be played from the world before it.
    Owner().SetActive(!WorldManager::IsFlightDue());
    m_progress = 0;
    m_inTrigger = false;
    m_progressImage->SetFillAmount(0);
    m_levelText->SetTextFast("ui_start_level_x", Shortcuts::LevelManager().CurrentLevelIndex() + 1);
    m_scaling.Kill();
    m_secondsUntilOpen = Owner().LocalScale().x < 1 ? kScaleSeconds : 0;
    // The tutorial may stop the game here, to show where to go next.
    m_scaling = Tween::Scale(Owner(), 1, kScaleSeconds).Ease(Ease::OutBack).Unscaled();
}

void StartLevelTrigger::OnTriggerEnter(Collider& other) {
    m_visit.OnContact(other);
    OnTriggerStay(other);
}

void StartLevelTrigger::OnTriggerStay(Collider& other) {
    // A player whom the zone grows under has not stepped into it.
    const bool isOpen = Shortcuts::GameStateManager().State() == EGameState::LOBBY && m_secondsUntilOpen <= 0;
    if (IsPlayer(other))
        m_inTrigger = m_visit.Counts(other, isOpen);
}

void StartLevelTrigger::OnTriggerExit(Collider& other) {
    if (IsPlayer(other))
        m_inTrigger = false;
}

void StartLevelTrigger::OnUpdate() {
    m_secondsUntilOpen -= Time::Delta();
    GameStateManager& states = Shortcuts::GameStateManager();
    if (states.State() != EGameState::LOBBY || (m_inTrigger ? m_progress >= 1 : m_progress <= 0))
        return;
    m_progress += m_inTrigger ? Time::Delta() : -Time::Delta();
    m_progressImage->SetFillAmount(m_progress);
    if (m_inTrigger && m_progress >= 1) {
        // Only the start button offers the arena; from here it is always the regular level.
        Shortcuts::Get<LevelLogic>()->ForceSetLevelBonus(false);
        states.SetState(EGameState::INGAME);
    }
}

void StartLevelTrigger::OnLevelStart() {
    m_scaling.Kill();
    m_scaling =
        Tween::Scale(Owner(), 0, kScaleSeconds).Ease(Ease::InBack).OnComplete([this] { Owner().SetActive(false); });
}
