/*
 * Answers the mediation's questions from the SDK's identifiers, remote configuration and event
 * tracker. Initialize waits for the bridge's first phase and then ties two sources, POLYTRIAL_ID
 * and the segmentation identifiers, to CustomBannerDataInvalidated. The custom data strings are
 * built from the values current at the call, so a holder of banner data has to ask again after
 * that event.
 */
#include "services/mediation/analytics/external_analytics.h"

#include "engine/platform/device.h"
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/startup/identifiers.h"
#include "services/analytics/analytics.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/dasko_tolva.h"
#include "services/mediation/ad_records.h"
#include "services/mediation/application_events.h"

namespace Dasko::Sdk::MediationMax {
namespace {

using Store = DaskoGames::Vireo::Config;

// Goes into full-screen custom data while no current level id is known.
constexpr int kLevelBeforeAnyIsReported = 1;

} // namespace

std::string DaskoSdkAnalytics::UserId() const {
    return Identifiers::DaskoGamesId();
}

Task<> DaskoSdkAnalytics::Initialize() {
    if (DaskoBridge& bridge = DaskoTolva::Bridge(); !bridge.IsPreInitializationCompleted()) {
        const TaskSource<> completed;
        bridge.PreInitializationCompleted().Add(this, [completed] { completed.SetResult(); });
        co_await completed.GetTask();
    }
    // Tested after the wait and not before it: two callers may both be waiting, and the exchange
    // lets the first through and sends the second back, so the subscriptions are made once.
    if (std::exchange(m_initialized, true))
        co_return;
    const auto invalidate = [this] { CustomBannerDataInvalidated(); };
    Store::POLYTRIAL_ID.Subscribe({this, invalidate});
    Store::SegmentationIdentifiers.IdentifiersChanged.Add(this, invalidate);
}

void DaskoSdkAnalytics::TrackEvent(std::shared_ptr<const AnalyticsEvent> analyticsEvent) {
    AnalyticsEventTracker::TrackEvent(std::move(analyticsEvent));
}

std::string DaskoSdkAnalytics::GetCustomFullScreenAdDataFor(const std::string& adUnitId,
                                                            const std::string& placementName) const {
    return AdCustomData(placementName, Analytics::GetCurrentImpressionIdFor(adUnitId), Store::POLYTRIAL_ID.Value(),
                        Store::SegmentationIdentifiers.PlayerSegmentsId, GameClock::UnpausedUnscaledTime(),
                        Analytics::CurrentLevelId().value_or(kLevelBeforeAnyIsReported), Device::AppVersion())
        .ToJsonString();
}

std::string DaskoSdkAnalytics::GetCustomBannerDataFor(const std::string& adUnitId,
                                                      const std::string& placementName) const {
    // Holds no play time or level, as these change without raising the event that refreshes
    // banners.
    return BannerCustomData{placementName, Analytics::GetCurrentImpressionIdFor(adUnitId), Store::POLYTRIAL_ID.Value(),
                            Store::SegmentationIdentifiers.PlayerSegmentsId}
        .ToJsonString();
}

} // namespace Dasko::Sdk::MediationMax
