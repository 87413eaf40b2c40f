#include "screens/inventory/weapon_slot_popup.h"

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "screens/inventory/weapon_inventory_buttons.h"
#include "screens/inventory/weapon_slot.h"
#include "screens/weapons/weapon_slot_buttons.h"

REGISTER_COMPONENT(WeaponSlotPopup);

namespace {

template <class WeaponButton>
void Offer(const Ref<WeaponButton>& button, bool offered, WeaponType type) {
    button->Owner().SetActive(offered);
    if (offered)
        button->Setup(type);
}

} // namespace

void WeaponSlotPopup::Describe(Fields& fields) {
    InventorySlotPopup::Describe(fields);
    fields.Required("m_weaponSlot", m_weaponSlot);
    fields.Required("m_premiumWeaponSlot", m_premiumWeaponSlot);
    fields.Required("m_unlockButton", m_unlockButton);
    fields.Required("m_upgradeButton", m_upgradeButton);
    fields.Required("m_goldButton", m_goldButton);
    fields.Required("m_goldRVButton", m_goldRVButton);
    fields.Required("m_equipButton", m_equipButton);
    fields.Required("m_backgroundImage", m_backgroundImage);
    fields.Required("m_premiumBackgroundColor", m_premiumBackgroundColor);
}

void WeaponSlotPopup::OnStart() {
    InventorySlotPopup::OnStart();

    WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    for (Event<WeaponType>* event : {&weapons.OnDiscoverWeapon, &weapons.OnWeaponUnlocked, &weapons.OnWeaponUpgraded,
                                     &weapons.OnWeaponGoldenUp, &weapons.OnWeaponGoldenDown})
        event->Add(this, &WeaponSlotPopup::OnWeaponRefreshed);
    Shortcuts::Get<PlayerController>()->OnSwitchWeapon.Add(this, &WeaponSlotPopup::OnSwitchWeapon);

    m_currentWeaponSlot = m_weaponSlot;
    for (const Ref<WeaponSlot>& slot : {m_weaponSlot, m_premiumWeaponSlot})
        slot->GetComponentInChildren<UIButton>(Inactive::Include)->SetInteractable(false);
    m_originalBackgroundColor = m_backgroundImage->GetColor();
}

void WeaponSlotPopup::Show(WeaponType type, const Ref<WeaponSlot>& slot) {
    m_weaponType = type;
    const bool premium = Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(type)->IsPremium();
    m_weaponSlot->Owner().SetActive(!premium);
    m_premiumWeaponSlot->Owner().SetActive(premium);
    m_currentWeaponSlot = premium ? m_premiumWeaponSlot : m_weaponSlot;
    m_backgroundImage->SetColor(premium ? m_premiumBackgroundColor : m_originalBackgroundColor);
    OpenOn(slot->Owner(), m_currentWeaponSlot->Owner());
}

void WeaponSlotPopup::Fill() {
    m_currentWeaponSlot->Setup(m_weaponType, nullptr);
    m_equipButton->Setup(m_weaponType);
    RefreshState(false);
}

void WeaponSlotPopup::RefreshState(bool animateStars) {
    m_currentWeaponSlot->RefreshState(animateStars);

    const GameSaveData& save = Shortcuts::SaveData();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const WeaponData& record = save.AllWeaponData.at(m_weaponType);
    const bool owned = m_currentWeaponSlot->State() == WeaponSlot::EState::UNLOCKED;
    const bool gildable = owned && !record.IsGolden;
    Offer(m_unlockButton, m_currentWeaponSlot->State() == WeaponSlot::EState::LOCKED, m_weaponType);
    Offer(m_equipButton, owned && m_weaponType != save.CurrentWeapon, m_weaponType);
    Offer(m_upgradeButton, owned && record.Level < WeaponManager::kMaxLevel, m_weaponType);
    Offer(m_goldButton, gildable && parameters.GoldWeaponNeedsGem.Value(), m_weaponType);
    Offer(m_goldRVButton, gildable && parameters.GoldWeaponNeedsRV.Value(), m_weaponType);
}

void WeaponSlotPopup::OnWeaponRefreshed(WeaponType type) {
    if (type == m_weaponType)
        RefreshOpenState(true);
}

void WeaponSlotPopup::RefreshOpenState(bool animateStars) {
    // Gold paint takes the place of what goes, and a second tap there would pay for it.
    const auto before = GetComponentsInChildren<UIButton>();
    RefreshState(animateStars);
    const auto now = GetComponentsInChildren<UIButton>();
    if (now == before)
        return;
    for (const Ref<UIButton>& button : now)
        button->Rest();
}

void WeaponSlotPopup::OnSwitchWeapon(WeaponType, WeaponType to) {
    if (to == m_weaponType)
        RefreshOpenState(false);
    m_currentWeaponSlot->SetIsEquipped(to == m_weaponType);
}
