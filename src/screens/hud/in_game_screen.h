#pragma once

#include "core/states/game_state.h"
#include "engine/audio/sound_name.h"
#include "engine/math/color.h"
#include "ui_framework/views/ui_behaviour.h"

class Graphic;
inline namespace QuillLib {
class UIAnimationPlayer;
}

/// The root of the HUD. It shows the progress bar and the panel that belong to the mode being played: an ordinary
/// level, the bonus arena or infinite mode.
class InGameScreen : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override;

    void OnEnterIngame(EGameState newState, EGameState oldState);
    void OnBonusLevelLoaded() { ShowBonusPanel(true); }
    void OnBonusLevelExit() { ShowBonusPanel(false); }
    void OnEndInfiniteMode() { ShowInfinitePanel(false); }
    void ShowBonusPanel(bool shown);
    void ShowInfinitePanel(bool shown);

    Ref<Object> m_levelProgressBar;
    Ref<Object> m_bonusLevelPanel;
    Ref<Object> m_infiniteModePanel;
    Ref<Object> m_infiniteModeCounter;
    Ref<UIAnimationPlayer> m_infiniteModeCounterAnim;
    std::vector<Ref<Graphic>> m_counterImages;
    Ref<Object> m_waveProgressBar;
    SoundName m_levelStartSound;

    RoutineHandle m_levelStart;
    /// The counter's animation fades these, so each showing puts them back.
    std::vector<Color> m_counterImageColors;
};
