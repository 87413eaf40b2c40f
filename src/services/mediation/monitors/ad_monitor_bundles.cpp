/*
 * Runs a provider's calls over all the monitors of one format and turns their failures into log
 * entries. Preparing a load runs the monitors side by side; the other calls go through them one by
 * one, in list order. A single false is enough to veto, while a monitor that throws leaves the
 * answer as it was.
 */
#include "services/mediation/monitors/ad_monitor_bundles.h"

#include <fmt/format.h>

#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk::MediationMax {
namespace {

/// Turns what the call itself throws into a failed task.
template <class T>
Task<> Launch(std::function<Task<>(T&)> asyncOp, std::shared_ptr<T> object) {
    // The function and the object are held by value in this coroutine, so both last until the
    // operation has ended.
    co_await asyncOp(*object);
}

/// Starts them all and waits for them all; then fails as the first in the list did, if any has.
template <class T>
Task<> SafeWhenAll(std::vector<std::shared_ptr<T>> objects, std::function<Task<>(T&)> asyncOp) {
    std::vector<Task<>> tasks;
    tasks.reserve(objects.size());
    for (const auto& object : objects)
        tasks.push_back(Launch(asyncOp, object));
    std::exception_ptr firstFailure;
    // All are running already, so awaiting them in turn takes as long as the slowest: with 3 s and
    // 1 s, about 3 s in all. A failure is kept and not thrown here, so that the remaining tasks
    // are still awaited.
    for (const Task<>& task : tasks) {
        try {
            co_await task;
        } catch (...) {
            if (!firstFailure)
                firstFailure = std::current_exception();
        }
    }
    if (firstFailure)
        std::rethrow_exception(firstFailure);
}

} // namespace

template <class Monitor>
AdMonitorBundle<Monitor>::AdMonitorBundle(Monitors<Monitor> monitors, std::shared_ptr<ILogger> logger)
    : m_monitors(std::move(monitors)), m_logger(std::move(logger)) {}

template <class Monitor>
Task<> AdMonitorBundle<Monitor>::Initialize() const {
    for (const auto& monitor : m_monitors) {
        try {
            co_await monitor->Initialize();
        } catch (...) {
            LogFailure("Initialize");
        }
    }
}

template <class Monitor>
Task<> AdMonitorBundle<Monitor>::PrepareAll(std::function<Task<>(Monitor&)> asyncOp) const {
    try {
        co_await SafeWhenAll(m_monitors, std::move(asyncOp));
    } catch (...) {
        LogFailure("BeforeAdLoadAsync", "Error");
    }
}

template <class Monitor>
Task<bool> AdMonitorBundle<Monitor>::ValidateAdLoadAsync(std::string adUnitId) const {
    bool isValid = true;
    for (const auto& monitor : m_monitors) {
        try {
            // The flag is only ever set to false, so a later approval cannot undo a veto.
            if (!co_await monitor->ValidateAdLoadAsync(adUnitId))
                isValid = false;
        } catch (...) {
            LogFailure("ValidateAdLoadAsync");
        }
    }
    co_return isValid;
}

template <class Monitor>
void AdMonitorBundle<Monitor>::AdLoadConsumed(const std::string& adUnitId) const {
    for (const auto& monitor : m_monitors) {
        try {
            monitor->AdLoadConsumed(adUnitId);
        } catch (...) {
            LogFailure("AdLoadConsumed");
        }
    }
}

template <class Monitor>
void AdMonitorBundle<Monitor>::LogFailure(std::string_view operation, std::string_view kind) const {
    // The current exception is null outside a handler, so this must be called from within a catch
    // block.
    m_logger->LogError(fmt::format("{} while calling {}.{}", kind, NameOf(typeid(Monitor)), operation),
                       std::current_exception());
}

template <class Monitor>
Task<> FullScreenAdMonitorBundle<Monitor>::BeforeAdLoadAsync(const std::string& adUnitId) const {
    // Copies the id into the function, because the task may go on after the caller's string is
    // gone.
    return this->PrepareAll([=](Monitor& monitor) { return monitor.BeforeAdLoadAsync(adUnitId); });
}

template <class Monitor>
bool FullScreenAdMonitorBundle<Monitor>::ValidateAdCanShow(const std::string& adUnitId) const {
    bool canShow = true;
    for (const auto& monitor : this->m_monitors) {
        try {
            // The &= does not short-circuit, so each monitor is asked even after a refusal.
            canShow &= monitor->ValidateAdCanShow(adUnitId);
        } catch (...) {
            this->LogFailure("ValidateAdCanShow");
        }
    }
    return canShow;
}

Task<> BannerAdMonitorBundle::BeforeAdLoadAsync(const std::string& adUnitId,
                                                const IReadOnlyBannerStyle& bannerStyle) const {
    return PrepareAll([=](IBannerAdMonitor& monitor) { return monitor.BeforeAdLoadAsync(adUnitId, bannerStyle); });
}

// The member templates are defined in this source file, so a monitor type used elsewhere must be
// instantiated here or linking fails.
template class AdMonitorBundle<IRewardedAdMonitor>;
template class AdMonitorBundle<IInterstitialAdMonitor>;
template class AdMonitorBundle<IBannerAdMonitor>;
template class FullScreenAdMonitorBundle<IRewardedAdMonitor>;
template class FullScreenAdMonitorBundle<IInterstitialAdMonitor>;

} // namespace Dasko::Sdk::MediationMax
