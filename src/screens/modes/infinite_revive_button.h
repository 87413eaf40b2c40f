#pragma once

#include "engine/animation/tween.h"
#include "ui_framework/views/ui_behaviour.h"

class Image;

inline namespace QuillLib {
class RewardedAdButton;
}

/// The one revive of a run, for a video. It stays for three seconds, and then gives way to the recap.
class InfiniteReviveButton : public UIBehaviour {
public:
    void Display();
    void OnClick();
    void OnRewarded();
    void OnRewardedFail() { m_locked = false; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void VisibleUpdate() override;
    /// From here on it takes no more taps.
    void Withdraw(bool toRecap);

    Ref<Image> m_timerImage;
    Ref<RewardedAdButton> m_rewardedAdButton;
    Tween m_scaling;
    float m_endTime = 0;   ///< In scaled time.
    bool m_timeUp = false; ///< It has run out, or paid.
    bool m_locked = false; ///< The video is playing.
};
