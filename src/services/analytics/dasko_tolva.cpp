/*
 * Passes a game's calls on to the parts of the SDK that do the work: start-up questions go to the
 * start-up classes, ad revenue to the event tracker, and errors and attribution events to each
 * registered service of their kind. User attributes are the exception, as they wait in a batch
 * that one posted task sends and empties.
 */
#include "services/analytics/dasko_tolva.h"

#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/startup/core_initializer.h"
#include "remote_config/startup/sdk_startup.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/analytics_services.h"

namespace Dasko::Sdk {

// Built at the first call, so code that runs during static initialisation can use it too.
DaskoBridge& DaskoTolva::Bridge() {
    static DaskoBridge bridge;
    return bridge;
}

void DaskoBridge::Initialize() {
    SdkStartup::RunSecondPhase();
}

bool DaskoBridge::IsInitialized() const {
    return SdkStartup::IsInitialized();
}

Event<>& DaskoBridge::Initialized() {
    return SdkStartup::Initialized();
}

bool DaskoBridge::IsPreInitializationCompleted() const {
    return CoreInitializer::IsFirstInitializationPhaseCompleted();
}

Event<>& DaskoBridge::PreInitializationCompleted() {
    return CoreInitializer::FirstInitializationPhaseCompleted;
}

void DaskoBridge::SetUserAttribute(std::string_view key, JsonToken value) {
    SetUserAttributes({{std::string(key), std::move(value)}});
}

void DaskoBridge::SetUserAttributes(const JsonMap& attributes) {
    // An empty batch means that no send is pending. The test has to come before the new attributes
    // go in, or nothing would be posted. The task swaps in an empty batch, so the next call after
    // it posts again; empty input posts nothing.
    if (m_attributeBatch.empty() && !attributes.empty())
        MainThread::Post(
            [this] { DaskoGames::Vireo::Config::SendUserAttributes(std::exchange(m_attributeBatch, {})); });
    m_attributeBatch.SetAll(attributes);
}

void DaskoBridge::TrackErrorEvent(ErrorSeverity severity, const std::string& message) {
    for (const auto& service : SdkServices::Analytics)
        service->TrackErrorEvent(severity, message);
}

void DaskoBridge::TrackAdRevenue(const AdRevenueData& adRevenueData) {
    AnalyticsEventTracker::TrackAdRevenue(adRevenueData);
}

void DaskoBridge::TrackAttributionEvent(const std::string& eventName, const JsonMap& arguments) {
    for (const auto& service : SdkServices::Attribution)
        service->TrackEvent(eventName, arguments);
}

void DaskoBridge::TrackAttributionEventWithPartnerParameters(const std::string& eventName,
                                                             const JsonMap& partnerParameters,
                                                             const JsonMap& arguments) {
    for (const auto& service : SdkServices::Attribution)
        service->TrackEventWithPartnerParameters(eventName, partnerParameters, arguments);
}

} // namespace Dasko::Sdk
