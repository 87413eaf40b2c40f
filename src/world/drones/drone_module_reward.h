#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

/// One part of a drone module, as a chest or the merchant shows it.
// TODO: it cannot be shown or claimed yet.
class DroneModuleReward : public Component {
public:
    EDroneModuleType ModuleType() const { return m_moduleType; }

private:
    EDroneModuleType m_moduleType = EDroneModuleType::RIFLE;
};
