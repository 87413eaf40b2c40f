/*
 * On start, puts its own object at one of two authored camera presets, chosen by a game parameter,
 * and hands that preset's field of view to the camera follower.
 */
#include "remote_config/tuning/camera_setup_polytry.h"

#include "core/camera/h_camera_follower.h"
#include "core/parameters/game_parameter_list.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(CameraSetupPolytry);

void CameraSetupPolytry::Describe(Fields& fields) {
    fields.Required("zoomedOutCameraInfo", zoomedOutCameraInfo);
    fields.Required("zoomedOutTopDownCameraInfo", zoomedOutTopDownCameraInfo);
}

void CameraSetupPolytry::OnStart() {
    const int setup = Shortcuts::GameParameters().CameraSetup;
    // With a value other than 1 or 2, neither the object nor the follower is touched.
    if (setup == 1)
        Apply(zoomedOutCameraInfo);
    else if (setup == 2)
        Apply(zoomedOutTopDownCameraInfo);
}

void CameraSetupPolytry::Apply(const CameraInfo& preset) {
    Owner().SetLocalPosition(preset.Position);
    Owner().SetRotation(preset.Rotation);
    const Ref<HCameraFollower> follower = Shortcuts::Get<HCameraFollower>();
    follower->SetBaseFov(preset.Fov);
    follower->EnableHandler();
}
