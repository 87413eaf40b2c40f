#include "world/drones/drone_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(DroneManager, -100);

void DroneManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}
