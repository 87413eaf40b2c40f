/*
 * Starts the SDK's services once the first phase has given its result: Vireo's configuration, the
 * ad layer's object and the monetization profile come first, then analytics, and then ads,
 * attribution and customer support as soon as the network is reachable. Analytics, attribution and
 * ads report to one InitializationStatus, which tells the outside when start-up is complete.
 * Analytics and attribution services also receive the current consents, later changes and pauses.
 * An engine system holds the state of the phase, and its destructor clears the service references
 * kept elsewhere.
 */
#include "remote_config/startup/sdk_startup.h"

#include "engine/platform/network.h"
#include "engine/scene/engine.h"
#include "remote_config/polytrial/polytrial_service.h"
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/core_initializer.h"
#include "remote_config/startup/initialization_status.h"
#include "remote_config/startup/privacy_service.h"
#include "services/analytics/analytics.h"
#include "services/analytics/attribution/attribution_events.h"
#include "services/analytics/dasko_tolva.h"
#include "services/analytics/player_monetization_profile.h"
#include "services/analytics/service_wrappers.h"
#include "services/analytics/session_analytics.h"
#include "services/sdk_ads/adverts.h"

namespace Dasko::Sdk {
namespace {

namespace Vireo = DaskoGames::Vireo;

constexpr double kReachabilityCheckSeconds = 3;

/// What the second phase starts goes with the engine, on which it runs.
struct SecondPhase final : EngineSystem {
    // Set on entry, so a manual and an automatic start cannot both run the phase. A failed attempt
    // counts too, and is not repeated.
    bool attempted = false;
    bool paused = false;
    InitializationStatus status;
    AnalyticsHelper analyticsHelper;

    ~SecondPhase() override {
        // These references are held outside the engine system, so without this they would carry
        // over into the next engine's run.
        DaskoTolva::Adverts = nullptr;
        SdkServices::Analytics.clear();
        SdkServices::Attribution.clear();
        SdkServices::CustomerSupport = nullptr;
    }
};

InitializationStatus& Status() {
    return Engine::System<SecondPhase>().status;
}

void ReportReady() {
    Status().ReportComponentInitialized();
}

template <class Service>
void PassConsent(Service& service, ConsentKind kind, ConsentStatus status) {
    // An undecided consent is not passed on as a refusal; the service hears nothing until there is
    // a decision.
    if (status == ConsentStatus::NotDetermined)
        return;
    // Denied and Restricted both reach the service as false.
    const bool granted = status == ConsentStatus::Granted;
    switch (kind) {
    case ConsentKind::TermsAndConditions:
        return service.SetTermsAndConditionsAcceptance(granted);
    case ConsentKind::Tracking:
        return service.SetAnalyticsTrackingConsentGranted(granted);
    case ConsentKind::AboveRequiredAge:
        return service.SetUserIsAboveRequiredAge(granted);
    case ConsentKind::AdsTailoring:
        return service.SetTailoredAdsConsentGranted(granted);
    }
}

template <class Service>
void PassConsents(Service& service) {
    for (const ConsentKind kind : {ConsentKind::TermsAndConditions, ConsentKind::Tracking,
                                   ConsentKind::AboveRequiredAge, ConsentKind::AdsTailoring})
        PassConsent(service, kind, PrivacyService::GetConsentStatus(kind));
}

/// Starts one of `SdkServices`, and tells it of the consents and of each change. One that takes its time is told again
/// when it is ready, since it may drop what comes before.
template <class Service>
void StartService(Service& service, void (Service::*initialize)(std::function<void()>)) {
    // Shared with the callback, which may run after this function has returned.
    const auto isReady = std::make_shared<bool>(false);
    (service.*initialize)([&service, isReady] {
        *isReady = true;
        PassConsents(service);
        ReportReady();
    });
    // Skipped when the callback has already run inside initialize, since it has passed the
    // consents itself.
    if (!*isReady)
        PassConsents(service);
    // The handler holds the service by reference, so the service has to stay in SdkServices for as
    // long as this subscription lasts.
    PrivacyService::ConsentStatusChanged.Add(
        &Engine::System<SecondPhase>(),
        [&service](ConsentKind kind, ConsentStatus status) { PassConsent(service, kind, status); });
}

void StartAnalytics() {
    Analytics::Start();
    // Services must be added before they are counted, and counted before any is started, as one
    // may report ready at once. Two analytics services and one attribution service give a total of
    // 2 + 1 + 1 = 4.
    for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<IDaskoService>())
        DaskoBridgeServices::Inject(ReflectionUtility::CreateInstance<IDaskoService>(type));
    // The one more is the ad layer.
    Status().RegisterComponents(static_cast<int>(SdkServices::Analytics.size() + SdkServices::Attribution.size()) + 1);
    for (const auto& service : SdkServices::Analytics)
        StartService(*service, &AnalyticsBase::Initialize);
    Engine::System<SecondPhase>().analyticsHelper.Start();
}

Task<> StartAds() {
    // If this throws, the report below is not made, and the grace period completes the status
    // instead.
    co_await DaskoTolva::Ads()->InitializeAsync();
    ReportReady();
}

/// A task, so that a failure here does not keep the rest from starting.
Task<> StartAttribution() {
    // The cast throws std::bad_cast for a service without this interface, so each attribution
    // service must implement it.
    for (const auto& service : SdkServices::Attribution)
        StartService(dynamic_cast<IAttributionWithInitializationCallback&>(*service),
                     &IAttributionWithInitializationCallback::InitializeWithCallback);
    AttributionEventCounter::Initialize();
    // Makes the function a coroutine, so that an exception ends up in its task and not in the
    // caller.
    co_return;
}

Task<> StartWhenReachable() {
    while (!Network::IsReachable())
        co_await Delay(kReachabilityCheckSeconds);
    // Neither task is awaited, so attribution does not have to wait until the ads are ready.
    StartAds();
    StartAttribution();
    // Customer support is not part of the component count and makes no report.
    if (SdkServices::CustomerSupport)
        SdkServices::CustomerSupport->Initialize();
    // Started only when the network is reachable, so time spent offline does not use up the grace
    // period.
    Status().StartGracePeriod();
}

void BroadcastPause(bool paused) {
    // The engine sends a resume at start-up, and a pause at quit even when it is paused already.
    SecondPhase& phase = Engine::System<SecondPhase>();
    // Starting from false, the calls false, true, true, false pass on only the first true and the
    // last false.
    if (std::exchange(phase.paused, paused) == paused)
        return;
    for (const auto& service : SdkServices::Analytics)
        service->OnApplicationPause(paused);
    phase.analyticsHelper.OnApplicationPause(paused);
    for (const auto& service : SdkServices::Attribution)
        service->OnApplicationPause(paused);
}

Task<> InitializeAutomatically() {
    co_await CoreInitializer::RunFirstPhase();
    // With manual initialization the first phase still runs here, and the second waits for a call
    // to RunSecondPhase.
    if (!DaskoBridge::UseManualInitialization)
        co_await SdkStartup::RunSecondPhase();
}

} // namespace

