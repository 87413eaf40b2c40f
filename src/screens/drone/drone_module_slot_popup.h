#pragma once

#include "core/save/game_enums.h"
#include "screens/inventory/inventory_slot_popup.h"

class DroneModuleSlot;

/// Mounts one module on the drone.
class EquipDroneModuleButton : public Component {
public:
    void Setup(EDroneModuleType droneModule) { m_droneModuleType = droneModule; }
    void EquipModule();

private:
    void Describe(Fields& fields) override;

    EDroneModuleType m_droneModuleType = EDroneModuleType::RIFLE;
};

/// An enlarged copy of the tapped module's slot, with a button to equip it.
class DroneModuleSlotPopup : public InventorySlotPopup {
public:
    void Show(EDroneModuleType type, const Ref<DroneModuleSlot>& slot);
    void RefreshState();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void Fill() override;

    void OnSwitchModule(EDroneModuleType oldType, EDroneModuleType newType);

    Ref<DroneModuleSlot> m_moduleSlot;
    Ref<EquipDroneModuleButton> m_equipButton;

    EDroneModuleType m_moduleType = EDroneModuleType::RIFLE;
};
