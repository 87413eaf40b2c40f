/*
 * Runs a weapon's pedestal in the base, from the turning model to the panel. OnStart spawns the
 * model, prepares the buttons and subscribes to weapon switches, to the unlock if it is still due,
 * and to the states that close the panel. The shared state is m_canSwitch: true while the model is
 * on display, false while the player holds that weapon. ShowWeapon and HideWeapon change it, and
 * the trigger passes it to m_visit when deciding whether to open the panel.
 */
#include "economy/weapons/weapon_holder.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/physics/collider.h"
#include "screens/hud/bubble_rv.h"
#include "screens/weapons/try_gun_popup_button.h"
#include "screens/weapons/weapon_slot_buttons.h"
#include "screens/weapons/weapon_stat_panel.h"
#include "world/tutorial/ftue_manager.h"

REGISTER_COMPONENT(WeaponHolder);

namespace {

constexpr float kPopSeconds = 0.3f;

} // namespace

void WeaponHolder::Describe(Fields& fields) {
    fields.Required("m_weaponType", m_weaponType);
    fields.Optional("m_spawnPos", m_spawnPos);
    fields.Required("m_weaponStatPanel", m_weaponStatPanel);
    fields.Required("m_weaponSlotUnlockButton", m_weaponSlotUnlockButton);
    fields.Required("m_equipWeaponButton", m_equipWeaponButton);
    fields.Required("m_tryWeaponHolderButton", m_tryWeaponHolderButton);
    fields.Required("m_tryWeaponMargin", m_tryWeaponMargin);
    fields.Optional("m_canTryWeapon", m_canTryWeapon);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
}

void WeaponHolder::OnStart() {
    const Ref<WeaponManager> weapons = Shortcuts::Get<WeaponManager>();
    m_weaponTransform = Instantiate(weapons->GetWeaponPlaceholderTemplate(m_weaponType), Owner());
    m_weaponTransform->SetLocalPosition(m_spawnPos);
    m_weaponTransform->SetLocalRotation({});
    // Read before any tween touches the fresh model. Later it could be a half-shrunk size, which
    // ShowWeapon would then restore as the full one.
    m_baseScale = m_weaponTransform->LocalScale();
    m_canSwitch = Shortcuts::SaveData().CurrentWeapon != m_weaponType;
    // Set directly, without the pop, because nothing has been switched yet.
    m_weaponTransform->SetActive(m_canSwitch);

    Shortcuts::Get<PlayerController>()->OnSwitchWeapon.Add(this, &WeaponHolder::SwitchWeapon);
    m_weaponStatPanel->UpdateStats(m_weaponType);
    weapons->DiscoverWeapon(m_weaponType);
    SetUpButtons();
    GameStateManager& states = Shortcuts::GameStateManager();
    // Whoever starts a level from here needs to see who comes.
    for (const EGameState state : {EGameState::INGAME, EGameState::GAMEOVER})
        states.RegisterOnEnterState(state, {this, &WeaponHolder::HidePanel});
}

void WeaponHolder::SetUpButtons() {
    const bool unlocked = Shortcuts::SaveData().AllWeaponData[m_weaponType].Unlocked;
    m_equipWeaponButton->Setup(m_weaponType);
    m_tryWeaponHolderButton->Setup(m_weaponType);
    ShowTryButton(!unlocked && m_canTryWeapon && Shortcuts::GameParameters().EnableTryWeaponOnWeaponSpot.Value());
    // An unlocked weapon has no more use for this button. The return also skips the subscription
    // below, so no unlock event reaches a holder whose button is destroyed.
    if (unlocked)
        return m_weaponSlotUnlockButton->Owner().Destroy();
    m_weaponSlotUnlockButton->Setup(m_weaponType);
    // Hidden until WeaponUnlocked brings it back.
    m_equipWeaponButton->Owner().SetActive(false);
    Shortcuts::Get<WeaponManager>()->OnWeaponUnlocked.Add(this, &WeaponHolder::WeaponUnlocked);
}

