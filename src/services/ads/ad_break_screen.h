#pragma once

#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class Image;
class Text;

/// Warns of an interstitial with a countdown in game time, and then asks for it. A level that begins meanwhile ends the
/// countdown, so that the ad does not land in the fight. A video that the player gets meanwhile is over first.
class AdBreakScreen : public Component {
public:
    static constexpr std::string_view kViewName = "AdBreak";

    /// Whether the interstitial has been announced, but not asked for yet.
    bool IsCountingDown() const { return m_isTimerEnabled; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

    void ShowSecondsLeft();
    void AskForInterstitial();

    Ref<Image> m_mask;
    float m_smoothing = 0.1f; ///< Seconds.
    Ref<Text> m_timerText;
    SoundName m_secondSound;
    int m_secondsLeft = 0; ///< As shown.
    float m_adTimer = 0;
    bool m_isTimerEnabled = false;
    float m_adDelay = 3;
    float m_currentVelocity = 0;
};
