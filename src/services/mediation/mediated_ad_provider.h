#pragma once

#include <map>

#include "services/mediation/analytics/ad_analytics.h"
#include "services/mediation/event_safe_invoker.h"
#include "services/mediation/max_initializer.h"
#include "services/mediation/platform/mediation_sdk.h"
#include "services/sdk_ads/ad_providers.h"

namespace Dasko::Sdk::MediationMax {

/// What the providers of all three formats share: their start, and the wait for the mediation's word on a load. A
/// provider owns, or shares the ownership of, all that it uses, and must outlive its tasks.
template <class Interface, class Bundle>
class MediatedAdProvider : public Interface, public Referable {
public:
    std::string SourceName() const final { return "mediation"; }

    Task<> InitializeAsync() final {
        MediationCallbacks& callbacks = IMediationSdk::Instance().Callbacks(m_format);
        callbacks.Loaded.Add(this, &MediatedAdProvider::OnAdLoadedEvent);
        callbacks.LoadFailed.Add(this, &MediatedAdProvider::OnAdLoadFailedEvent);
        Subscribe(callbacks);
        co_await m_adMonitor.Initialize();
        co_await m_analyticsController.Initialize();
        co_await m_maxInitializer->Initialize();
    }

protected:
    MediatedAdProvider(AdFormat format, std::shared_ptr<ILogger> logger,
                       std::shared_ptr<IMaxInitializer> maxInitializer, AdAnalytics analyticsController,
                       Bundle adMonitor)
        : m_format(format), m_logger(std::move(logger)), m_analyticsController(std::move(analyticsController)),
          m_adMonitor(std::move(adMonitor)), m_maxInitializer(std::move(maxInitializer)) {}

    /// To whatever the format hears of besides its loads.
    virtual void Subscribe(MediationCallbacks& callbacks) = 0;

    /// Ends with the next report on this unit: true when an ad has loaded. Take it before making the request, which
    /// may be answered at once.
    Task<bool> NextLoadReport(const std::string& adUnitId) { return m_pendingLoads[adUnitId].GetTask(); }

    /// For when no report will come.
    void CancelPendingLoads(const std::string& adUnitId) {
        if (const auto pending = m_pendingLoads.extract(adUnitId))
            pending.mapped().Cancel();
    }

    template <class... Args>
    void Raise(const Event<Args...>& event, std::type_identity_t<Args>... args) const {
        EventSafeInvoker::SafeInvoke(event, *m_logger, args...);
    }

    const AdFormat m_format;
    std::shared_ptr<ILogger> m_logger;
    AdAnalytics m_analyticsController;
    Bundle m_adMonitor;

private:
    void OnAdLoadedEvent(const std::string& adUnitId, const MediatedAd& adInfo) {
        m_analyticsController.RegisterAdLoaded(adUnitId, adInfo);
        SettlePendingLoads(adUnitId, true);
    }

    void OnAdLoadFailedEvent(const std::string& adUnitId, const MediationError& errorInfo) {
        m_analyticsController.RegisterAdLoadFailed(adUnitId, errorInfo);
        SettlePendingLoads(adUnitId, false);
    }

    void SettlePendingLoads(const std::string& adUnitId, bool loaded) {
        // Taken out first, because the waterfall's next try starts inside this call.
        if (const auto pending = m_pendingLoads.extract(adUnitId))
            pending.mapped().SetResult(loaded);
    }

    std::shared_ptr<IMaxInitializer> m_maxInitializer;
    std::map<std::string, TaskSource<bool>> m_pendingLoads;
};

} // namespace Dasko::Sdk::MediationMax
