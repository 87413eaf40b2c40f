#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// Shows the inventory's drone button once there is a drone, and marks it while a module has not been looked at.
class DroneTab : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void VisibleUpdate() override;

    Ref<Object> m_droneTab;
    Ref<Object> m_unseenMarker;
};
