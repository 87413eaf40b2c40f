#pragma once

#include "engine/math/color.h"
#include "ui_framework/views/ui_behaviour.h"

class Image;

/// Recolours a progress bar for a boss level, and for a boss wave of infinite mode.
class LevelProgressBarColor : public UIBehaviour {
public:
    void OnWaveStart(int waveIndex);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnShow() override;

    void Recolor(bool boss);

    std::vector<Ref<Image>> m_images;
    Color m_bossColor;
    std::vector<Color> m_originalColors;
};

inline namespace QuillLib {

/// A plain bar that eases toward the completion of the current level, which in infinite mode is one wave.
class WaveProgressBar : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void VisibleUpdate() override;

    void OnLevelLoad();

    Ref<Image> m_progressMask;
    float m_smoothing = 0.1f; ///< Seconds.
    float m_currentVelocity = 0;
};

} // namespace QuillLib
