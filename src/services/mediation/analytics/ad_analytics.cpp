/*
 * Measures loads and displays through AnalyticsHelper and sends the results as events.
 * RegisterAdLoadStarted starts a timer that RegisterAdLoaded or RegisterAdLoadFailed stops, and
 * RegisterAdDisplayed starts one that RegisterAdHidden stops, each by ad unit id. A show is also
 * remembered as open from RegisterAdShowStarted until it fails or is hidden; if the application
 * dies in between, Initialize reports it in the next run.
 */
#include "services/mediation/analytics/ad_analytics.h"

#include "engine/base/log.h"
#include "services/mediation/analytics/ad_events.h"

namespace Dasko::Sdk::MediationMax {

AdAnalytics::AdAnalytics(std::shared_ptr<IExternalAnalytics> externalAnalytics, AdType adType)
    : m_externalAnalytics(std::move(externalAnalytics)), m_adType(adType) {}

template <class EventType, class... Args>
void AdAnalytics::Send(const Args&... args) const {
    // The event is built inside the guard, so a failing constructor is caught as well as a failing
    // TrackEvent.
    Log::Guard("AdAnalytics", [&] { m_externalAnalytics->TrackEvent(std::make_shared<EventType>(args...)); });
}

Task<> AdAnalytics::Initialize() {
    // The type comes from the record, not from m_adType, since another format may have left the ad
    // open.
    if (const std::optional<AnalyticsData> openAd = m_helper.TakeOpenAd())
        Send<AppKilledDuringAdEvent>(openAd->AdType, openAd->PlacementId, openAd->Timestamp);
    co_await m_externalAnalytics->Initialize();
}

void AdAnalytics::RegisterAdLoadStarted(const std::string& adUnitId) {
    m_helper.StartLoadTimer(adUnitId);
    Send<AdLoadStartedEvent>(m_adType, adUnitId);
}

void AdAnalytics::RegisterAdLoaded(const std::string& adUnitId, const MediatedAd& adInfo) {
    // The arguments are worked out before Send enters its guard, so the timer is stopped even if
    // sending fails.
    Send<AdLoadSucceededEvent>(m_adType, adUnitId, m_helper.StopLoadTimer(adUnitId), adInfo);
}

void AdAnalytics::RegisterAdLoadFailed(const std::string& adUnitId, const MediationError& errorInfo) {
    Send<AdLoadFailedEvent>(m_adType, adUnitId, m_helper.StopLoadTimer(adUnitId), errorInfo);
}

void AdAnalytics::RegisterAdHidden(const std::string& adUnitId, const MediatedAd& adInfo) {
    const auto seconds = static_cast<float>(m_helper.StopDisplayTimer(adUnitId).TotalSeconds());
    Send<AdDurationEvent>(m_adType, adInfo.NetworkName, adUnitId, seconds, m_helper.TakeClicked(adUnitId));
    StopTrackingAppKilledDuringAd(adUnitId);
}

std::string AdAnalytics::MakeFullScreenAdCustomData(const std::string& adUnitId,
                                                    const std::string& placementName) const {
    return m_externalAnalytics->GetCustomFullScreenAdDataFor(adUnitId, placementName);
}

std::string AdAnalytics::MakeBannerAdCustomData(const std::string& adUnitId, const std::string& placementName) const {
    return m_externalAnalytics->GetCustomBannerDataFor(adUnitId, placementName);
}

} // namespace Dasko::Sdk::MediationMax
