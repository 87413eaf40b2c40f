#pragma once

#include "core/settings_asset.h"
#include "engine/scene/component.h"

/// Applies the player's saved sound and haptics switches when the game scene is created.
class SettingsManager : public Component {
private:
    void OnCreate() override;
};

/// Draws the world at 30 % of the resolution that it finds, for a very slow device.
class ScreenResolutionManager : public Component {
private:
    void OnCreate() override;
    void OnStart() override;

    float m_baseScale = 1;
};

inline namespace QuillLib {

class PerformanceSettings : public SettingsAssetSingleton<PerformanceSettings> {
public:
    int TargetFPS = 60;

private:
    void Describe(Fields& fields) override;
};

/// Sets the frame rate at start-up.
class PerformanceManager {
public:
    static void RunOnStart();
};

} // namespace QuillLib
