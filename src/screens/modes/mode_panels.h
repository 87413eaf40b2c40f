#pragma once

// The HUD's parts for the bonus arena and infinite mode. They listen from their creation, since the HUD switches
// them off before their first frame.

#include "engine/animation/tween.h"
#include "ui_framework/views/ui_behaviour.h"

class Text;

inline namespace QuillLib {
class LevelText;
class TranslateTMP;
} // namespace QuillLib

/// The arena's wave, kills, coins and gems.
class BonusLevelPanel : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnWaveCountChanged(int wave);

    Ref<Text> m_killCount;
    Ref<Text> m_coinCount;
    Ref<Text> m_gemCount;
    Ref<TranslateTMP> m_waveCount;
    Tween m_punch;
};

/// The wave of a run.
class InfiniteModePanel : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnWaveStart(int waveIndex);
    void AnnounceWave();

    Ref<TranslateTMP> m_waveCount;
    Tween m_punch;
};

/// Makes the `LevelText` beside it show the wave's number during a run.
class WaveText : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnRunStart();
    void OnRunEnd();
    void ShowWave(int waveIndex);

    Ref<Text> m_text;
    Ref<LevelText> m_levelText;
    int m_offset = 0;
};
