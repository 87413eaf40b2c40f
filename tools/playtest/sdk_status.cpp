/*
 * Reports what the analytics, consent and advertising services have been told. Two listeners,
 * added during static initialisation, keep running counts of events and warnings; the other fields
 * ask their services at the moment they are read.
 */
#include "engine/base/enum_names.h"
#include "engine/platform/preferences.h"
#include "registry.h"
#include "remote_config/startup/privacy_service.h"
#include "services/analytics/ads_analytics.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/dasko_tolva.h"
#include "services/analytics/vendors/local_vendor_sdks.h"
#include "services/consent/consent_form.h"
#include "services/mediation/platform/local_mediation_sdk.h"
#include "services/sdk_ads/adverts.h"

#include <nlohmann/json.hpp>

namespace {

using namespace Dasko::Sdk;
using nlohmann::json;

// Defined above the listeners, because objects in one file are built in the order they stand, and
// an event must not reach a map that is not built yet.
std::map<std::string, int> s_eventCounts;
int s_warnings = 0;

/// Before main, since the first events come while the game is starting.
const bool kListening = [] {
    AnalyticsEventTracker::EventTracked.Add([](const AnalyticsEvent& event) { ++s_eventCounts[event.EventName()]; });
    // The comparison adds 1 for a warning and 0 for any other level, errors included.
    Log::OnMessage().Add([](::LogLevel level, const std::string&) { s_warnings += level == ::LogLevel::Warning; });
    return true;
}();

json Consent() {
    // Three answers are possible: true, false, and null while no consent is set there.
    const std::optional<bool> passedOn = MediationMax::LocalMediationSdk::Get().GetSettings().HasUserConsent;
    return {{"asking", ConsentForm::IsWaiting()},
            {"tracking", EnumName(PrivacyService::GetConsentStatus(ConsentKind::Tracking))},
            {"adsTailoring", EnumName(PrivacyService::GetConsentStatus(ConsentKind::AdsTailoring))},
            {"mediation", passedOn ? json(*passedOn) : json()}};
}

json CallCounts(const LocalVendorSdk& vendor) {
    std::map<std::string, int> counts;
    // Calls named A, B and A give A 2 and B 1.
    for (const LocalVendorSdk::Call& call : vendor.Calls())
        ++counts[call.Name];
    return counts;
}

json SdkAnalytics() {
    return {{"lifetimeVideos", Preferences::GetInt(AdsAnalytics::LifetimeRewardedVideoAdsWatchedKey)},
            {"game", CallCounts(LocalGameAnalyticsSdk::Get())},
            {"app", CallCounts(LocalAppAnalyticsSdk::Get())},
            {"social", CallCounts(LocalSocialNetworkSdk::Get())},
            {"attribution", CallCounts(LocalAttributionSdk::Get())}};
}

} // namespace

// Registered without the check for a game, so it needs an answer of its own while there is no ad
// source.
REGISTER_STATUS("adSource", [] { return DaskoTolva::Ads() ? DaskoTolva::Ads()->SourceName() : "none"; });
REGISTER_STATUS("sdkEvents", [] { return s_eventCounts; });
REGISTER_STATUS("sdkAnalytics", SdkAnalytics);
REGISTER_STATUS("consent", Consent);
REGISTER_STATUS("warnings", [] { return s_warnings; });
