#pragma once

#include "engine/scene/component.h"

class ZombieInfo;

/// Runs the waves of infinite mode.
// TODO: there are no waves yet.
class InfiniteModeWaveLogic : public Component {
public:
    /// With the wave's index.
    Event<int> OnWaveStart;

    int TotalZombies = 0;
    int KilledZombies = 0;

    bool HasZombiesLeftToSpawn() const { return false; }
    int WaveIndex() const { return 0; }
    bool IsBossWave() const { return false; }
    float GetCompletionPercent() const { return 0; }
    int GetGemsForWave() const { return 0; }
    void OnZombieKilled(const ZombieInfo& /*zombie*/) {}

private:
    void OnCreate() override;
};
