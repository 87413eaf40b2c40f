#pragma once

#include "engine/platform/network.h"
#include "engine/scene/component.h"
#include "services/ads/status_event.h"

inline namespace QuillLib {

struct AdSaveData;
class IAdHandler;

enum class EBannerAdEvent { LOAD_SUCCESS, LOAD_FAILED, CLICKED, SCREEN_PRESENTED, SCREEN_DISMISSED };
enum class EInterstitialAdEvent { LOAD_SUCCESS, LOAD_FAILED, CLICKED, OPENED, CLOSED, SHOW_SUCCESS, SHOW_FAILED };
enum class ERewardedAdEvent {
    AVAILABLE,
    NOT_AVAILABLE,
    SUGGESTED,
    CLICKED,
    STARTED,
    CLOSED,
    TRIGGERED,
    SHOW_FAILED,
    REWARDED,
    FIRST_REWARDED_EVER,
    FIRST_REWARDED_SESSION
};

/// The one way to ask for an ad. It paces interstitials by real time, counts and reports what was watched, and leaves
/// the showing to its handler. Every request's callback is answered exactly once; while one full-screen ad is pending,
/// a request for another is answered FAILED. An interstitial that only counts down lets a video go first if nobody
/// waits for it.
class AdManager : public Component {
public:
    enum class EInterstitialAdResult { FAILED, NOT_NECESSARY, DASKO_SUCCESS, ODEEO_SUCCESS };
    enum class ERewardedAdResult { FAILED, REWARD_ONLY, SUCCESS };
    enum class PlacementType { HIGH_VALUE, DEFAULT, USER, AUDIO_IS };
    /// The main handler, and the one for audio ads.
    enum class AdType { DaskoTolva, Odeeo };

    /// Either may be called many seconds later, so capture a `Ref` and not `this`.
    using InterstitialAdResult = std::function<void(EInterstitialAdResult)>;
    using RewardedAdResult = std::function<void(ERewardedAdResult)>;

    /// How a handler reports back.
    struct AdEvents {
        Delegate<AdType> OnInitialized;
        Delegate<> OnBannerAdLoaded;
        Delegate<> OnBannerAdClicked;
        Delegate<> OnBannerAdLoadFailed;
        Delegate<> OnBannerScreenPresented;
        Delegate<> OnBannerScreenDismissed;
        Delegate<PlacementType> OnInterstitialAdLoaded;
        Delegate<PlacementType> OnInterstitialAdClicked;
        Delegate<PlacementType> OnInterstitialAdLoadFailed;
        Delegate<PlacementType> OnInterstitialAdOpened;
        Delegate<PlacementType> OnInterstitialAdClosed;
        Delegate<PlacementType> OnInterstitialAdShowSucceededEvent;
        Delegate<PlacementType> OnInterstitialAdShowFailedEvent;
        Delegate<PlacementType> OnRewardedVideoAvailable;
        Delegate<PlacementType> OnRewardedVideoNotAvailable;
        Delegate<PlacementType> OnRewardedVideoClicked;
        Delegate<PlacementType> OnRewardedVideoAdStarted;
        Delegate<PlacementType> OnRewardedVideoAdClosed;
        Delegate<PlacementType> OnRewardedVideoAdRewarded;
        Delegate<PlacementType> OnRewardedVideoAdShowFailed;
    };

    static constexpr float NETWORK_REFRESH_COOLDOWN = 1; ///< Unscaled seconds.

    bool InterstitialAdsDisabled = false;
    bool BannerAdsDisabled = false;
    /// Rewards are then given without their video.
    bool RewardedAdsDisabled = false;
    /// Rewarded ads that paid out since the application last paused.
    int RewardedAdSession = 0;

    LatchedEvent OnInitializedEvent;
    StatusEvent<Reachability> OnNetworkReachabilityEvent{&Network::CurrentReachability};
    StatusEvent<bool> OnRewardedAdAvailabilityEvent{[this] { return m_lastRewardedAdAvailability; }};
    Delegate<> OnRewardedAdWatched;
    Delegate<> OnInterstitialAdWatched;

    static void RunOnStart();

    QuillLib::AdSaveData& AdSaveData() const { return *m_saveData; }
    Reachability LastNetworkReachability() const { return m_lastNetworkReachability; }

    void SetAdHandler(const Ref<IAdHandler>& handler);
    void SetOdeeoAdHandler(const Ref<IAdHandler>& handler);
    bool CheckIsInitialized(AdType adType) const;

    /// A banner shows by itself once it has loaded.
    void LoadBanner();
    void ShowBanner();
    void HideBanner();
    void DestroyBanner();
    bool IsBannerActive() const { return m_isBannerActive; }
    bool IsBannerAdDisabled() const;

    /// What `ShowInterstitial` would do now: a success means that one is due and ready.
    EInterstitialAdResult GetInterstitialState(bool bypassTimer, bool tryPlayOdeeo) const;
    void ShowInterstitial(InterstitialAdResult callback = nullptr, bool bypassTimer = false, bool tryPlayOdeeo = false);
    void ShowInterstitialAfterAdBreak();
    bool IsInterstitialAdDisabled() const;
    bool IsInterstitialAvailable(AdType adType) const;
    void ResetInterstitialTimer(int RVCoolDownTimer);
    void ResetOdeeoISTimer();

    void ShowRewardedAd(RewardedAdResult callback, const std::string& adName);
    bool IsRewardedAdDisabled() const { return RewardedAdsDisabled; }
    bool IsRewardedAdPending() const { return m_currentRewardedCallback.has_value(); }
    /// Reports that the player is being offered this ad.
    void OnRewardedSuggested(const std::string& adName);

private:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnApplicationPause(bool paused) override;

    AdEvents MakeAdEvents();
    bool IsAdPending() const { return m_currentInterstitialCallback || IsRewardedAdPending(); }
    bool MayInterstitialWait() const;
    template <class Callback, class Result>
    void Answer(std::optional<Callback>& pending, Result result);

    void OnInitialized(AdType adType);
    void OnBannerAdLoaded();
    void OnInterstitialAdClosed(PlacementType placement);
    void OnInterstitialAdShowSucceededEvent(PlacementType placement);
    void OnInterstitialAdShowFailedEvent(PlacementType placement);
    void SetRewardedAvailability(bool available, PlacementType placement);
    void FailRewardedAd(ERewardedAdEvent adEvent, PlacementType placement);
    void OnRewardedVideoAdRewarded(PlacementType placement);
    /// The player has paid with his time, and no game that is killed may take that back.
    Routine SaveReward();

    // These are in ad_manager_analytics.cpp.
    void Report(EBannerAdEvent adEvent) const;
    void Report(EInterstitialAdEvent adEvent, PlacementType placement) const;
    void Report(ERewardedAdEvent adEvent, PlacementType placement, const std::string& adName) const;

    std::shared_ptr<QuillLib::AdSaveData> m_saveData;
    Ref<IAdHandler> m_adHandler;
    Ref<IAdHandler> m_odeeoAdHandler;
    bool m_initialized = false;
    bool m_isOdeeoInitialized = false;
    AdEvents m_adEvents;
    bool m_isBannerActive = false;
    double m_nextInterstitialTime = 0; ///< Real seconds since start-up.
    double m_nextOdeeoISTime = 0;
    // Each is set while its ad is pending, also for a request that came without a callback.
    std::optional<InterstitialAdResult> m_currentInterstitialCallback;
    std::optional<RewardedAdResult> m_currentRewardedCallback;
    std::string m_currentRewardedName;
    Reachability m_lastNetworkReachability = Reachability::NotReachable;
    bool m_lastRewardedAdAvailability = false;
    float m_networkAvailabilityRefresh = 0; ///< Unscaled time of the next poll.
};

/// Shows the manager's ads through some ad network.
class IAdHandler {
public:
    virtual ~IAdHandler() = default;

    virtual void InitHandler(const AdManager::AdEvents& events) = 0;
    virtual void LoadBanner() = 0;
    virtual void ShowBanner() = 0;
    virtual void HideBanner() = 0;
    virtual void DestroyBanner() = 0;
    virtual void ShowInterstitial() = 0;
    /// Shows an interstitial, perhaps after a warning.
    virtual void StartInterstitialSequence() = 0;
    virtual bool IsInterstitialAvailable() const = 0;
    virtual void ShowRewardedAd() = 0;
    /// The number that goes with every design event about a rewarded ad.
    virtual int GetRVData() const = 0;
};

} // namespace QuillLib
