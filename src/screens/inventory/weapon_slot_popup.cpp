#include "screens/inventory/weapon_slot_popup.h"

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/behaviour_ext.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "screens/inventory/weapon_inventory_buttons.h"
#include "screens/inventory/weapon_slot.h"
#include "screens/weapons/weapon_slot_buttons.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(WeaponSlotPopup);

namespace {

/// Canvas units below the last row.
constexpr float kRoomWhileOpen = 700;
constexpr float kRoomWhileClosed = 250;

template <class WeaponButton>
void Offer(const Ref<WeaponButton>& button, bool offered, WeaponType type) {
    button->Owner().SetActive(offered);
    if (offered)
        button->Setup(type);
}

} // namespace

void WeaponSlotPopup::Describe(Fields& fields) {
    fields.Required("m_weaponSlot", m_weaponSlot);
    fields.Required("m_premiumWeaponSlot", m_premiumWeaponSlot);
    fields.Required("m_layout", m_layout);
    fields.Optional("m_slotScale", m_slotScale);
    fields.Required("m_scrollRect", m_scrollRect);
    fields.Required("m_contentPanel", m_contentPanel);
    fields.Optional("m_scrollRatio", m_scrollRatio);
    fields.Required("m_unlockButton", m_unlockButton);
    fields.Required("m_upgradeButton", m_upgradeButton);
    fields.Required("m_goldButton", m_goldButton);
    fields.Required("m_goldRVButton", m_goldRVButton);
    fields.Required("m_equipButton", m_equipButton);
    fields.Required("m_backgroundImage", m_backgroundImage);
    fields.Required("m_premiumBackgroundColor", m_premiumBackgroundColor);
    fields.Operation("Dismiss", this, &WeaponSlotPopup::Dismiss);
}

void WeaponSlotPopup::OnStart() {
    m_contentPanelLayout = m_contentPanel->GetComponent<ColumnLayout>();
    GetUIView()->Hide(true);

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
    GetUIView()->Hide(true);

    const bool premium = Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(type)->IsPremium();
    m_weaponSlot->Owner().SetActive(!premium);
    m_premiumWeaponSlot->Owner().SetActive(premium);
    m_currentWeaponSlot = premium ? m_premiumWeaponSlot : m_weaponSlot;
    m_backgroundImage->SetColor(premium ? m_premiumBackgroundColor : m_originalBackgroundColor);
    SetRoomBelowGrid(kRoomWhileOpen);

    BehaviourExt::InvokeNextFrame(this, [this, slot] {
        FocusOnTransform(slot->Owner());
        BehaviourExt::InvokeNextFrame(this, [this, slot] { OpenOn(*slot); });
    });
}

void WeaponSlotPopup::OpenOn(const WeaponSlot& slot) {
    const Vec2 size = RectTransform::Of(slot.Owner()).Size() * m_slotScale;
    RectTransform::Of(Owner()).SetSize(size + m_layout->Padding().Total().x);
    RectTransform::Of(m_currentWeaponSlot->Owner()).SetSize(size);
    Owner().SetPosition(slot.Owner().Position());

    m_currentWeaponSlot->Setup(m_weaponType, nullptr);
    m_equipButton->Setup(m_weaponType);
    RefreshState(false);
    GetUIView()->Show();
}

void WeaponSlotPopup::Dismiss() {
    if (m_scrollRect->IsEnabled())
        GetUIView()->Hide();
}

void WeaponSlotPopup::OnHiding() {
    SetRoomBelowGrid(kRoomWhileClosed);
}

void WeaponSlotPopup::SetRoomBelowGrid(float height) {
    Insets padding = m_contentPanelLayout->Padding();
    padding.bottom = height;
    m_contentPanelLayout->SetPadding(padding);
}

void WeaponSlotPopup::FocusOnTransform(const Object& target) {
    Object& window = m_scrollRect->Owner();
    const float contentY = window.InverseTransformPoint(m_contentPanel->Owner().Position()).y;
    const float targetY = window.InverseTransformPoint(target.Position()).y;
    m_scrollRect->StopMovement();
    m_contentPanel->SetAnchoredPosition({0, contentY - targetY - RectTransform::Of(window).Height() * m_scrollRatio});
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
        RefreshState(true);
}

void WeaponSlotPopup::OnSwitchWeapon(WeaponType, WeaponType to) {
    if (to == m_weaponType)
        RefreshState(false);
    m_currentWeaponSlot->SetIsEquipped(to == m_weaponType);
}
