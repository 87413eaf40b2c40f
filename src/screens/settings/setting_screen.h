#pragma once

#include "ui_framework/views/ui_behaviour.h"

inline namespace QuillLib {
class MobileToggle;
}

/// The switches for sound and vibration. A change takes effect, and goes into the save record, at once.
class SettingScreen : public UIBehaviour {
public:
    void OnSoundUpdate(bool on);
    void OnHapticUpdate(bool on);
    void HideUI();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;

    Ref<MobileToggle> m_soundToggle;
    Ref<MobileToggle> m_hapticToggle;
};
