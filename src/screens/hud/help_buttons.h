#pragma once

#include "core/states/game_state.h"
#include "engine/physics/layers.h"
#include "ui_framework/widgets/ui_button.h"

class BotController;
class Image;
class ParticleSystem;
class UIVisibilityHelper;

inline namespace QuillLib {
class RewardedAdButton;
class UIAnimationPlayer;
} // namespace QuillLib

/// Puts a subscriber into the tank during a level. It recharges by the calendar, also while the game is closed.
class EquipTankButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void EquipTank();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void VisibleUpdate() override;

    void ShowIfHeld();

    Ref<Image> m_fillMask;
    Ref<Object> m_watchIcon;
    Ref<UIVisibilityHelper> m_uiVisibilityHelper;
    Ref<UIAnimationPlayer> m_tankReadyAnim;
    Ref<ParticleSystem> m_tankReadyFx;
    SoundName m_tankReadySound;
    bool m_tankReadyAnimNeedsPlay = false;
};

/// Calls in an ally, in the lobby or during a level. The first is free; later ones cost a video, unless the player has
/// free bots. The button is away for as long as the ally stays.
class SpawnBotButton : public UIBehaviour {
public:
    void OnClick();
    void SpawnBot();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override { UpdateUI(); }

    void OnEnterLobby();
    void OnGameEnd(EGameState newState, EGameState oldState);
    void OnBotDespawn();
    void SetOffered(bool offered);
    void UpdateUI();
    Vec3 SpawnPosition() const;

    Ref<RewardedAdButton> m_rewardedAdButton;
    Ref<BotController> m_botTemplate;
    LayerMask m_roomLayerMask;
    Ref<UIVisibilityHelper> m_uiVisibilityHelper;
    Ref<Object> m_rvIndicator;
    Ref<Object> m_notifMarker;
    bool m_isOffered = true; ///< False from the moment that it starts to shrink away.
};
