/*
 * Runs the catalog's updates and passes on their results. Initialize loads the catalog, starts the
 * patch sources and awaits a first update; later ones start from RequestCatalogUpdate. An update
 * ends by offering new records to the handles of the changed ids and raising CatalogUpdated. Reads
 * and requests throw while the service is not initialized.
 */
#include "remote_config/sdk_configuration/config_service.h"

#include "engine/base/log.h"

namespace Dasko::Sdk::Configuration {

// The catalog is built from m_patchSources, not from the moved-from parameter. Members are
// initialized in order of declaration, so m_patchSources must stay declared before
// m_configCatalog.
ConfigService::ConfigService(std::shared_ptr<ICatalogProvider> catalogProvider, PatchSources patchSources)
    : m_patchSources(std::move(patchSources)), m_configCatalog(std::move(catalogProvider), m_patchSources) {}

Task<> ConfigService::Initialize() {
    if (m_isInitialized)
        co_return;
    const auto keepAlive = shared_from_this();
    m_configCatalog.Load();
    // Set before the sources start, because they may read settings through this service and
    // ReadConfig throws without it.
    m_isInitialized = true;
    for (const auto& source : m_patchSources)
        source->Initialize();
    co_await UpdateCatalog();
    try {
        Initialized();
    } catch (const std::exception&) {
        Log::Error("Error invoking Initialized event.\n{0}", ExceptionText(std::current_exception()));
    }
}

void ConfigService::Deinitialize() {
    for (const auto& source : m_patchSources)
        source->Deinitialize();
    m_isInitialized = false;
}

void ConfigService::RequestCatalogUpdate() {
    RequireInitialized();
    if (m_configCatalog.IsUpdatePossible())
        UpdateCatalogAndLogFailure();
}

std::shared_ptr<ConfigRecord> ConfigService::ReadConfig(const ClassInfo& type) {
    RequireInitialized();
    return m_configCatalog.GetConfig(type);
}

void ConfigService::RequireInitialized() const {
    if (!m_isInitialized)
        throw std::logic_error("ConfigService is not initialized.");
}

Task<> ConfigService::UpdateCatalog() {
    const auto keepAlive = shared_from_this();
    const PatchingResult result = co_await m_configCatalog.UpdateAsync();
    // Ids without a record class are skipped. The catalog already holds the patched tree here, so
    // the records read for the handles have the new values.
    for (const std::string& id : result.ModifiedConfigIds)
        if (const ClassInfo* type = ConfigInfo::GetConfigType(id))
            m_configHandleSource.NotifyConfigChanged(*type, [&] { return m_configCatalog.GetConfig(*type); });
    try {
        CatalogUpdated();
    } catch (const std::exception&) {
        Log::Error("Error invoking CatalogUpdated event: {0}", ExceptionText(std::current_exception()));
    }
}

// RequestCatalogUpdate does not await its task, so a failure must be logged here to be seen.
Task<> ConfigService::UpdateCatalogAndLogFailure() {
    try {
        co_await UpdateCatalog();
    } catch (const std::exception&) {
        Log::Error("Error updating catalog: {0}", ExceptionText(std::current_exception()));
    }
}

} // namespace Dasko::Sdk::Configuration
