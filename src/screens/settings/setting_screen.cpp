/*
 * Ties two toggles to the save record, the master volume and the haptics. OnShow copies the saved
 * values into the toggles, and their events carry a change back through the two update handlers.
 */
#include "screens/settings/setting_screen.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/platform/haptics.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/mobile_toggle.h"

REGISTER_COMPONENT(SettingScreen, -1);

void SettingScreen::OnSoundUpdate(bool on) {
    Shortcuts::SaveData().SoundEnabled = on;
    Audio::SetMasterVolume(on ? 1 : 0);
}

void SettingScreen::OnHapticUpdate(bool on) {
    Shortcuts::SaveData().HapticEnabled = on;
    // Switched on first, or the confirming pulse would not be felt.
    Haptics::SetEnabled(on);
    if (on)
        Haptics::Play(HapticPreset::Success);
}

void SettingScreen::HideUI() {
    GetUIView()->Hide();
}

void SettingScreen::Describe(Fields& fields) {
    fields.Required("m_soundToggle", m_soundToggle);
    fields.Required("m_hapticToggle", m_hapticToggle);
    fields.Operation("HideUI", this, &SettingScreen::HideUI);
}

void SettingScreen::OnCreate() {
    // Subscribed here and not in OnShow, which can run many times and would add the handlers
    // again.
    m_soundToggle->OnToggleEvent.Add(this, &SettingScreen::OnSoundUpdate);
    m_hapticToggle->OnToggleEvent.Add(this, &SettingScreen::OnHapticUpdate);
}

void SettingScreen::OnShow() {
    // Read from the save on each show, so a value changed elsewhere is displayed correctly.
    m_soundToggle->UpdateToggleState(Shortcuts::SaveData().SoundEnabled);
    m_hapticToggle->UpdateToggleState(Shortcuts::SaveData().HapticEnabled);
}
