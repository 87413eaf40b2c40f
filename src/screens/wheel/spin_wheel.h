#pragma once

#include "engine/math/curve.h"
#include "ui_framework/widgets/ui_button.h"

class CanvasGroup;
class Image;
class Text;
class WheelOfFortuneRewardSlot;

inline namespace QuillLib {
class RewardedAdButton;
}

/// The wheel of fortune itself. It drifts until it is spun, and where it will stop is decided before it turns.
class SpinWheel : public Component, public IButtonFeedbackProvider {
public:
    /// The spins that win the best prize, up to the first that cannot be read.
    static std::vector<int> ParseBestSpins();

    /// Takes the price, if this spin has one. Without `success`, or while the wheel is busy, it only says no.
    void Spin(bool success, bool notEnoughMoney);
    UIButton::FeedbackType GetFeedback() override;
    /// Whether the spins so far number one of those that land on slot 0.
    bool IsBestSpinIndex() const;
    static float ConvertToAbsoluteAngle(float degrees);

private:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { m_inputBlocker->SetActive(false); }

    int ChooseSlot() const;
    Routine Drift();
    Routine SpinTo(float seconds, float targetAngle);
    float Angle() const;
    void SetAngle(float degrees);
    void FakePinPhysicsHandling(float previousAngle, bool& cycleDone);

    std::vector<Ref<WheelOfFortuneRewardSlot>> prize; ///< Slot i is under the pin at i times `anglePerItem`.
    std::vector<Curve> animationCurves;
    Ref<Object> m_inputBlocker;
    Ref<UIButton> m_uiButton;
    Ref<Object> m_pin;
    bool m_addRandomAngle = false;
    float m_pinGravity = 2; ///< Degrees a frame.
    float bufferAngle = 15; ///< How far the pin stops from a slot's edge, at least.
    float offset = 4;       ///< How early the pin meets a peg.
    SoundName m_tickSound;

    float anglePerItem = 0;
    float m_pinDivisionAngle = 0; ///< From peg to peg.
    int randomTime = 0;
    int itemNumber = 0;
    std::vector<int> m_bestRewardIndexes;
};

/// Shows what the next spin costs (nothing, a pass, a video or gems) or that today's are used up, and asks for it.
class WheelOfFortuneSpinButton : public Component {
public:
    void RefreshButton();
    void OnClick();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override { RefreshButton(); }
    void OnUpdate() override { RefreshButton(); }

    Ref<Object> m_freeText;
    Ref<Object> m_paid;
    Ref<Text> m_paidText; ///< The price alone, which turns red.
    Ref<Object> m_dailyLimitText;
    Ref<Object> m_RVText;
    Ref<RewardedAdButton> m_RVButton;
    Ref<SpinWheel> m_mainWheel;
    Ref<Button> m_button;
    Ref<Image> m_foreground;
    Color m_invalidColor{1, 0, 0, 1};
    Color m_normalColor = Color::White();
    Color m_foregroundColor;
    Color m_disabledColor;
    std::vector<Ref<CanvasGroup>> m_restingWhileItTurns; ///< The screen's other buttons.

    bool m_isUsingFreePass = false;
};
