#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

#include <optional>

class DroneModuleBase;

/// The drone as a menu shows it: hovering on real time, with a copy of the equipped module until
/// another is shown.
class DroneAppearanceReplicator : public Component {
public:
    void ShowModule(EDroneModuleType type);

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnEnable() override;
    void OnUpdate() override;

    void OnSwapModule(EDroneModuleType /*oldType*/, EDroneModuleType newType) { ShowModule(newType); }

    Ref<Object> m_visual;
    std::optional<EDroneModuleType> m_shownModule;
    Ref<DroneModuleBase> m_currentDroneModule;
};
