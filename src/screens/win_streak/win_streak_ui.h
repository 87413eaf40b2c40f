#pragma once

#include "economy/win_streak/win_streak.h"
#include "engine/canvas/sprite.h"
#include "ui_framework/views/ui_behaviour.h"

class Image;
class Slider;
class Text;

inline namespace QuillLib {
class CurrencyFXUI;
class UIAnimationPlayer;
} // namespace QuillLib

/// One count of the streak on a bar: a number, a tick, or the prize of a gate.
class WinStreakNode : public UIBehaviour {
public:
    void SetupNode(int number, bool completed);
    void SetupForFailScreen(int number, bool completed);
    /// The slider has reached it. It pulses, and then opens its prize or leads to the lobby.
    void UpdateNode(int number);
    void UpdateClaimedNode();
    void GoToLobby();

private:
    struct RewardUI {
        Sprite m_defaultSprite;
        Sprite m_claimableSprite;
        Sprite m_claimedSprite;

        void Describe(Fields& fields);
    };

    void Describe(Fields& fields) override;
    void OnHiding() override;

    void Draw(int number, bool completed, Sprite RewardUI::* spriteAhead);
    const RewardUI* LookOf(int number) const;
    Routine Celebrate(int number);

    Sprite m_completedSprite;
    Sprite m_normalSprite;
    Ref<Image> m_nodeImage;
    Ref<Text> m_text;
    Ref<Object> m_checkMark;
    Ref<Object> m_glow;
    Ref<Object> m_shine;
    Ref<Image> m_rewardCompletedMark;
    RewardUI m_fewGemsUI;
    RewardUI m_moreGemUI;
    RewardUI m_maxGemsUI;
    RewardUI m_gemsVaultUI;
    RewardUI m_skinUI;
    RewardUI m_chestUI;

    int m_nodeNumber = 0;
    const RewardUI* m_look = nullptr; ///< Null for a plain node. It is kept, since a claim changes the table.
    RoutineHandle m_celebration;
};

/// The streak's bar on the victory screen: five counts at a time, and the popup of a gate's prize. It releases the
/// input that the victory screen has blocked for it.
class WinStreakUI : public UIBehaviour {
public:
    /// As the bar was before this win.
    void Setup();
    void PlayPopupAnimation();
    /// Fills the slider up to the new count.
    void UpdateStreak();
    /// Opens the popup.
    void ClaimReward(int rewardIndex, int nodeIndex, const Ref<WinStreakNode>& node);
    /// The popup's button.
    void ClaimReward();
    void OnRewardAnimationEnded();
    /// The next five counts, none of them reached.
    void FakeSetup();
    void ShowNextFiveNodesIfApplicable();
    /// Does nothing while the victory screen's gauge is the way out.
    void GoToLobby();
    void ReleaseInput();

private:
    void Describe(Fields& fields) override;
    void OnHiding() override;

    /// Deactivates the bar when the streak is off.
    bool StaysOn();
    void ShowBlock(int firstNumber, int reached);
    Routine Fill();
    void ShowPrize(const RewardBase& reward);

    std::vector<Ref<WinStreakNode>> m_nodes;
    Ref<Slider> m_slider;
    std::vector<float> m_sliderValues; ///< For 0 to 5 nodes reached.
    Ref<UIAnimationPlayer> m_winStreakPopupAnimation;
    Ref<UIAnimationPlayer> m_rewardShowAnimation;
    Ref<UIAnimationPlayer> m_rewardHideAnimation;
    Ref<Object> m_rewardPopup;
    Ref<Image> m_rewardImage;
    Ref<Image> m_skinFigure; ///< Stands in front of `m_skinSprite`.
    Ref<Text> m_rewardText;
    Sprite m_fewGemsSprite;
    Sprite m_moreGemSprite;
    Sprite m_maxGemsSprite;
    Sprite m_gemsVaultSprite;
    Sprite m_skinSprite;
    Sprite m_chestSprite;
    Ref<CurrencyFXUI> m_coinFx;
    Ref<CurrencyFXUI> m_hcFx;

    int m_currentNodeIndex = 0;
    Ref<WinStreakNode> m_currentNode;
    RoutineHandle m_fill;
    bool m_holdsInput = false;
};

/// The same bar on the game-over screen, snapped after the count that is at stake.
class StreakBreakUI : public UIBehaviour {
public:
    void Setup();

private:
    void Describe(Fields& fields) override;

    std::vector<Ref<WinStreakNode>> m_nodes;
    std::vector<Ref<Object>> m_chains; ///< The break after each node.
    Ref<Slider> m_sliderLeft;
    Ref<Slider> m_sliderRight;
};

// Kinds of component that have no behaviour of their own.

class WinStreakScreen : public UIBehaviour {};

class WinStreakSlot : public UIBehaviour {
private:
    void Describe(Fields& fields) override;

    std::string m_rewardId;
    Ref<Image> m_icon;
    Ref<Text> m_text;
    Ref<Text> m_nameText;
    WinStreakRewardDefinition m_definition;
};
