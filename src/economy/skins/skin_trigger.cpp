/*
 * Opens the skin tab of the inventory when the player's visit to the circle begins, and shrinks or
 * grows the circle as the game state changes. The physics callbacks feed `m_visit`, and
 * `OnTriggerStay` acts only once `Begins` agrees. `m_isEnabled` goes false as soon as a level
 * starts, but true again only when the growing tween has completed in the lobby.
 */
#include "economy/skins/skin_trigger.h"

#include "combat/player/is_player.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/physics/collider.h"
#include "screens/inventory/inventory_tab.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(SkinTrigger);

namespace {

constexpr float kScaleSeconds = 0.5f;

} // namespace

void SkinTrigger::Describe(Fields& fields) {
    fields.Required("m_circleImage", m_circleImage);
    fields.Required("m_circleColorEntered", m_circleColorEntered);
}

void SkinTrigger::OnCreate() {
    // Read before the scale can be set to 0 below, since `OnReset` grows the circle back to this
    // size.
    m_baseScale = Owner().LocalScale();
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &SkinTrigger::OnGameStart});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &SkinTrigger::OnReset});
    // A room bought during a fight brings its circle shut.
    if (states.State() == EGameState::INGAME) {
        m_isEnabled = false;
        Owner().SetLocalScale(0);
    }
}

void SkinTrigger::OnStart() {
    m_originalCircleColor = m_circleImage->GetColor();
}

void SkinTrigger::OnGameStart() {
    m_isEnabled = false;
    // A growing tween left running would complete during the level and enable the circle again.
    m_scaleTween.Kill();
    m_scaleTween = Tween::Scale(Owner(), 0, kScaleSeconds).Ease(Ease::InBack);
    m_circleImage->SetColor(m_originalCircleColor);
}

void SkinTrigger::OnReset() {
    m_scaleTween.Kill();
    m_scaleTween = Tween::Scale(Owner(), m_baseScale, kScaleSeconds).Ease(Ease::OutBack).OnComplete([this] {
        m_isEnabled = true;
    });
}

void SkinTrigger::OnPlayerEnter() {
    const Ref<InventoryTab> tabs = Shortcuts::Get<InventoryTab>();
    if (!tabs)
        return;
    tabs->ShowTab(InventoryTab::ETabType::SKIN);
    UIViewManager::ShowView(InventoryTab::kViewName);
}

void SkinTrigger::OnTriggerEnter(Collider& other) {
    m_visit.OnContact(other);
}

void SkinTrigger::OnTriggerStay(Collider& other) {
    if (!m_visit.Begins(other, m_isEnabled))
        return;
    OnPlayerEnter();
    m_circleImage->SetColor(m_circleColorEntered);
}

void SkinTrigger::OnTriggerExit(Collider& other) {
    // If a level start disabled the circle around the player, `OnGameStart` has already put the
    // color back.
    if (m_isEnabled && IsPlayer(other))
        m_circleImage->SetColor(m_originalCircleColor);
}
