#pragma once

#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class Image;

/// The warning sign of one spawner, lit while it is releasing zombies, and heard as it lights up.
class SpawnAlertIcon : public Component {
public:
    /// Lights it until the alert's duration has passed since the last call.
    void RaiseAlert();
    bool IsAlertActive() const;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDisable() override;
    Routine Alert();

    float m_alertDuration = 2; ///< Scaled seconds.
    SoundName m_alertSound;
    Ref<Image> m_alertIconImage;
    RoutineHandle m_alert;
};
