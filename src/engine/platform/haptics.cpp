/*
 * Plays short rumble pulses on the first haptic device that SDL lists. A pulse is counted and
 * remembered before any motor is looked for, so the record is the same on a machine without one.
 */
#include "engine/platform/haptics.h"

#include <SDL.h>
#include <array>

namespace {

struct Pulse {
    float strength;
    Uint32 milliseconds;
};

/// In the order of HapticPreset.
constexpr std::array<Pulse, size_t(HapticPreset::None)> kPulses{
    {{0.3f, 15}, {0.6f, 90}, {0.7f, 140}, {0.9f, 220}, {0.35f, 25}, {0.6f, 45}, {1.0f, 80}}};

bool s_enabled = true;
int s_playCount = 0;
HapticPreset s_lastPlayed = HapticPreset::None;

SDL_Haptic* OpenMotor() {
    SDL_Haptic* motor = SDL_NumHaptics() > 0 ? SDL_HapticOpen(0) : nullptr;
    return motor && SDL_HapticRumbleInit(motor) == 0 ? motor : nullptr;
}

} // namespace

void Haptics::Play(HapticPreset preset) {
    // None equals the table's size, so this bound turns it away too.
    if (!s_enabled || size_t(preset) >= kPulses.size())
        return;
    ++s_playCount;
    s_lastPlayed = preset;
    if (!SDL_WasInit(SDL_INIT_HAPTIC))
        return;
    // Opened at the first pulse after SDL's haptics are up; a null result is kept and not retried.
    static SDL_Haptic* const motor = OpenMotor();
    if (motor)
        SDL_HapticRumblePlay(motor, kPulses[size_t(preset)].strength, kPulses[size_t(preset)].milliseconds);
}

bool Haptics::Enabled() {
    return s_enabled;
}

void Haptics::SetEnabled(bool enabled) {
    s_enabled = enabled;
}

int Haptics::PlayCount() {
    return s_playCount;
}

HapticPreset Haptics::LastPlayed() {
    return s_lastPlayed;
}
