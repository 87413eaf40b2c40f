#pragma once

#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/config_catalog.h"

namespace Dasko::Sdk::Configuration {

/// Owns the catalog and its patch sources, and tells the handles of every record that an update has changed. Hold it
/// in a shared pointer: an update that is waiting for a patch keeps it alive.
class ConfigService final : public IConfigService, public std::enable_shared_from_this<ConfigService> {
public:
    ConfigService(std::shared_ptr<ICatalogProvider> catalogProvider, PatchSources patchSources);

    Event<> Initialized;
    Event<> CatalogUpdated; ///< After every update, whether or not it changed anything.

    bool IsInitialized() const override { return m_isInitialized; }
    Task<> Initialize() override;
    void Deinitialize() override;
    void RequestCatalogUpdate() override;

private:
    std::shared_ptr<ConfigRecord> ReadConfig(const ClassInfo& type) override;
    ConfigHandleSource& HandleSource() override { return m_configHandleSource; }
    void RequireInitialized() const;
    Task<> UpdateCatalog();
    Task<> UpdateCatalogAndLogFailure();

    ConfigHandleSource m_configHandleSource;
    PatchSources m_patchSources;
    ConfigCatalog m_configCatalog;
    bool m_isInitialized = false;
};

} // namespace Dasko::Sdk::Configuration
