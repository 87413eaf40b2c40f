#pragma once

#include "services/mediation/analytics/analytics_helper.h"
#include "services/mediation/analytics/external_analytics.h"

namespace Dasko::Sdk::MediationMax {

struct MediatedAd;
struct MediationError;

/// Turns what one format's provider reports into events: each load, each finished display, and an ad under which the
/// application was killed. A failure to send one is logged, and never reaches the provider.
class AdAnalytics {
public:
    AdAnalytics(std::shared_ptr<IExternalAnalytics> externalAnalytics, AdType adType);

    Event<>& CustomBannerDataInvalidated() const { return m_externalAnalytics->CustomBannerDataInvalidated; }

    /// Reports the ad that the last run left open, of whichever format.
    Task<> Initialize();

    void RegisterAdLoadStarted(const std::string& adUnitId);
    void RegisterAdLoaded(const std::string& adUnitId, const MediatedAd& adInfo);
    void RegisterAdLoadFailed(const std::string& adUnitId, const MediationError& errorInfo);

    void RegisterAdShowStarted(const std::string& adUnitId) const { StartTrackingAppKilledDuringAd(adUnitId); }
    void RegisterAdDisplayed(const std::string& adUnitId) { m_helper.StartDisplayTimer(adUnitId); }
    void RegisterAdDisplayFailed(const std::string& adUnitId) const { StopTrackingAppKilledDuringAd(adUnitId); }
    void RegisterAdClicked(const std::string& adUnitId) { m_helper.MarkClicked(adUnitId); }
    void RegisterAdHidden(const std::string& adUnitId, const MediatedAd& adInfo);

    void StartTrackingAppKilledDuringAd(const std::string& adUnitId) const {
        m_helper.RememberOpenAd(m_adType, adUnitId);
    }
    void StopTrackingAppKilledDuringAd(const std::string& adUnitId) const { m_helper.ForgetOpenAd(adUnitId); }

    std::string MakeFullScreenAdCustomData(const std::string& adUnitId, const std::string& placementName) const;
    std::string MakeBannerAdCustomData(const std::string& adUnitId, const std::string& placementName) const;

private:
    template <class EventType, class... Args>
    void Send(const Args&... args) const;

    std::shared_ptr<IExternalAnalytics> m_externalAnalytics;
    AnalyticsHelper m_helper;
    AdType m_adType;
};

} // namespace Dasko::Sdk::MediationMax
