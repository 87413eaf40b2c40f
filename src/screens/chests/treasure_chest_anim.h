#pragma once

#include "engine/animation/tween.h"
#include "engine/audio/audio.h"
#include "engine/canvas/graphic.h"
#include "engine/scene/component.h"

class Animator;
class ParticleSystem;

inline namespace QuillLib {
class UIAnimationPlayer;
}

/// The opening of a chest on the reward screen. It drops the chest into place; from then on the clip of the animator
/// beside it calls the operations here, and `ShowRewards` last. A second tap hurries it.
class TreasureChestAnim : public Component {
public:
    enum class ETreasureChestFX { COIN_FLOW, GLOW_BALL, UPGOING_TRAIL, INCOMING_TRAIL };

    /// Leaves only the backdrop, as it was authored.
    void ClearStage();
    void StartAnim(bool hasGems);

    void PlaySound(const std::string& sound);
    /// Turns the flow of coins into one of gems, if the chest has any.
    void CheckSwitchGem();
    void ShowRewards();
    void OpenChestCap();
    void PlayFX(ETreasureChestFX treasureChestFX);
    void StopFX(ETreasureChestFX treasureChestFX);
    void SwitchGradientBackground();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    ParticleSystem& Effect(ETreasureChestFX treasureChestFX) const;

    Ref<Animator> m_chestAnimator;
    Ref<Animator> m_wrapperAnimator;
    Ref<ParticleSystem> m_coinFlowFX;
    Ref<ParticleSystem> m_gemFlowFX;
    Ref<ParticleSystem> m_ballFX;
    Ref<ParticleSystem> m_upgoingTrailsFX;
    Ref<ParticleSystem> m_incomingTrailsFX;
    Ref<ParticleSystem> m_chestDustFX;
    Ref<Object> m_chestTransform;
    Ref<Graphic> m_backgroundGradient;
    CornerColors m_effectGradientAfterFlash;
    Ref<Object> m_actualUiCanvas;
    Ref<Object> m_rewardPanel;
    Ref<UIAnimationPlayer> m_showRewardAnimation;
    bool m_playShortAnim = false;

    std::optional<CornerColors> m_basebackgroundGradient;
    Vec3 m_baseChestScale{1};
    Tween m_arrival;
    bool m_hasGems = false;
    int m_touchCount = 0;
    bool m_fastForward = false;
    SoundHandle m_openingSound;
};
