#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

class DroneModuleBase;
class DroneModuleReward;

/// Keeps the player's companion drone and its modules.
// TODO: there is no drone yet.
class DroneManager : public Component {
public:
    void UnlockDrone() {}
    void SpawnDrone() {}
    void UnspawnDrone() {}
    Ref<DroneModuleBase> GetDroneModuleTemplate(EDroneModuleType) const { return nullptr; }
    Ref<DroneModuleReward> GetDroneModuleReward(EDroneModuleType) const { return nullptr; }
    std::pair<Ref<DroneModuleReward>, int> PickDroneModuleLoot() { return {}; }

private:
    void OnCreate() override;
};