void WeaponHolder::OnUpdate() {
    // The step follows the frame time: at 180 degrees a second, a frame of 0.02 seconds turns the
    // model by 3.6 degrees.
    if (m_weaponTransform)
        m_weaponTransform->Rotate({0, m_rotationSpeed * Time::Delta(), 0});
}

void WeaponHolder::OnTriggerEnter(Collider& other) {
    m_visit.OnContact(other);
}

void WeaponHolder::OnTriggerStay(Collider& other) {
    // Entering merely reports the contact; whether a visit begins is asked here, while the
    // collider stays.
    if (m_visit.Begins(other, m_canSwitch))
        ShowPanel();
}

void WeaponHolder::ShowPanel() {
    // The weapon may have been upgraded at the merchant since the last visit.
    m_weaponStatPanel->UpdateStats(m_weaponType);
    m_weaponStatPanel->Show();
    if (const Ref<FTUEManager> tutorial = Shortcuts::Get<FTUEManager>())
        tutorial->OnWeaponHolderOpened();
    if (const Ref<BubbleRV> bubble = Shortcuts::Get<BubbleRV>())
        bubble->TryShow(BubbleRV::RewardType::HARD_CURRENCY, -1, false);
}

void WeaponHolder::OnTriggerExit(Collider& other) {
    // Other colliders leave the trigger too, and must not close the panel on the player.
    if (IsPlayer(other))
        HidePanel();
}

void WeaponHolder::SwitchWeapon(WeaponType /*from*/, WeaponType to) {
    // `from` will not do: in quick switches it is still the weapon that is shrinking in the player's hand.
    const bool taken = to == m_weaponType;
    // Acts on a change alone. For a rifle pedestal, a switch from shotgun to uzi matches neither
    // branch, since the rifle is not taken and its model is already out.
    if (taken && m_canSwitch) {
        HidePanel();
        HideWeapon();
    } else if (!taken && !m_canSwitch) {
        ShowWeapon();
    }
}

void WeaponHolder::WeaponUnlocked(WeaponType type) {
    if (type != m_weaponType)
        return;
    // Its own weapon is unlocked now, so there is nothing left to listen for.
    Shortcuts::Get<WeaponManager>()->OnWeaponUnlocked.Remove(this, &WeaponHolder::WeaponUnlocked);
    m_weaponSlotUnlockButton->Owner().SetActive(false);
    Object& equip = m_equipWeaponButton->Owner();
    equip.SetActive(true);
    // Waits 0.3 seconds and grows for another 0.3, so the button is at full size after 0.6.
    Tween::Scale(equip, 1, kPopSeconds).From(0).Delay(kPopSeconds).Ease(Ease::OutBack);
    ShowTryButton(false);
}

void WeaponHolder::ShowWeapon() {
    m_canSwitch = true;
    m_weaponTransform->SetActive(true);
    // A hide that is still running would otherwise finish by switching off the model that has just
    // been shown.
    m_pop.Kill();
    m_pop = Tween::Scale(m_weaponTransform, m_baseScale, kPopSeconds).From(0).Ease(Ease::OutBack).Unscaled();
}

void WeaponHolder::HideWeapon() {
    m_canSwitch = false;
    m_pop.Kill();
    // A pop cut short leaves the model at some size in between; the shrinking is to start from the
    // full one. Both tweens are unscaled, so they also run while game time is slowed or stopped.
    m_weaponTransform->SetLocalScale(m_baseScale);
    m_pop = Tween::Scale(m_weaponTransform, 0, kPopSeconds).Ease(Ease::InBack).Unscaled().OnComplete([this] {
        // Left until the end, as an inactive model could not be seen shrinking.
        m_weaponTransform->SetActive(false);
    });
}

void WeaponHolder::ShowTryButton(bool shown) {
    m_tryWeaponHolderButton->Owner().SetActive(shown);
    m_tryWeaponMargin->SetActive(shown);
}

void WeaponHolder::HidePanel() {
    m_weaponStatPanel->Hide();
}
