#pragma once

#include <memory>

#include "engine/async/task.h"
#include "engine/platform/screen.h"
#include "services/sdk_ads/ad_types.h"

namespace Dasko::Sdk {

namespace Ads {
class IBannerAdProvider;
class IInterstitialAdProvider;
class IRewardedAdProvider;
} // namespace Ads

/// Raised on the main thread, in the provider's order. A change of availability comes up to a second late.
struct FullScreenAdEvents {
    Event<const IAdInfo&, bool> AdAvailabilityChanged;
    Event<const IAdInfo&> AdShown;
    Event<const IAdInfo&> AdShowFailed;
    Event<const IAdInfo&> AdHidden;
    /// Never for an interstitial.
    Event<const IAdInfo&, const IAdReward&> AdRewardEarned;
};

/// Keeps one full-screen ad of its kind loaded, and shows it on request.
class IFullScreenAds {
public:
    virtual ~IFullScreenAds() = default;

    virtual FullScreenAdEvents& Events() = 0;
    virtual bool IsAdAvailable() const = 0;
    virtual bool IsHighValueAdAvailable() const = 0;
    /// Without an available ad this logs an error and raises `AdShowFailed` at once.
    virtual void ShowAd(const std::string& placementName) = 0;
};

using IRewardedAds = IFullScreenAds;
using IInterstitialAds = IFullScreenAds;

struct BannerAdEvents {
    Event<const IAdInfo&> AdLoaded;
    Event<const IAdInfo&> AdLoadFailed;
};

/// The one banner. It is loaded only on request.
class IBannerAds {
public:
    virtual ~IBannerAds() = default;

    virtual BannerAdEvents& Events() = 0;
    /// A change restyles the loaded banner.
    virtual BannerStyle& AdStyle() = 0;
    virtual void LoadAd(const std::string& placementName) = 0;
    /// A show that cannot be served yet waits until it can, unless `HideAd` or `DestroyAd` calls it off.
    virtual void ShowAd() = 0;
    virtual void HideAd() = 0;
    /// All zero while no banner is on the screen.
    virtual PixelRect GetAdRect() const = 0;
    virtual void DestroyAd() = 0;
};

/// The SDK's ad facade, reached as `DaskoTolva::Ads()`.
class IAdverts {
public:
    virtual ~IAdverts() = default;

    virtual IRewardedAds& Rewarded() = 0;
    virtual IInterstitialAds& Interstitial() = 0;
    virtual IBannerAds& Banner() = 0;
    /// For listening to; ads are loaded and shown through the three services above.
    virtual Ads::IRewardedAdProvider& RewardedAdProvider() = 0;
    virtual Ads::IInterstitialAdProvider& InterstitialAdProvider() = 0;
    virtual Ads::IBannerAdProvider& BannerAdProvider() = 0;
    /// Where the videos come from: "mediation", "dummy" or "none".
    virtual std::string SourceName() const = 0;

    /// Called once, when the remote variables are in and the network is reachable.
    virtual Task<> InitializeAsync() = 0;
};

/// Picks the providers as the configuration says.
std::shared_ptr<IAdverts> CreateAdverts();

} // namespace Dasko::Sdk
