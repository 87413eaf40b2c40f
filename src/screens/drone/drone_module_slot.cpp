/*
 * Shows one drone module in the inventory grid and opens its popup when tapped. Setup fixes the
 * type and whatever depends on it alone, and must come first; RefreshState can then be repeated to
 * redraw ownership, level and progress from the saved record. A tap on an owned module marks it as
 * seen, opens the popup and puts its figures in the stat panel.
 */
#include "screens/drone/drone_module_slot.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "screens/drone/drone_module_slot_popup.h"
#include "screens/drone/drone_module_stat_panel.h"
#include "screens/inventory/weapon_slot.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/preview/ui_3d_image.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_base.h"

REGISTER_COMPONENT(DroneModuleSlot);

void DroneModuleSlot::Describe(Fields& fields) {
    fields.Required("m_ui3DImage", m_ui3DImage);
    fields.Required("m_equippedImage", m_equippedImage);
    fields.Required("m_unseenMarker", m_unseenMarker);
    fields.Required("m_lockIcon", m_lockIcon);
    fields.Required("m_stars", m_stars);
    fields.Required("m_hollowStarsContainer", m_hollowStarsContainer);
    fields.Required("m_quantityText", m_quantityText);
    fields.Required("m_gaugeMask", m_gaugeMask);
    fields.Required("m_backgroundSprites", m_backgroundSprites);
    fields.Required("m_backgroundImage", m_backgroundImage);
    fields.Required("m_lockedColor", m_lockedColor);
    fields.Required("m_lockedBackgroundColor", m_lockedBackgroundColor);
    fields.Required("m_unlockedBackgroundColor", m_unlockedBackgroundColor);
    fields.Operation("OnClick", this, &DroneModuleSlot::OnClick);
}

void DroneModuleSlot::Setup(EDroneModuleType type, const Ref<DroneModuleSlotPopup>& popupToOpen) {
    m_moduleType = type;
    m_popupToOpen = popupToOpen;
    const DroneManager& drones = *Shortcuts::Get<DroneManager>();
    const DroneModuleBase& module = *drones.GetDroneModuleTemplate(type);
    m_ui3DImage->ChangePreviewObject(module.Owner(), DroneModuleBase::kPreviewKey);
    // RefreshState does not touch the owner's active state, so later refreshes leave a hidden
    // module hidden.
    if (module.HideInInventory())
        Owner().SetActive(false);
    // The rarity's enum value picks the sprite, so the list must follow the enum's order; at()
    // throws if it is too short.
    m_backgroundImage->SetSprite(m_backgroundSprites.at(static_cast<std::size_t>(drones.GetDroneModuleRarity(type))));
    SetIsEquipped(type == Shortcuts::SaveData().DroneData.EquippedModule);
    RefreshState();
}

bool DroneModuleSlot::IsOwned() const {
    // Ownership rests on the quantity alone; the level plays no part.
    return DroneManager::ModuleData(m_moduleType).Quantity > 0;
}

void DroneModuleSlot::RefreshState() {
    const DroneModuleData& record = DroneManager::ModuleData(m_moduleType);
    const bool owned = IsOwned();
    ShowProgress();
    // A module the player does not own is not marked as new, even though its record is unseen.
    m_unseenMarker->SetActive(owned && !record.Seen);
    WeaponSlot::ShowStars(m_stars, record.Level, false);
    m_hollowStarsContainer->SetActive(owned);
    m_lockIcon->SetActive(!owned);
    m_ui3DImage->RawImage()->SetColor(owned ? Color::White() : m_lockedColor);
    m_backgroundImage->SetColor(owned ? m_unlockedBackgroundColor : m_lockedBackgroundColor);
}

void DroneModuleSlot::ShowProgress() {
    const DroneManager& drones = *Shortcuts::Get<DroneManager>();
    m_gaugeMask->SetFillAmount(drones.GetDroneModuleProgress(m_moduleType));
    // Tested after the gauge is filled, so that a full module gets its gauge as well. Below the
    // top level the text is a pair such as "3 / 10": the parts gathered towards this level and the
    // number it needs.
    if (drones.IsDroneModuleMaxLevel(m_moduleType))
        return m_quantityText->SetKey("ui_max");
    m_quantityText->SetTextComplex(fmt::format("{0} / {1}", drones.GetDroneModuleQuantityRelativeToLevel(m_moduleType),
                                               drones.GetDroneModuleUpgradeCost(m_moduleType)));
}

UIButton::FeedbackType DroneModuleSlot::GetFeedback() {
    return UIButton::FeedbackFor(IsOwned());
}

void DroneModuleSlot::OnClick() {
    if (!m_popupToOpen || !IsOwned())
        return;
    // Written to the record itself, so later refreshes keep the marker off. It is hidden directly
    // below because no refresh follows a tap.
    DroneManager::ModuleData(m_moduleType).Seen = true;
    m_unseenMarker->SetActive(false);
    m_popupToOpen->Show(m_moduleType, this);
    // These figures stay until another slot is tapped or the grid refreshes and puts the equipped
    // module back.
    Shortcuts::Get<DroneModuleStatPanel>()->UpdateStats(m_moduleType, false, false);
}
