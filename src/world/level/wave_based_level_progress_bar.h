#pragma once

#include "ui_framework/level_map/level_progress_bar.h"

class ZombieGameLevelPolytry;

/// The level's progress bar, with markers between the waves of a level that has two or three.
class WaveBasedLevelProgressBar : public LevelProgressBar {
private:
    void Describe(Fields& fields) override;
    /// Unlike the plain bar, it does not jump back to empty when a level is loaded.
    void OnCreate() override;
    void OnLevelStart();
    void CheckWaveIndicators() override;

    /// Three of each: at one third, one half and two thirds of the bar.
    std::vector<Ref<Image>> waveIndicators;
    std::vector<Ref<Image>> completedWaveIndicators;
    Ref<ZombieGameLevelPolytry> m_currentLevelPolytry; ///< Empty for a fixed-list level.
};
