#pragma once

#include "services/mediation/monitors/ad_monitors.h"

namespace Dasko::Sdk {
class ILogger;
}

namespace Dasko::Sdk::MediationMax {

/// Passes a provider's calls on to all the monitors of its format, in order. A monitor that fails is logged and counts
/// as consenting, so none of these operations fails.
template <class Monitor>
class AdMonitorBundle {
public:
    AdMonitorBundle(Monitors<Monitor> monitors, std::shared_ptr<ILogger> logger);

    Task<> Initialize() const;
    /// Every monitor is asked, also after a veto.
    Task<bool> ValidateAdLoadAsync(std::string adUnitId) const;
    void AdLoadConsumed(const std::string& adUnitId) const;

protected:
    /// Runs `asyncOp` for all the monitors side by side, waits for the slowest, and logs the first failure.
    Task<> PrepareAll(std::function<Task<>(Monitor&)> asyncOp) const;
    /// Logs the exception that is being handled.
    void LogFailure(std::string_view operation, std::string_view kind = "Exception") const;

    Monitors<Monitor> m_monitors;

private:
    std::shared_ptr<ILogger> m_logger;
};

template <class Monitor>
class FullScreenAdMonitorBundle final : public AdMonitorBundle<Monitor> {
public:
    using AdMonitorBundle<Monitor>::AdMonitorBundle;

    Task<> BeforeAdLoadAsync(const std::string& adUnitId) const;
    bool ValidateAdCanShow(const std::string& adUnitId) const;
};

using RewardedAdMonitorBundle = FullScreenAdMonitorBundle<IRewardedAdMonitor>;
using InterstitialAdMonitorBundle = FullScreenAdMonitorBundle<IInterstitialAdMonitor>;

class BannerAdMonitorBundle final : public AdMonitorBundle<IBannerAdMonitor> {
public:
    using AdMonitorBundle::AdMonitorBundle;

    Task<> BeforeAdLoadAsync(const std::string& adUnitId, const IReadOnlyBannerStyle& bannerStyle) const;
};

} // namespace Dasko::Sdk::MediationMax
