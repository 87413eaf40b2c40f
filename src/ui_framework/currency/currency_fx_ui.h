#pragma once

#include "core/fwd.h"
#include "core/util/easing.h"
#include "engine/animation/tween.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"
#include "ui_framework/currency/i_payer.h"

class CanvasGroup;
class ParticleSystem;
class Text;

inline namespace QuillLib {

class UIView;

/// Pays a reward in sight: coins burst from here and fly to the currency's counter, and the wallet grows as they land.
///
/// No payout is ever lost. When the effect is deactivated, and before every save, it credits the rest at once and runs
/// the end callback, in which its caller may record the claim.
class CurrencyFXUI : public Component, public IPayer {
public:
    static void RunOnStart();

    /// `onEnd` runs once, after the last coin has landed. Plays may overlap.
    void Play(int coinToGive, bool displayText = true, std::function<void()> onEnd = {}, int cycleCount = 10,
              int particlePerCycle = 1, float speedFactor = 1);

    /// Until it is set, the counter that the first coins find.
    const Ref<Object>& PosToReach() const { return m_posToReach; }
    void SetPosToReach(const Ref<Object>& target);

private:
    struct Payout {
        int remainingCoins = 0;
        std::function<void()> onEnd;
        bool finished = false;
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override { FinishNow(); }

    Routine Bursts(std::shared_ptr<Payout> payout, int cycleCount, float speedFactor);
    Routine CreditOnLanding(std::shared_ptr<Payout> payout, int amount, float flightSeconds);
    void Credit(Payout& payout, int amount);
    void Finish(std::shared_ptr<Payout> payout);
    void FinishNow() override;

    void ShowLabel(int amount);
    void PunchTarget();
    void PullParticles();

    Ref<ParticleSystem> m_system;
    Ref<Object> m_posToReach;
    EasingType m_easingType = EasingType::LINEAR;
    float m_startLifetime = 0; ///< The part of its life for which a coin flies freely.
    SoundName m_sound;
    SoundName m_spawnSound;
    Ref<Text> m_textCoin;
    Ref<CanvasGroup> m_textGroup;
    Ref<GCurrency> m_currency;
    bool m_preventScaleWidget = false;
    Ref<UIView> m_uiView;

    int m_lastParticleAmount = 0;
    Vec3 m_originalScale{1}; ///< Of the target's parent.
    Tween m_lastPunchTween;
    Tween m_textSequence;
    std::vector<std::shared_ptr<Payout>> m_payouts;
};

} // namespace QuillLib
