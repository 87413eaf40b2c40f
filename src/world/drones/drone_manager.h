#pragma once

#include "engine/scene/component.h"

/// Keeps the player's companion drone and its modules.
// TODO: there is no drone yet.
class DroneManager : public Component {
public:
    void UnlockDrone() {}
    void SpawnDrone() {}
    void UnspawnDrone() {}

private:
    void OnCreate() override;
};
