#pragma once

#include "engine/scene/authored_event.h"
#include "services/ads/ad_manager.h"
#include "ui_framework/widgets/ui_button.h"

inline namespace QuillLib {

/// Makes the `UIButton` beside it an offer of a video. A click ends in exactly one of `OnRewarded` and `OnRewardFail`;
/// whoever listens to the first gives the reward.
class RewardedAdButton : public UIBehaviour {
public:
    /// Called just before the ad is asked for.
    Delegate<> OnRVTriggered;

    AuthoredEvent& OnRewarded() { return m_onRewarded; }
    AuthoredEvent& OnRewardFail() { return m_onRewardFail; }

    bool IsReady() const { return m_networkReachability != Reachability::NotReachable && m_rewardedAdAvailable; }
    /// The offer's name in the analytics.
    const std::string& AdName() const { return m_adName; }
    void SetAdName(std::string adName) { m_adName = std::move(adName); }
    /// Whether a click rewards at once, without a video.
    bool BypassRV() const { return m_bypassRV; }
    void SetBypassRV(bool bypass);

    /// An owner that calls this itself clears `m_autoBindToButton`, or one tap makes two requests.
    void OnClick();
    void OnRewardEvent(AdManager::ERewardedAdResult result);

    UIButton::FeedbackDefinition CreateFeedback(bool isSuccessFeedback) const;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;
    void OnShow() override;

private:
    void OnNetworkChanged(Reachability reachability);
    void OnAvailabilityChanged(bool available);
    void UpdateStateIfVisible();
    void UpdateState();
    void OnFail();

    Reachability m_networkReachability = Reachability::NotReachable;
    bool m_rewardedAdAvailable = false;
    std::string m_adName = "ScreenWidgetAction";
    bool m_autoBindToButton = true;
    AuthoredEvent m_onAdReady;
    AuthoredEvent m_onAdNotReady;
    AuthoredEvent m_onRewarded;
    AuthoredEvent m_onRewardFail;
    bool m_preventPlayFeedbackAutomatically = true;
    Ref<UIButton> m_uiButton;
    bool m_bypassRV = false;
};

} // namespace QuillLib
