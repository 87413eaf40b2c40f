/*
 * Opens a named screen when the player's visit to the circle begins, and closes it when a level
 * starts, when the game is over or, under some conditions, when he steps out. The trigger
 * callbacks pass through `m_visit` and `m_isEnabled`, while the game state drives the circle's
 * tween. Disabling takes effect at once, but enabling waits until the circle has grown back.
 * `RemoveCircle` empties `m_circleImage`, so code that runs after creation tests it before use.
 */
#include "economy/upgrades/upgrade_trigger.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/physics/collider.h"
#include "screens/weapons/weapon_upgrade_controller.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(UpgradeTrigger);

namespace {

/// Up to here, a screen follows a player who has never bought anything out of its circle.
constexpr int kLastInsistentLevelIndex = 3;

} // namespace

void UpgradeTrigger::Describe(Fields& fields) {
    fields.Required("m_circleImage", m_circleImage);
    fields.Optional("m_circleColorEntered", m_circleColorEntered);
    fields.Required("m_upgradeScreenName", m_upgradeScreenName);
}

void UpgradeTrigger::OnCreate() {
    // Has to be read before `OnGameStart` below can begin to shrink the circle.
    m_baseScale = m_circleImage->Owner().LocalScale();

    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &UpgradeTrigger::OnGameStart});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &UpgradeTrigger::OnReset});
    states.RegisterOnEnterState(EGameState::GAMEOVER, {this, &UpgradeTrigger::HideScreen});
    states.RegisterOnExitState(EGameState::INGAME, {this, &UpgradeTrigger::OnLevelEnd});
    if (Shortcuts::GameParameters().RoomsNewUnlockMandatory)
        Shortcuts::Get<PlayerController>()->OnSectionUnlocked.Add(this, &UpgradeTrigger::OnSectionUnlocked);
    // A room bought during a fight brings its circles and merchants closed, like all the others then.
    if (states.State() == EGameState::INGAME)
        OnGameStart(EGameState::INGAME, EGameState::INGAME);
}

// The event is static and does not belong to this component, so adding here and removing in
// `OnDisable` must stay paired.
void UpgradeTrigger::OnEnable() {
    WeaponUpgradeController::OnWeaponFTUEUpgraded.Add(this, &UpgradeTrigger::OnWeaponFTUEUpgraded);
}

void UpgradeTrigger::OnDisable() {
    WeaponUpgradeController::OnWeaponFTUEUpgraded.Remove(this, &UpgradeTrigger::OnWeaponFTUEUpgraded);
}

// `OnCreate` may already have disabled the trigger. The stored color is still empty then, so
// `RestoreCircleColor` leaves the image alone and its own color can be read here.
void UpgradeTrigger::OnStart() {
    if (m_circleImage)
        m_originalCircleColor = m_circleImage->GetColor();
}

void UpgradeTrigger::OnWeaponFTUEUpgraded() {
    if (Shortcuts::GameParameters().RevampedLightOnBoarding)
        DisableUpgradeTrigger();
}

void UpgradeTrigger::OnTriggerEnter(Collider& other) {
    m_visit.OnContact(other);
}

void UpgradeTrigger::OnTriggerStay(Collider& other) {
    if (!m_visit.Begins(other, m_isEnabled))
        return;
    OnPlayerEnter();
    // Tested after `OnPlayerEnter`, since an override of that hook could remove the circle.
    if (m_circleImage && CanUse())
        m_circleImage->SetColor(m_circleColorEntered);
}

void UpgradeTrigger::OnTriggerExit(Collider& other) {
    // `DisableUpgradeTrigger` has already closed the screen and restored the color, so a disabled
    // trigger has nothing to undo.
    if (!m_isEnabled || !IsPlayer(other))
        return;
    OnPlayerExit();
    RestoreCircleColor();
}

void UpgradeTrigger::OnPlayerEnter() {
    UIViewManager::ShowView(m_upgradeScreenName);
}

// At level index 3 or below, a player without the tag keeps the screen open as he leaves. With the
// tag, or from index 4 on, it closes.
void UpgradeTrigger::OnPlayerExit() {
    if (std::ranges::count(Shortcuts::SaveData().FTUETags, "BoughtUpgrade") > 0 ||
        Shortcuts::LevelManager().CurrentLevelIndex() > kLastInsistentLevelIndex)
        HideScreen();
}

void UpgradeTrigger::OnGameStart(EGameState /*newState*/, EGameState /*oldState*/) {
    DisableUpgradeTrigger();
}

void UpgradeTrigger::DisableUpgradeTrigger() {
    m_isEnabled = false;
    // A circle still growing back would otherwise complete its tween and set `m_isEnabled` during
    // the level.
    m_circleTween.Kill();
    if (m_circleImage)
        m_circleTween = Tween::Scale(m_circleImage->Owner(), 0, kCircleSeconds).Ease(Ease::InBack);
    HideScreen();
    RestoreCircleColor();
}

void UpgradeTrigger::OnReset(EGameState /*newState*/, EGameState /*oldState*/) {
    // Without a circle `m_isEnabled` is left as it is, so once a level start has cleared it, it
    // stays false.
    if (!m_circleImage)
        return;
    m_circleTween.Kill();
    m_circleTween = Tween::Scale(m_circleImage->Owner(), m_baseScale, kCircleSeconds)
                        .Ease(Ease::OutBack)
                        .Link(this)
                        .OnComplete([this] { m_isEnabled = true; });
}

void UpgradeTrigger::RemoveCircle(bool animated) {
    if (const Ref<Collider> collider = GetComponent<Collider>())
        collider->SetEnabled(false);
    if (!m_circleImage)
        return;
    m_circleTween.Kill();
    // The member is emptied first, so a later reset or level start no longer touches the circle.
    // The tween is not kept in `m_circleTween`, where a later `Kill` could stop it before the
    // circle is destroyed, and its callback holds its own reference to the object.
    const Ref<Object> circle = std::exchange(m_circleImage, nullptr)->Owner();
    if (animated)
        Tween::Scale(circle, 0, kCircleSeconds).Ease(Ease::InBack).OnComplete([circle] { circle->Destroy(); });
    else
        circle->Destroy();
}

void UpgradeTrigger::HideScreen() const {
    UIViewManager::HideView(m_upgradeScreenName);
}

void UpgradeTrigger::RestoreCircleColor() const {
    if (m_circleImage && m_originalCircleColor)
        m_circleImage->SetColor(*m_originalCircleColor);
}
