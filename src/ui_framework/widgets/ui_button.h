#pragma once

#include "engine/audio/sound_name.h"
#include "engine/platform/haptics.h"
#include "ui_framework/animation/ui_animation.h"
#include "ui_framework/views/ui_behaviour.h"

#include <map>

class Button;

inline namespace QuillLib {

class IButtonFeedbackProvider;

/// Sits beside a `Button` and gives each click, before the game's own handlers run, a cooldown and a feedback: an
/// animation, a sound, a haptic pulse and perhaps an analytics event.
class UIButton : public UIBehaviour {
public:
    enum class FeedbackType { SUCCESS, FAILURE, USER_DEFINED_1, USER_DEFINED_2, USER_DEFINED_3 };
    static constexpr FeedbackType FeedbackFor(bool succeeds) {
        return succeeds ? FeedbackType::SUCCESS : FeedbackType::FAILURE;
    }

    struct FeedbackDefinition {
        UIAnimationSequence ClickAnimationSequence;
        SoundName ClickSound = "UI_Button_OK";
        HapticPreset HapticType = HapticPreset::Selection;
        std::string AnalyticsEventName;

        FeedbackDefinition();
        void Describe(Fields& fields);
    };

    /// For a button whose outcome is known only later; its owner then calls `PlayFeedback`.
    bool PreventPlayFeedbackAutomatically = false;

    /// A button with a single feedback plays that one, whatever the type.
    void PlayFeedback(FeedbackType feedbackType);
    void PlayFeedback(FeedbackDefinition& feedback);

    /// What is wanted; during a cooldown the button is locked all the same.
    bool Interactable() const;
    void SetInteractable(bool interactable);
    /// Ignores touches for a moment. For a button that has just changed its offer or its place under a tapping finger,
    /// whose next tap was meant for what stood there before.
    void Rest();
    /// Has every button under that object rest.
    static void RestAll(const Object& parent);
    float ClickCooldownDuration() const { return m_clickCooldownDuration; }
    void SetClickCooldownDuration(float seconds) { m_clickCooldownDuration = seconds; }
    Button& GetButton() const;

    std::map<FeedbackType, FeedbackDefinition>& FeedbackDefinitions() { return m_feedbackDefinitions; }
    /// Makes a punch of the button's scale both the default feedback and the only definition, SUCCESS.
    void ResetFeedbacks();
    FeedbackDefinition CreateFeedback() const;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnHidden() override { OnCoolDownComplete(); }
    void VisibleUpdate() override;

private:
    void OnPreClick();
    void CoolDown(float seconds);
    void OnCoolDownComplete();

    float m_clickCooldownDuration = 1; ///< Unscaled seconds; 0 for none.
    bool m_hasMultipleFeedbacks = false;
    Ref<Object> m_feedbackProviderObject;
    std::map<FeedbackType, FeedbackDefinition> m_feedbackDefinitions;
    std::optional<FeedbackDefinition> m_defaultFeedback; ///< That of `CreateFeedback` unless it is authored.

    Ref<IButtonFeedbackProvider> m_feedbackProvider;
    bool m_interactable = true;
    bool m_isInClickCooldown = false;
    float m_clickCooldown = 0;
};

/// A component that decides, as its button is pressed, whether that press will succeed.
class IButtonFeedbackProvider {
public:
    virtual UIButton::FeedbackType GetFeedback() = 0;

protected:
    ~IButtonFeedbackProvider() = default;
};

} // namespace QuillLib
