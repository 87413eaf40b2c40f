/*
 * Applies settings to the device at startup: haptics and sound from the save data, the render
 * scale and the target frame rate. Each is applied once, so a later change has to be passed on by
 * whoever makes it.
 */
#include "core/components/device_settings.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/platform/haptics.h"
#include "engine/platform/screen.h"

REGISTER_COMPONENT(SettingsManager);
REGISTER_COMPONENT(ScreenResolutionManager);
REGISTER_SETTINGS(PerformanceSettings, "performance");

void SettingsManager::OnCreate() {
    Haptics::SetEnabled(Shortcuts::SaveData().HapticEnabled);
    Audio::SetMasterVolume(Shortcuts::SaveData().SoundEnabled ? 1 : 0);
}

void ScreenResolutionManager::OnCreate() {
    // Taken before OnStart lowers the scale, which goes from a base of 1 to 0.3.
    m_baseScale = Screen::RenderScale();
}

void ScreenResolutionManager::OnStart() {
    constexpr float kResolutionFactor = 0.3f;
    Screen::SetRenderScale(m_baseScale * kResolutionFactor);
}

void PerformanceSettings::Describe(Fields& fields) {
    fields.Optional("TargetFPS", TargetFPS);
}

void PerformanceManager::RunOnStart() {
    Screen::SetTargetFrameRate(QuillLibCoreShortcuts::Get<PerformanceSettings>()->TargetFPS);
}
