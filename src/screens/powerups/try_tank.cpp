/*
 * Offers the player a tank ride at a toy on the ground, and takes the toy away while a tank is
 * equipped. Refresh runs at the start, on each update and after a claim; it compares the player's
 * state with m_spawned and starts a scale tween on a change. The trigger callbacks open and close
 * the offer view and shrink or restore the toy. m_spawned also goes into the check that opens the
 * view.
 */
#include "screens/powerups/try_tank.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "services/ads/rewarded_ad_button.h"
#include "ui_framework/views/ui_view.h"
#include "world/modes/bonus_level_manager.h"

REGISTER_COMPONENT(TryTank);

namespace {

constexpr float kScaleSeconds = 0.3f;
constexpr float kToySeconds = 0.15f; ///< Less than he needs from the edge to the middle.

bool IsInArena() {
    return Shortcuts::Get<BonusLevelManager>()->IsInBonusLevel();
}

} // namespace

void TryTank::Describe(Fields& fields) {
    fields.Required("m_uiView", m_uiView);
    fields.Required("m_rewardedAdButton", m_rewardedAdButton);
    fields.Required("m_toy", m_toy);
    fields.Operation("Claim", this, &TryTank::Claim);
}

void TryTank::OnCreate() {
    m_toyScale = m_toy->LocalScale();
}

void TryTank::OnStart() {
    if (IsInArena() && !Shortcuts::GameParameters().TankInArena)
        return Owner().SetActive(false);
    // The look counts as present before the first Refresh. A player who already rides is then a
    // change from true to false, which is finished at once without animation.
    m_spawned = true;
    Refresh(false);
}

void TryTank::OnUpdate() {
    Refresh(true);
    // A fallen player drives no tank.
    if (m_uiView->IsVisible() && !m_uiView->IsHiding() && Shortcuts::Get<PlayerController>()->IsDead())
        m_uiView->Hide();
}

void TryTank::Refresh(bool animated) {
    const char* adName =
        Shortcuts::GameParameters().TankInArena && IsInArena() ? "TankInArena" : "TryTankUITryTankButton";
    if (m_rewardedAdButton->AdName() != adName)
        m_rewardedAdButton->SetAdName(adName);

    const bool show = !Shortcuts::Get<PlayerController>()->IsTankEquipped();
    // Stores the new state and compares it with the old one, so the call on each update does not
    // restart a running tween.
    if (std::exchange(m_spawned, show) == show)
        return;
    // Two tweens on one scale would pull against each other, so the earlier one is stopped first.
    m_scaling.Kill();
    m_scaling = Tween::Scale(Owner(), show ? 1 : 0, kScaleSeconds);
    if (show) {
        Owner().Child(0)->SetActive(true);
    } else {
        // The look is switched off after it has shrunk to 0; doing so at once would cut the
        // animation.
        m_scaling.OnComplete([this] { Owner().Child(0)->SetActive(false); });
        // The player is still standing here, so no exit will close it.
        m_uiView->Hide();
    }
    if (!animated)
        m_scaling.Complete();
}

void TryTank::OnTriggerEnter(Collider& other) {
    m_visit.OnContact(other);
    if (IsPlayer(other))
        ScaleToy(Vec3(0));
}

void TryTank::OnTriggerStay(Collider& other) {
    if (m_visit.Begins(other, m_spawned))
        m_uiView->Show();
}

void TryTank::OnTriggerExit(Collider& other) {
    if (!IsPlayer(other))
        return;
    m_uiView->Hide();
    ScaleToy(m_toyScale);
}

void TryTank::ScaleToy(Vec3 scale) {
    m_toyScaling.Kill();
    m_toyScaling = Tween::Scale(m_toy, scale, kToySeconds);
}

void TryTank::Claim() {
    Shortcuts::Get<PlayerController>()->EquipTank(true);
    // With a cooldown of 5, a claim at 12:00 stores 12:05.
    Shortcuts::SaveData().NextTryTankIG =
        DateTime::Now().AddMinutes(Shortcuts::GameParameters().TryTankRVInMapCooldown);
    Refresh(true);
}
