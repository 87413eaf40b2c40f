#pragma once

#include "engine/audio/sound_name.h"
#include "engine/canvas/sprite.h"
#include "ui_framework/views/ui_behaviour.h"

class Image;
class ParticleSystem;
class Text;
inline namespace QuillLib {
class UIAnimationPlayer;
}

/// The piggy bank on the victory screen. The level's gems fly into it one by one, and each counts when it lands.
class PiggyBankVictoryWidget : public UIBehaviour {
public:
    /// Activates the widget and sends the gems, once the bank has been unlocked.
    void StartPiggyReward();
    /// Hosted by the victory screen, since the widget may be inactive.
    Routine GaugeAnimation();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override;
    void OnHidden() override;
    void VisibleUpdate() override;

    void RefreshVisual();
    void SmoothFill(float timeStep);
    void SetFill(float fill);
    Routine SendGems();
    void SendGem();
    void OnGemLanded();

    Ref<Object> m_gemTemplate;
    Ref<Object> m_spawnTransform; ///< Both are children of the widget.
    Ref<Object> m_targetTransform;
    float m_animDuration = 1;
    float m_gemSlideDuration = 0.5f;
    Ref<Image> m_gaugeMask;
    Ref<Object> m_pin;
    Ref<Object> m_pinStart;
    Ref<Object> m_pinEnd;
    Ref<Image> m_pinImage;
    Sprite m_pinInProgressSprite;
    Sprite m_pinFullSprite;
    Ref<UIAnimationPlayer> m_piggyAnimationPlayer;
    Ref<UIAnimationPlayer> m_piggyWidgetScaling;
    Ref<Text> m_gemsAmountText;
    Ref<Text> m_maxGemsAmountText;
    Ref<Text> m_slash; ///< Between the two. It leaves a gap when the first is a word.
    Ref<Object> m_piggyFullText;
    Ref<ParticleSystem> m_fullVFX;
    SoundName m_gemSound;

    std::vector<Ref<Object>> m_flyingGems;
    float m_gaugeVelocity = 0;
    float m_targetFill = 0;
    bool m_showPiggyScreenOnHide = false;
};
