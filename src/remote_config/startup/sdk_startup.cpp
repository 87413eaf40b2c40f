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
#include "services/analytics/analytics_services.h"
#include "services/analytics/dasko_tolva.h"
#include "services/sdk_ads/adverts.h"

namespace Dasko::Sdk {
namespace {

namespace Vireo = DaskoGames::Vireo;

constexpr double kReachabilityCheckSeconds = 3;

/// What the second phase starts goes with the engine, on which it runs.
struct SecondPhase final : EngineSystem {
    bool attempted = false;
    InitializationStatus status;

    ~SecondPhase() override {
        DaskoTolva::Adverts = nullptr;
        SdkServices::Analytics.clear();
        SdkServices::Attribution.clear();
    }
};

InitializationStatus& Status() {
    return Engine::System<SecondPhase>().status;
}

template <class Service>
void Instantiate(std::vector<std::shared_ptr<Service>>& services) {
    // TODO: put each service in its sampling wrapper, and legacy ones in their forwarder, once those exist.
    for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<Service>())
        services.push_back(ReflectionUtility::CreateInstance<Service>(type));
}

void StartAnalytics() {
    Instantiate(SdkServices::Analytics);
    Instantiate(SdkServices::Attribution);
    // The one more is the ad layer.
    Status().RegisterComponents(static_cast<int>(SdkServices::Analytics.size()) + 1);
    for (const auto& service : SdkServices::Analytics)
        service->Initialize([] { Status().ReportComponentInitialized(); });
    // TODO: start AnalyticsHelper (session and device events) once it exists.
}

Task<> StartAds() {
    co_await DaskoTolva::Ads()->InitializeAsync();
    Status().ReportComponentInitialized();
}

Task<> StartWhenReachable() {
    while (!Network::IsReachable())
        co_await Delay(kReachabilityCheckSeconds);
    StartAds();
    for (const auto& service : SdkServices::Attribution)
        service->Initialize(/*appSubversion=*/"");
    // TODO: initialize the attribution event counter once it exists.
    Status().StartGracePeriod();
}

void BroadcastPause(bool paused) {
    for (const auto& service : SdkServices::Analytics)
        service->OnApplicationPause(paused);
    for (const auto& service : SdkServices::Attribution)
        service->OnApplicationPause(paused);
}

Task<> InitializeAutomatically() {
    co_await CoreInitializer::RunFirstPhase();
    if (!DaskoBridge::UseManualInitialization)
        co_await SdkStartup::RunSecondPhase();
}

} // namespace

void SdkStartup::OnApplicationLoad() {
    Configuration::Config::Deinitialize();
    Vireo::Config::Reset();
    Vireo::PolytrialService::ReplaceInstance();
}

void SdkStartup::OnFirstSceneLoaded() {
    InitializeAutomatically();
}

Task<> SdkStartup::RunSecondPhase() {
    if (std::exchange(Engine::System<SecondPhase>().attempted, true))
        co_return;
    const bool firstPhaseSucceeded = co_await CoreInitializer::FirstPhaseResult();
    const auto logger = LoggerFactory::Create(typeid(DaskoBridge));
    try {
        if (!firstPhaseSucceeded) {
            // Without consents and identifiers nothing may be sent, but the loading screen still needs its values.
            Vireo::PolytrialService::ReplaceInstance(Vireo::LiveOpsClientConfig());
            co_await Vireo::Config::Initialize();
            co_return;
        }
        co_await Vireo::Config::Initialize();
        DaskoTolva::Adverts = CreateAdverts();
        StartAnalytics();
        StartWhenReachable();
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
    return Status().Completed;
}

} // namespace Dasko::Sdk
