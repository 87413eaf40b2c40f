#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

class DroneModuleBase;

/// The drone as a menu shows it: hovering on real time, with a copy of the equipped module.
class DroneAppearanceReplicator : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;

    void OnSwapModule(EDroneModuleType /*oldType*/, EDroneModuleType newType) { ShowModule(newType); }
    void ShowModule(EDroneModuleType type);

    Ref<Object> m_visual;
    Ref<DroneModuleBase> m_currentDroneModule;
};
