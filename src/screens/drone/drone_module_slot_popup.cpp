/*
 * Opens an enlarged copy of a tapped module slot and offers to equip that module. Show stores the
 * type before it opens the popup, because Fill reads it to set up both the copy and the button.
 * Equipping goes through DroneManager, and the popup learns of the change from the manager's
 * event, not from its own button.
 */
#include "screens/drone/drone_module_slot_popup.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/drone/drone_module_slot.h"
#include "world/drones/drone_manager.h"

REGISTER_COMPONENT(EquipDroneModuleButton);
REGISTER_COMPONENT(DroneModuleSlotPopup);

void EquipDroneModuleButton::Describe(Fields& fields) {
    fields.Operation("EquipModule", this, &EquipDroneModuleButton::EquipModule);
}

void EquipDroneModuleButton::EquipModule() {
    Shortcuts::Get<DroneManager>()->EquipModule(m_droneModuleType);
}

void DroneModuleSlotPopup::Describe(Fields& fields) {
    InventorySlotPopup::Describe(fields);
    fields.Required("m_moduleSlot", m_moduleSlot);
    fields.Required("m_equipButton", m_equipButton);
}

void DroneModuleSlotPopup::OnStart() {
    InventorySlotPopup::OnStart();
    // The copy only displays the module, so its own button must not take taps. The search includes
    // inactive children, as the button may be switched off at this point.
    m_moduleSlot->GetComponentInChildren<UIButton>(Inactive::Include)->SetInteractable(false);
    Shortcuts::Get<DroneManager>()->OnEquippedModuleChanged.Add(this, &DroneModuleSlotPopup::OnSwitchModule);
}

void DroneModuleSlotPopup::Show(EDroneModuleType type, const Ref<DroneModuleSlot>& slot) {
    m_moduleType = type;
    OpenOn(slot->Owner(), m_moduleSlot->Owner());
}

void DroneModuleSlotPopup::Fill() {
    m_moduleSlot->Setup(m_moduleType, nullptr);
    m_equipButton->Setup(m_moduleType);
    RefreshState();
}

void DroneModuleSlotPopup::RefreshState() {
    m_moduleSlot->RefreshState();
    // A module that is already mounted gets no equip button.
    m_equipButton->Owner().SetActive(m_moduleType != Shortcuts::SaveData().DroneData.EquippedModule);
}

void DroneModuleSlotPopup::OnSwitchModule(EDroneModuleType /*oldType*/, EDroneModuleType newType) {
    if (newType == m_moduleType)
        RefreshState();
    m_moduleSlot->SetIsEquipped(newType == m_moduleType);
}
