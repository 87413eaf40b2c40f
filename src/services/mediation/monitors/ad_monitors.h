#pragma once

#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "services/mediation/platform/mediation_sdk.h"
#include "services/sdk_ads/ad_types.h"

namespace Dasko::Sdk::MediationMax {

/// Follows the ads of one format: it may prepare each load, and veto an ad that has loaded. A class is found through
/// the type registry, under the interfaces of its formats, and its one instance serves them all.
class IAdMonitor {
public:
    virtual ~IAdMonitor() = default;

    virtual Task<> Initialize() { co_return; }
    /// False makes a failed load of it.
    virtual Task<bool> ValidateAdLoadAsync(std::string /*adUnitId*/) { co_return true; }
    /// The unit's ad has been displayed, destroyed or refused, or has failed.
    virtual void AdLoadConsumed(const std::string& /*adUnitId*/) {}
};

class IFullScreenAdMonitor : public IAdMonitor {
public:
    virtual Task<> BeforeAdLoadAsync(std::string /*adUnitId*/) { co_return; }
    /// False makes a failed show of it.
    virtual bool ValidateAdCanShow(const std::string& /*adUnitId*/) { return true; }
};

class IRewardedAdMonitor : public IFullScreenAdMonitor {};
class IInterstitialAdMonitor : public IFullScreenAdMonitor {};

class IBannerAdMonitor : public IAdMonitor {
public:
    virtual Task<> BeforeAdLoadAsync(std::string /*adUnitId*/, IReadOnlyBannerStyle /*bannerStyle*/) { co_return; }
};

template <class Monitor>
using Monitors = std::vector<std::shared_ptr<Monitor>>;

namespace detail {

/// Passes the calls of one interface on with the name of its format.
template <class Interface, AdFormat Format, class... Style>
class FormatRelay : public Interface {
    Task<> Initialize() final { return InitializeFor(Format); }
    Task<> BeforeAdLoadAsync(std::string adUnitId, Style...) final { return BeforeLoadOf(Format, std::move(adUnitId)); }

    virtual Task<> InitializeFor(AdFormat format) = 0;
    virtual Task<> BeforeLoadOf(AdFormat format, std::string adUnitId) = 0;
};

} // namespace detail

/// The base of a monitor that prepares the loads of every format. The interfaces share their signatures, so a plain
/// override could not tell which format is calling: override `InitializeFor` and `BeforeLoadOf` instead.
class AllFormatsAdMonitor : public detail::FormatRelay<IInterstitialAdMonitor, AdFormat::Interstitial>,
                            public detail::FormatRelay<IRewardedAdMonitor, AdFormat::Rewarded>,
                            public detail::FormatRelay<IBannerAdMonitor, AdFormat::Banner, IReadOnlyBannerStyle> {};

} // namespace Dasko::Sdk::MediationMax
