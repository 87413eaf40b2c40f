#include "ui_framework/widgets/ui_button.h"

#include "core/shortcuts.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/canvas/button.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/animation/ui_animation_handlers.h"
#include "ui_framework/views/ui_view.h"

namespace {

constexpr int kFeedbackPriority = 5;

} // namespace

inline namespace QuillLib {

REGISTER_COMPONENT(UIButton, -8000);

UIButton::FeedbackDefinition::FeedbackDefinition() = default;

void UIButton::FeedbackDefinition::Describe(Fields& fields) {
    fields.Optional("m_clickAnimationSequence", ClickAnimationSequence);
    fields.Optional("m_clickSound", ClickSound);
    fields.Optional("m_hapticType", HapticType);
    fields.Optional("m_analyticsEventName", AnalyticsEventName);
}

void UIButton::Describe(Fields& fields) {
    fields.Optional("m_clickCooldownDuration", m_clickCooldownDuration);
    fields.Optional("m_hasMultipleFeedbacks", m_hasMultipleFeedbacks);
    fields.Optional("m_feedbackProviderObject", m_feedbackProviderObject);
    fields.Optional("m_feedbackDefinitions", m_feedbackDefinitions);
    fields.Optional("m_defaultFeedback", m_defaultFeedback);
    fields.Optional("PreventPlayFeedbackAutomatically", PreventPlayFeedbackAutomatically);
    fields.Operation("SetInteractable", this, &UIButton::SetInteractable);
}

void UIButton::OnCreate() {
    GetButton().OnPreClick.Add(this, &UIButton::OnPreClick);
    m_interactable = GetButton().Interactable();
    if (!m_defaultFeedback)
        m_defaultFeedback = CreateFeedback();
    if (!m_feedbackDefinitions.contains(FeedbackType::SUCCESS))
        m_feedbackDefinitions.emplace(FeedbackType::SUCCESS, CreateFeedback());
}

void UIButton::OnStart() {
    if (!PreventPlayFeedbackAutomatically && m_hasMultipleFeedbacks && m_feedbackProviderObject)
        m_feedbackProvider = m_feedbackProviderObject->GetComponent<IButtonFeedbackProvider>();
}

void UIButton::OnPreClick() {
    if (m_clickCooldownDuration > 0)
        CoolDown(m_clickCooldownDuration);
    if (!PreventPlayFeedbackAutomatically)
        PlayFeedback(m_feedbackProvider ? m_feedbackProvider->GetFeedback() : FeedbackType::SUCCESS);
}

void UIButton::Rest() {
    constexpr float kSeconds = 0.5f;
    // No finger is on a hidden one.
    if (GetUIView()->IsVisible())
        CoolDown(std::max(m_clickCooldown, kSeconds));
}

void UIButton::RestAll(const Object& parent) {
    for (const Ref<UIButton>& button : parent.GetComponentsInChildren<UIButton>())
        button->Rest();
}

void UIButton::CoolDown(float seconds) {
    m_clickCooldown = seconds;
    m_isInClickCooldown = true;
    GetButton().SetInteractable(false);
}

void UIButton::PlayFeedback(FeedbackType feedbackType) {
    if (!m_hasMultipleFeedbacks) {
        if (m_defaultFeedback)
            PlayFeedback(*m_defaultFeedback);
    } else if (const auto found = m_feedbackDefinitions.find(feedbackType); found != m_feedbackDefinitions.end()) {
        PlayFeedback(found->second);
    } else {
        Log::Warning("UIButton {} is missing feedback {}!", Owner().Name(), EnumName(feedbackType));
    }
}

void UIButton::PlayFeedback(FeedbackDefinition& feedback) {
    // A new punch starts from the resting pose.
    const Ref<UIView> view = GetUIView();
    UIAnimationManager& animations = view->AnimationManager();
    if (m_defaultFeedback)
        animations.StopAnimationSequence(m_defaultFeedback->ClickAnimationSequence);
    for (auto& [type, definition] : m_feedbackDefinitions)
        animations.StopAnimationSequence(definition.ClickAnimationSequence);
    animations.PlayAnimationSequence(feedback.ClickAnimationSequence, kFeedbackPriority);

    Audio::Play(feedback.ClickSound);
    Haptics::Play(feedback.HapticType);
    if (const auto analytics = QuillLibCoreShortcuts::Get<AnalyticManager>();
        analytics && !feedback.AnalyticsEventName.empty())
        analytics->TrackDesignEvent("View:" + view->Name() + ":Button:" + feedback.AnalyticsEventName);
}

void UIButton::VisibleUpdate() {
    if (!m_isInClickCooldown)
        return;
    m_clickCooldown -= Time::UnscaledDelta();
    if (m_clickCooldown <= 0)
        OnCoolDownComplete();
}

void UIButton::OnCoolDownComplete() {
    m_clickCooldown = 0;
    m_isInClickCooldown = false;
    GetButton().SetInteractable(m_interactable);
}

bool UIButton::Interactable() const {
    return IsCreated() ? m_interactable : GetButton().Interactable();
}

void UIButton::SetInteractable(bool interactable) {
    m_interactable = interactable;
    GetButton().SetInteractable(interactable && !m_isInClickCooldown);
}

Button& UIButton::GetButton() const {
    return *GetComponent<Button>();
}

void UIButton::ResetFeedbacks() {
    m_defaultFeedback = CreateFeedback();
    m_feedbackDefinitions.clear();
    m_feedbackDefinitions.emplace(FeedbackType::SUCCESS, CreateFeedback());
}

UIButton::FeedbackDefinition UIButton::CreateFeedback() const {
    FeedbackDefinition feedback;
    UIAnimation& punch = feedback.ClickAnimationSequence.Animations.emplace_back();
    punch.Target = Owner();
    punch.AnimationType = "PUNCH SCALE";
    punch.AnimationHandler = std::make_unique<UIAnimationPunchScaleHandler>();
    return feedback;
}

} // namespace QuillLib
