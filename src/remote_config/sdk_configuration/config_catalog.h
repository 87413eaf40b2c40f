#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "remote_config/sdk_configuration/patching/patch.h"

namespace Dasko::Sdk {
class IFileSystem;
class ILogger;
} // namespace Dasko::Sdk

namespace Dasko::Sdk::Configuration {

using PatchSources = std::vector<std::shared_ptr<IPatchSource>>;

class ICatalogProvider {
public:
    virtual ~ICatalogProvider() = default;
    virtual std::optional<std::string> GetCatalog() = 0;
};

/// Reads the catalog that ships with the application.
class RuntimeCatalogProvider final : public ICatalogProvider {
public:
    RuntimeCatalogProvider(std::shared_ptr<ILogger> logger, IFileSystem& fileSystem);
    std::optional<std::string> GetCatalog() override;

private:
    std::shared_ptr<ILogger> m_logger;
    IFileSystem& m_fileSystem;
};

/// One JSON document for each configuration id. It is read once; each update patches it as the last one left it.
class ConfigCatalog {
public:
    ConfigCatalog(std::shared_ptr<ICatalogProvider> catalogProvider, PatchSources patchSources);

    /// A catalog that cannot be read is logged and counts as empty: the game must still start.
    void Load();
    /// A fresh record, with its defaults where the catalog has no document for it.
    std::shared_ptr<ConfigRecord> GetConfig(const ClassInfo& type) const;

    bool AreNewPatchesAvailable() const;
    bool IsUpdatePossible() const;
    Task<PatchingResult> UpdateAsync();

private:
    Task<PatchingResult> ReadAndApplyPatches();

    std::shared_ptr<ICatalogProvider> m_catalogProvider;
    PatchSources m_patchSources;
    bool m_isCatalogUpdateInProgress = false;
    std::set<Guid> m_appliedPatchGuids;
    std::shared_ptr<JsonTree> m_catalogJson;
};

} // namespace Dasko::Sdk::Configuration
