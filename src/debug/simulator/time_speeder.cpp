#include "core/shortcuts.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"
#include "engine/platform/input.h"

namespace {

/// Runs its scene five times as fast while Shift is held. It belongs in no scene that a player sees.
class TimeSpeeder : public Component {
    static constexpr float kFastScale = 5;

    void OnUpdate() override {
        if (Input::KeyPressed(Key::Shift))
            SetSpeedMode(true);
        if (Input::KeyReleased(Key::Shift) && m_inSpeedMode)
            SetSpeedMode(false);
    }

    void SetSpeedMode(bool on) {
        m_inSpeedMode = on;
        Shortcuts::Get<PauseManager>()->SetRunningTimeScale(on ? kFastScale : 1);
    }

    bool m_inSpeedMode = false;
};

} // namespace

REGISTER_COMPONENT(TimeSpeeder);
