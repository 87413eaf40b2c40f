/*
 * Keeps one process-wide IConfigService and runs its life. Initialize builds a ConfigService over
 * the shipped catalog and an instance of each IPatchSource class that reflection finds, awaits its
 * start, hooks Deinitialize to engine quit and raises Initialized. The other calls work on the
 * same pointer, which SetService can replace.
 */
#include "remote_config/sdk_configuration/config.h"

#include "engine/scene/engine.h"
#include "remote_config/sdk_configuration/config_service.h"
#include "remote_config/sdk_configuration/foundation/file_system.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk::Configuration {
namespace {

std::shared_ptr<IConfigService> s_service;

PatchSources CreatePatchSources() {
    PatchSources sources;
    for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<IPatchSource>())
        sources.push_back(ReflectionUtility::CreateInstance<IPatchSource>(type));
    return sources;
}

} // namespace

Task<> Config::Initialize() {
    // ConfigService counts as initialized before its first patches arrive, so a second call made
    // in that time returns without waiting for them.
    if (IsInitialized())
        co_return;
    const auto logger = LoggerFactory::Create(typeid(Config));
    // The service is in place before it starts, because the patch sources read their own settings through it.
    s_service = std::make_shared<ConfigService>(
        std::make_shared<RuntimeCatalogProvider>(logger, IFileSystem::Default()), CreatePatchSources());
    co_await s_service->Initialize();
    Engine::Get().OnQuit.Add(&Config::Deinitialize);
    try {
        Initialized();
    } catch (const std::exception&) {
        logger->LogError("Exception while invoking Config.Initialized", std::current_exception());
    }
}

void Config::Deinitialize() {
    // The engine may be gone already. Unhooking keeps a call made by hand from being repeated at
    // quit.
    if (Engine::Exists())
        Engine::Get().OnQuit.Remove(&Config::Deinitialize);
    if (s_service)
        s_service->Deinitialize();
    s_service = nullptr;
}

bool Config::IsInitialized() {
    return s_service && s_service->IsInitialized();
}

const std::shared_ptr<IConfigService>& Config::Service() {
    return s_service;
}

void Config::SetService(std::shared_ptr<IConfigService> service) {
    s_service = std::move(service);
}

void Config::RequestCatalogUpdate() {
    // ConfigService throws on a request before it is initialized; this check makes an early call
    // do nothing instead.
    if (IsInitialized())
        s_service->RequestCatalogUpdate();
}

} // namespace Dasko::Sdk::Configuration
