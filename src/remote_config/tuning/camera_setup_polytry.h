#pragma once

#include "core/camera/camera_handler.h"

/// Moves the player's camera to one of two wider views when the parameter `CameraSetup` is 1 or 2.
class CameraSetupPolytry : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void Apply(const CameraInfo& preset);

    CameraInfo zoomedOutCameraInfo;
    CameraInfo zoomedOutTopDownCameraInfo;
};
