/*
 * Sets the drone button from the save whenever the view is shown, and asks again on each visible
 * update whether a module is unseen, so the marker needs no event to disappear.
 */
#include "screens/drone/drone_tab.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "world/drones/drone_manager.h"

REGISTER_COMPONENT(DroneTab);

void DroneTab::Describe(Fields& fields) {
    fields.Required("m_droneTab", m_droneTab);
    fields.Required("m_unseenMarker", m_unseenMarker);
}

void DroneTab::OnShow() {
    m_droneTab->SetActive(Shortcuts::SaveData().DroneData.IsUnlocked);
}

void DroneTab::VisibleUpdate() {
    m_unseenMarker->SetActive(DroneManager::HasUnseenModule());
}
