/*
 * Keeps an offer button in step with the network and the supply of rewarded ads, and turns a click
 * into a reward or a failure. Two events of the ad manager set the cached flags, and the flags
 * decide whether the ready or the not-ready event goes out. That happens only while the view is
 * visible, so showing the view works the state out again. A click checks the same flags, asks the
 * manager for an ad and gets the result back in `OnRewardEvent`.
 */
#include "services/ads/rewarded_ad_button.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/button.h"
#include "ui_framework/animation/ui_animation_handlers.h"
#include "ui_framework/views/ui_view.h"

namespace {

// Dereferences without a check, so it is for moments when the manager must exist. `OnDestroy`
// looks the manager up itself and tests for null.
AdManager& Ads() {
    return *QuillLibCoreShortcuts::Get<AdManager>();
}

} // namespace

inline namespace QuillLib {

REGISTER_COMPONENT(RewardedAdButton);

void RewardedAdButton::Describe(Fields& fields) {
    fields.Optional("m_adName", m_adName);
    fields.Optional("m_autoBindToButton", m_autoBindToButton);
    fields.Optional("m_onAdReady", m_onAdReady);
    fields.Optional("m_onAdNotReady", m_onAdNotReady);
    fields.Optional("m_onRewarded", m_onRewarded);
    fields.Optional("m_onRewardFail", m_onRewardFail);
    fields.Optional("m_preventPlayFeedbackAutomatically", m_preventPlayFeedbackAutomatically);
    fields.Operation("OnClick", this, &RewardedAdButton::OnClick);
}

void RewardedAdButton::OnCreate() {
    m_uiButton = GetComponent<UIButton>();
    // `OnRewardEvent` and `OnFail` play the feedback themselves, once the outcome is known.
    m_uiButton->PreventPlayFeedbackAutomatically = m_preventPlayFeedbackAutomatically;
    if (m_autoBindToButton)
        m_uiButton->GetButton().OnClick.Add(this, &RewardedAdButton::OnClick);
    Ads().OnNetworkReachabilityEvent.Add({this, &RewardedAdButton::OnNetworkChanged});
    Ads().OnRewardedAdAvailabilityEvent.Add({this, &RewardedAdButton::OnAvailabilityChanged});
}

void RewardedAdButton::OnDestroy() {
    if (const Ref<AdManager> ads = QuillLibCoreShortcuts::Get<AdManager>()) {
        ads->OnNetworkReachabilityEvent.Remove({this, &RewardedAdButton::OnNetworkChanged});
        ads->OnRewardedAdAvailabilityEvent.Remove({this, &RewardedAdButton::OnAvailabilityChanged});
    }
}

void RewardedAdButton::OnShow() {
    UIBehaviour::OnShow();
    UpdateState();
}

void RewardedAdButton::SetBypassRV(bool bypass) {
    m_bypassRV = bypass;
    m_onAdReady();
}

void RewardedAdButton::OnNetworkChanged(Reachability reachability) {
    m_networkReachability = reachability;
    UpdateStateIfVisible();
}

void RewardedAdButton::OnAvailabilityChanged(bool available) {
    m_rewardedAdAvailable = available;
    UpdateStateIfVisible();
}

// A hidden button only stores the new flag; `OnShow` catches up later.
void RewardedAdButton::UpdateStateIfVisible() {
    if (const Ref<UIView> view = GetUIView(); view && view->IsVisible())
        UpdateState();
}

void RewardedAdButton::UpdateState() {
    // Under a bypass neither event goes out from here, so a lost network cannot undo the ready
    // state that `SetBypassRV` announced.
    if (m_bypassRV)
        return;
    if (!IsReady())
        return m_onAdNotReady();
    m_onAdReady();
    if (IsActiveAndEnabled())
        Ads().OnRewardedSuggested(m_adName);
}

void RewardedAdButton::OnClick() {
    // A click is refused only if all three hold. With rewarded ads disabled, the request goes to
    // the manager even when no ad is ready.
    if (!IsReady() && !Ads().IsRewardedAdDisabled() && !m_bypassRV)
        return OnFail();
    OnRVTriggered();
    if (m_bypassRV)
        return OnRewardEvent(AdManager::ERewardedAdResult::REWARD_ONLY);
    // The button can be destroyed while its ad plays, and a delegate then goes quiet.
    Ads().ShowRewardedAd(Delegate<AdManager::ERewardedAdResult>(this, &RewardedAdButton::OnRewardEvent), m_adName);
}

void RewardedAdButton::OnRewardEvent(AdManager::ERewardedAdResult result) {
    // A `FAILED` result still rewards the player when ads are disabled or bypassed; the other
    // results always do.
    if (result == AdManager::ERewardedAdResult::FAILED && !Ads().IsRewardedAdDisabled() && !m_bypassRV)
        return OnFail();
    if (m_uiButton)
        m_uiButton->PlayFeedback(UIButton::FeedbackType::SUCCESS);
    m_onRewarded();
}

void RewardedAdButton::OnFail() {
    if (m_uiButton)
        m_uiButton->PlayFeedback(UIButton::FeedbackType::FAILURE);
    m_onRewardFail();
}

UIButton::FeedbackDefinition RewardedAdButton::CreateFeedback(bool isSuccessFeedback) const {
    UIButton::FeedbackDefinition feedback;
    UIAnimation& punch = feedback.ClickAnimationSequence.Animations.emplace_back();
    punch.Target = Owner();
    // The type text and the handler belong together, so change them as a pair.
    if (isSuccessFeedback) {
        punch.AnimationType = "PUNCH SCALE";
        punch.AnimationHandler = std::make_unique<UIAnimationPunchScaleHandler>();
    } else {
        punch.AnimationType = "PUNCH TRANSLATE";
        punch.AnimationHandler = std::make_unique<UIAnimationPunchTranslateHandler>();
    }
    return feedback;
}

} // namespace QuillLib
