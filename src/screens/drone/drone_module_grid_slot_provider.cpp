/*
 * Builds a slot for each module type in the manager's inventory order, and afterwards only
 * refreshes those it has. Showing the view or a change of quantity or level leads to Refresh,
 * while a change of equipment just updates the marks on the slots.
 */
#include "screens/drone/drone_module_grid_slot_provider.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/drone/drone_module_slot.h"
#include "screens/drone/drone_module_slot_popup.h"
#include "screens/drone/drone_module_stat_panel.h"
#include "screens/inventory/inventory_tab.h"
#include "ui_framework/views/ui_view.h"
#include "world/drones/drone_manager.h"

REGISTER_COMPONENT(DroneModuleGridSlotProvider);

void DroneModuleGridSlotProvider::Describe(Fields& fields) {
    fields.Required("m_slotTemplate", m_slotTemplate);
    fields.Required("m_slotPopup", m_slotPopup);
}

void DroneModuleGridSlotProvider::OnStart() {
    DroneManager& drones = *Shortcuts::Get<DroneManager>();
    drones.OnEquippedModuleChanged.Add(this, &DroneModuleGridSlotProvider::OnSwitchModule);
    drones.OnModuleQuantityChange.Add(this, &DroneModuleGridSlotProvider::OnModuleQuantityChanged);
    // The level rises after the quantity has been announced.
    drones.OnModuleLevelChange.Add(this, &DroneModuleGridSlotProvider::OnModuleQuantityChanged);
    Shortcuts::Get<InventoryTab>()->OnTabChange.Add(this, &DroneModuleGridSlotProvider::HidePopup);
    // Until this is filled OnShow returns early, so no slots are made before the order is known.
    m_moduleTypes = drones.InventoryDroneModuleOrder;
}

void DroneModuleGridSlotProvider::OnShow() {
    if (m_moduleTypes.empty())
        return;
    HidePopup();
    Refresh();
}

void DroneModuleGridSlotProvider::Refresh() {
    for (const EDroneModuleType type : m_moduleTypes) {
        // For a new type the map inserts an empty reference, and the slot made below is stored
        // through it. That is how a second refresh finds the slot and does not make another.
        Ref<DroneModuleSlot>& slot = m_moduleSlots[type];
        if (slot) {
            slot->RefreshState();
        } else {
            slot = Instantiate(m_slotTemplate, Owner());
            slot->Owner().SetName(fmt::format("Module_{}", EnumName(type)));
            slot->Setup(type, m_slotPopup);
        }
    }
    Shortcuts::Get<DroneModuleStatPanel>()->UpdateStats(Shortcuts::SaveData().DroneData.EquippedModule, false, false);
}

void DroneModuleGridSlotProvider::HidePopup() {
    m_slotPopup->GetUIView()->Hide(true);
}

void DroneModuleGridSlotProvider::OnModuleQuantityChanged() {
    // A hidden grid can skip this because OnShow refreshes it.
    if (GetUIView()->IsVisible())
        Refresh();
}

void DroneModuleGridSlotProvider::OnSwitchModule(EDroneModuleType /*oldType*/, EDroneModuleType newType) {
    // Each slot is told, so the one that was equipped before loses its mark.
    for (const auto& [type, slot] : m_moduleSlots)
        slot->SetIsEquipped(type == newType);
}
