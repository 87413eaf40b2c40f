/*
 * Runs the first start-up phase as a chain of awaited steps: configuration and logging, then the
 * semaphores, then consents and identifiers. The order matters, because the log factory is built
 * from the configuration service, and the device identifiers depend on the tracking status that
 * the consent requests leave behind. Each step logs its own exceptions and the chain goes on, but
 * only a failure in the last step makes the result false. The result and the flag against a second
 * run live in an engine system.
 */
#include "remote_config/startup/core_initializer.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/logging/stream_logger_factory.h"
#include "remote_config/startup/identifiers.h"
#include "remote_config/startup/manifest.h"
#include "remote_config/startup/privacy_config.h"
#include "remote_config/startup/privacy_service.h"

namespace Dasko::Sdk {
namespace {

using Configuration::Config;

struct FirstPhase final : EngineSystem {
    TaskSource<bool> result;
    // Set on entry and not at the end, so a second call returns even while the first is still
    // waiting.
    bool begun = false;
};

/// Ends the log's workers with the engine, so that they write their last messages while there is a log to take them.
struct LogWorkers final : EngineSystem {
    // Run and the destructor use it without a null check, so it is assigned as soon as the system
    // is first asked for.
    std::shared_ptr<StreamLoggerFactory> factory;

    ~LogWorkers() override {
        factory->Shutdown();
        LoggerFactory::SetInstance(nullptr);
    }

    void Run(FrameStage stage) override {
        // Where every run must be the same, so must the frame on which a message appears.
        if (stage == FrameStage::Input && Engine::Get().Options().waitForWorkers)
            factory->Flush();
    }
};

Task<> StartConfigurationAndLogging() {
    try {
        co_await Config::Initialize();
        const auto factory = std::make_shared<StreamLoggerFactory>(*Config::Service());
        Engine::System<LogWorkers>().factory = factory;
        factory->Initialize();
        // Published only once Initialize has returned. If a step above throws, this is skipped and
        // the phase goes on without it.
        LoggerFactory::SetInstance(factory);
    } catch (const std::exception&) {
        Log::Exception("The SDK's configuration");
    }
}

Task<> WaitForSemaphores(std::shared_ptr<ILogger> logger) {
    try {
        // Declared before the waits, so the semaphores outlive the tasks that run on them.
        std::vector<std::shared_ptr<ISdkInitializationSemaphore>> semaphores;
        for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<ISdkInitializationSemaphore>())
            semaphores.push_back(ReflectionUtility::CreateInstance<ISdkInitializationSemaphore>(type));
        logger->LogInfo(
            fmt::format("Dasko SDK will wait with initialization until {0} semaphores yield.", semaphores.size()));
        // All waits are started before any is awaited, so the slowest sets the time: waits of 1, 2
        // and 3 seconds take about 3, not 6.
        std::vector<Task<>> waits;
        waits.reserve(semaphores.size());
        for (const auto& semaphore : semaphores)
            waits.push_back(semaphore->WaitUntilReady());
        co_await Until([&waits] { return std::ranges::all_of(waits, &Task<>::IsDone); });
        // All are done by now, so this does not wait. It brings a semaphore's exception into the
        // catch below.
        for (const Task<>& wait : waits)
            wait.Result();
    } catch (const std::exception&) {
        logger->LogError("One of the semaphores failed while executing. Dasko SDK will initialize now.",
                         std::current_exception());
    }
}

void UpdateDeviceIdentifiers() {
    // Only Granted lets the identifiers be read; a denied, restricted or undecided status clears
    // them.
    Identifiers::UpdateDeviceIdentifiers(PrivacyService::GetConsentStatus(ConsentKind::Tracking) ==
                                         ConsentStatus::Granted);
}

Task<> LeavePrivacyScene() {
    const Ref<Scene> scene = Scenes::Active();
    const std::string privacyScene = Config::GetHandle<PrivacyConfig>()->Config()->PrivacySceneName;
    if (!scene || privacyScene.empty() || scene->Name() != privacyScene)
        co_return;
    // The next scene is the one after it in build order: from a privacy scene at index 0, the
    // scene at index 1 is loaded.
    const std::shared_ptr<SceneLoad> next = Scenes::LoadAsync(Scenes::NameAt(scene->BuildIndex() + 1));
    co_await Until([next] { return next->isDone; });
    // The new scene becomes active first, so that the active scene is never the one being
    // unloaded.
    Scenes::SetActive(next->scene);
    Scenes::Unload(scene);
}

Task<> EstablishIdentity() {
    co_await PrivacyService::Initialize();
    co_await PrivacyService::RequestAllConsents();
    // Called directly once, since the subscription below hears only of changes that come after it.
    UpdateDeviceIdentifiers();
    // A consent that is withdrawn later takes the advertising identifiers with it.
    PrivacyService::ConsentStatusChanged.Add(&Engine::System<FirstPhase>(), [] { UpdateDeviceIdentifiers(); });
    co_await LeavePrivacyScene();
    PrivacyService::PrivacyFlowCompleted();
    DaskoTolvaManifestConfiguration::Load();
    Identifiers::Initialize();
}

} // namespace

Task<> CoreInitializer::RunFirstPhase() {
    if (std::exchange(Engine::System<FirstPhase>().begun, true))
        co_return;
    co_await StartConfigurationAndLogging();
    const auto logger = LoggerFactory::Create(typeid(CoreInitializer));
    co_await WaitForSemaphores(logger);
    bool succeeded = false;
    try {
        co_await EstablishIdentity();
        succeeded = true;
    } catch (const std::exception&) {
        logger->LogError("Dasko SDK first phase of initialization failed.", std::current_exception());
    }
    // Set before the event is raised, so that a listener already finds the phase completed.
    Engine::System<FirstPhase>().result.SetResult(succeeded);
    Log::Guard("FirstInitializationPhaseCompleted", FirstInitializationPhaseCompleted);
}

Task<bool> CoreInitializer::FirstPhaseResult() {
    return Engine::System<FirstPhase>().result.GetTask();
}

} // namespace Dasko::Sdk