void SdkStartup::OnApplicationLoad() {
    // The first phase initializes this configuration again, so this function has to run before
    // OnFirstSceneLoaded.
    Configuration::Config::Deinitialize();
    Vireo::Config::Reset();
    Vireo::PolytrialService::ReplaceInstance();
    Engine::System<SecondPhase>().analyticsHelper.OnApplicationLoad();
}

void SdkStartup::OnFirstSceneLoaded() {
    InitializeAutomatically();
}

Task<> SdkStartup::RunSecondPhase() {
    if (std::exchange(Engine::System<SecondPhase>().attempted, true))
        co_return;
    // A manual call made early waits here until the first phase has ended.
    const bool firstPhaseSucceeded = co_await CoreInitializer::FirstPhaseResult();
    const auto logger = LoggerFactory::Create(typeid(DaskoBridge));
    try {
        if (!firstPhaseSucceeded) {
            // Without consents and identifiers nothing may be sent, but the loading screen still needs its values.
            Vireo::PolytrialService::ReplaceInstance(Vireo::LiveOpsClientConfig());
            co_await Vireo::Config::Initialize();
            // No component is registered and no grace period starts on this path, so IsInitialized
            // stays false.
            co_return;
        }
        co_await Vireo::Config::Initialize();
        DaskoTolva::Adverts = CreateAdverts();
        co_await PlayerMonetizationProfile::Initialize();
        StartAnalytics();
        // Not awaited, as it may wait for the network without limit. The log message below can
        // therefore appear before the services are ready; IsInitialized tells when they are.
        StartWhenReachable();
        // Added after the analytics services have been started, so that no pause reaches them
        // before that.
        Engine::Get().OnPause.Add(&BroadcastPause);
        logger->LogInfo("Dasko SDK initialization completed.");
    } catch (const std::exception&) {
        logger->LogError("Dasko SDK second phase of initialization failed.", std::current_exception());
    }
}

bool SdkStartup::IsInitialized() {
    return Status().IsCompleted();
}

Event<>& SdkStartup::Initialized() {
    // Raised only once, so a late subscriber should check IsInitialized first. The event belongs
    // to the engine system, and the reference must not be kept beyond it.
    return Status().Completed;
}

} // namespace Dasko::Sdk
