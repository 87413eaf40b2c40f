#pragma once

#include <memory>
#include <optional>

#include "engine/async/task.h"
#include "engine/platform/screen.h"
#include "services/analytics/analytics_types.h"
#include "services/sdk_ads/ad_types.h"

namespace Dasko::Sdk::Ads {

/// What the providers of every format share. They raise their events on the main thread.
class IAdProvider {
public:
    virtual ~IAdProvider() = default;

    Event<const IAdInfo&> AdLoaded;
    Event<const IAdInfo&> AdLoadFailed;
    Event<const IAdInfo&> AdClicked;
    Event<const AdRevenueData&> AdRevenuePaid;

    /// Where its ads come from: "mediation", "dummy" or "none".
    virtual std::string SourceName() const = 0;
    virtual std::string AnalyticsAdTypeName() const = 0;
    virtual Task<> InitializeAsync() = 0;
    virtual bool CanShowAd(const std::string& adUnitId) const = 0;
};

class IFullScreenAdProvider : public IAdProvider {
public:
    Event<const IAdInfo&> AdShown;
    Event<const IAdInfo&> AdShowFailed;
    Event<const IAdInfo&> AdHidden;
    /// Never for an interstitial. The game pays only for a reward that comes before `AdHidden`.
    Event<const IAdInfo&, const IAdReward&> AdRewardEarned;

    virtual void ShowAd(const std::string& adUnitId, const std::string& placementName) = 0;
    virtual Task<bool> LoadAdAsync(std::string adUnitId) = 0;
};

class IRewardedAdProvider : public IFullScreenAdProvider {
public:
    std::string AnalyticsAdTypeName() const final { return "rewarded_video"; }
};

class IInterstitialAdProvider : public IFullScreenAdProvider {
public:
    std::string AnalyticsAdTypeName() const final { return "interstitial"; }
};

class IBannerAdProvider : public IAdProvider {
public:
    /// A banner has opened a screen of its own, and closed it.
    Event<const IAdInfo&> AdScreenPresented;
    Event<const IAdInfo&> AdScreenDismissed;

    std::string AnalyticsAdTypeName() const final { return "banner"; }

    virtual void ShowAd(const std::string& adUnitId) = 0;
    virtual void HideAd(const std::string& adUnitId) = 0;
    virtual void DestroyAd(const std::string& adUnitId) = 0;
    virtual std::optional<IReadOnlyBannerStyle> GetAdStyle(const std::string& adUnitId) const = 0;
    virtual void SetAdStyle(const std::string& adUnitId, const IReadOnlyBannerStyle& style) = 0;
    virtual Task<bool> LoadAdAsync(std::string adUnitId, std::string placementName, IReadOnlyBannerStyle style) = 0;
    virtual PixelRect GetAdRect(const std::string& adUnitId) const = 0;
};

/// How a module offers a provider. Register the class under this interface with `ReflectionUtility`.
template <class T>
class IServiceProvider {
public:
    virtual ~IServiceProvider() = default;

    /// The argument only tells apart the services of a class that offers several.
    virtual std::shared_ptr<T> GetService(std::type_identity<T>) = 0;
};

} // namespace Dasko::Sdk::Ads
