#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/views/ui_behaviour.h"

#include <map>

class DroneModuleSlot;
class DroneModuleSlotPopup;

/// Fills the grid beside it with a slot for each drone module, when it is first shown, and keeps them up to date.
class DroneModuleGridSlotProvider : public UIBehaviour {
public:
    /// Also puts the equipped module back in the stat panel.
    void Refresh();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override;

    void HidePopup();
    void OnModuleQuantityChanged();
    void OnSwitchModule(EDroneModuleType oldType, EDroneModuleType newType);

    Ref<DroneModuleSlot> m_slotTemplate;
    Ref<DroneModuleSlotPopup> m_slotPopup;

    std::map<EDroneModuleType, Ref<DroneModuleSlot>> m_moduleSlots;
    std::vector<EDroneModuleType> m_moduleTypes; ///< Empty before its first frame.
};
