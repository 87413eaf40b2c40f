#pragma once

enum class HapticPreset { Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact, None };

/// Short vibrations, on a device that can make them.
class Haptics {
public:
    static void Play(HapticPreset preset);

    static bool Enabled();
    static void SetEnabled(bool enabled);

    /// Pulses played while enabled, with or without a motor to feel them.
    static int PlayCount();
    static HapticPreset LastPlayed();
};
