#pragma once

#include "core/parameters/game_parameter_reference.h"
#include "engine/canvas/sprite.h"
#include "ui_framework/views/ui_behaviour.h"

class Graphic;
class Image;
class ParticleSystem;
class Text;

inline namespace QuillLib {
class CurrencyFXUI;
class RewardedAdButton;
} // namespace QuillLib

/// A heading, which fades while the bubble flies where it stands.
class YieldsToBubble : public Component {
private:
    void OnUpdate() override;
};

/// The bubble that drifts across the screen and offers one reward for a video. Others ask for it; it decides whether
/// one may come, and what it holds. After a few coin bubbles have been let go, the next is special and pays more.
class BubbleRV : public UIBehaviour {
public:
    enum class RewardType { SOFT_CURRENCY, HARD_CURRENCY, TANK, LIFE };

    struct RewardDefinition {
        ::Sprite Sprite;
        ::Sprite SmallSprite;
        bool DisplayAmount = false;
        Ref<ParticleSystem> BackgroundFX;
        GameParameterReference<float> Cooldown;
        GameParameterReference<float> FirstCooldown;
        GameParameterReference<int> LevelRequired;
        Color TopLeft = Color::White();
        Color TopRight = Color::White();
        Color BottomLeft{0, 0, 0, 1};
        Color BottomRight{0, 0, 0, 1};
        GameParameterReference<int> RVBubbleWatchedStepOne;
        GameParameterReference<int> RVBubbleWatchedStepTwo;
        GameParameterReference<int> RVBubbleWatchedStepThree;
        GameParameterReference<float> CooldownMultiplierStepOne;
        GameParameterReference<float> CooldownMultiplierStepTwo;
        GameParameterReference<float> CooldownMultiplierStepThree;

        /// For a player who has watched that many of its videos.
        float CooldownMultiplier(int watched) const;
        void Describe(Fields& fields);
    };

    /// What a place that takes coins asks for as the player steps in.
    static void OfferCoins();
    /// Not to those who have the tank's button.
    static void OfferTank(bool forceShow);

    /// With an `overrideAmount` of -1, the bubble works out its own. Forcing skips the level and the cooldown, but a
    /// request made while a bubble is up is always dropped.
    void TryShow(RewardType rewardType, int overrideAmount, bool forceShow);
    /// Takes the place of a bubble that is up.
    void ForceShowSpecialBubble();
    void Hide();
    /// Whether it has risen above a panel, to where the lobby's heading is.
    bool IsHigh() const { return m_dodge > 0 && m_duck < 1 && !m_isBubbleHidden; }

    void OnClick();
    void OnRewarded();
    void OnRewardFailed() { m_paused = false; }

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override;
    void OnShow() override;
    /// Others hide its view too, such as a level that starts.
    void OnHidden() override { m_isBubbleHidden = true; }
    void VisibleUpdate() override { UpdateBubblePosition(); }

    const RewardDefinition& DefinitionOf(RewardType type) const;
    float CooldownOf(RewardType type) const;
    float ComputeCoins();
    float Prize() const { return m_amount * m_coinMultiplier; }
    void Launch(bool special);
    void Dress();
    void UpdateBubblePosition();
    void PayCurrency(CurrencyFXUI& effect, const std::string& currency);

    Ref<RewardedAdButton> m_defaultrewardedAdButton;
    Ref<RewardedAdButton> m_specialRewardedAdButton;
    Ref<Object> m_defaultBubble;
    Ref<Object> m_specialBubble;
    Ref<Object> m_bubbleStart;
    Ref<Object> m_bubbleEnd;
    Ref<Object> m_lane; ///< While a panel stands in it, the bubble rises above it.
    Ref<Object> m_amountPanel;
    Ref<Text> m_rewardText;
    Ref<Image> m_rewardIcon;
    Ref<Image> m_rewardSmallIcon;
    Ref<Graphic> m_cornerGradient;
    Ref<CurrencyFXUI> m_coinUIFX;
    Ref<CurrencyFXUI> m_gemUIFX;
    std::vector<RewardDefinition> m_rewardDefinitions; ///< In the order of `RewardType`.
    Ref<Text> m_oldCoinAmount;
    Ref<Text> m_newCoinAmount;

    Vec3 m_bubbleScale{1};
    RewardType m_rewardType = RewardType::SOFT_CURRENCY;
    float m_amount = 0;
    float m_coinMultiplier = 1;
    float m_showTime = 0;  ///< Game time.
    float m_dodge = 0;     ///< From 0 in its lane to 1 above it.
    float m_duck = 0;      ///< From 0 in its lane to 1 below the narrator.
    double m_lastShow = 0; ///< Real time.
    int m_showCount = 0;
    bool m_paused = false;
    bool m_rewarded = false;
    bool m_isBubbleHidden = true;
    bool m_isSpecialForced = false; ///< For the show that is under way.
    Ref<Object> m_activeBubble;
    Ref<RewardedAdButton> m_activeButton;
};
