/*
 * Holds the settings catalog as one JSON object keyed by configuration id and builds records from
 * it. Load fills it from the provider; UpdateAsync reads a patch from each source, applies them
 * together and swaps in the resulting tree, which later GetConfig calls then read. The guids of
 * the applied patches are kept, so that a caller can tell whether another update would bring
 * anything new.
 */
#include "remote_config/sdk_configuration/config_catalog.h"

#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "remote_config/sdk_configuration/foundation/file_system.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk::Configuration {
namespace {

constexpr const char* kConfigCatalogFilePath = "Dasko/Configuration/Catalog.json";

} // namespace

RuntimeCatalogProvider::RuntimeCatalogProvider(std::shared_ptr<ILogger> logger, IFileSystem& fileSystem)
    : m_logger(std::move(logger)), m_fileSystem(fileSystem) {}

std::optional<std::string> RuntimeCatalogProvider::GetCatalog() {
    if (m_fileSystem.FileExists(kConfigCatalogFilePath, TargetDirectory::StreamingAssets))
        return m_fileSystem.ReadTextFile(kConfigCatalogFilePath, TargetDirectory::StreamingAssets);
    m_logger->LogWarning("ConfigCatalog.json not found.");
    return std::nullopt;
}

ConfigCatalog::ConfigCatalog(std::shared_ptr<ICatalogProvider> catalogProvider, PatchSources patchSources)
    : m_catalogProvider(std::move(catalogProvider)), m_patchSources(std::move(patchSources)),
      m_catalogJson(std::make_shared<JsonTree>(JsonTree::object())) {}

void ConfigCatalog::Load() {
    try {
        const std::string text = m_catalogProvider->GetCatalog().value_or("");
        // A missing or empty catalog is read as an empty object and is no error here. Text that
        // parses to something else, such as an array, goes to the catch below and leaves the tree
        // as it was.
        const JsonToken catalog = JsonToken::Parse(text.empty() ? "{}" : text);
        if (!catalog.IsObject())
            throw JsonException("The catalog is not a JSON object.");
        *m_catalogJson = catalog.Tree();
    } catch (const std::exception& error) {
        Log::Error("Failed to read the configuration catalog; every setting keeps its default. {}", error.what());
    }
}

std::shared_ptr<ConfigRecord> ConfigCatalog::GetConfig(const ClassInfo& type) const {
    const std::string id(ConfigInfo::GetConfigAttribute(type).Id);
    auto record = ReflectionUtility::CreateInstance<ConfigRecord>(&type);
    if (const auto document = m_catalogJson->find(id); document != m_catalogJson->end() && document->is_object())
        ConfigSerializer::Read(JsonToken::CopyOf(*document), *record);
    return record;
}

bool ConfigCatalog::AreNewPatchesAvailable() const {
    // Sets ignore order and repeats: with A and B applied, B and A are nothing new, but A and C
    // are. Before the first update the applied set is empty, so having any source makes this true.
    std::set<Guid> current;
    for (const auto& source : m_patchSources)
        current.insert(source->PatchGuid());
    return current != m_appliedPatchGuids;
}

bool ConfigCatalog::IsUpdatePossible() const {
    return !m_isCatalogUpdateInProgress && AreNewPatchesAvailable();
}

Task<PatchingResult> ConfigCatalog::UpdateAsync() {
    // A call during an update gets the present catalog and no modified ids, so its caller has no
    // handles to notify.
    if (std::exchange(m_isCatalogUpdateInProgress, true))
        co_return PatchingResult{m_catalogJson, {}};
    try {
        PatchingResult result = co_await ReadAndApplyPatches();
        m_isCatalogUpdateInProgress = false;
        co_return result;
    } catch (...) {
        // Without this reset, one failed update would make each later one look as if it were still
        // in progress.
        m_isCatalogUpdateInProgress = false;
        throw;
    }
}

Task<PatchingResult> ConfigCatalog::ReadAndApplyPatches() {
    std::vector<Task<Patch>> reads;
    // Each read is requested before the first is awaited, so that they can overlap. The index
    // keeps every read paired with its source.
    for (const auto& source : m_patchSources)
        reads.push_back(source->ReadPatchAsync());

    // Taken from the catalog before patching, so a patch that changes PatchingConfig has its
    // effect on priorities from the next update.
    const auto priorities = std::static_pointer_cast<PatchingConfig>(GetConfig(ConfigInfo::TypeOf<PatchingConfig>()));
    std::vector<CompletePatchData> patches;
    patches.reserve(reads.size());
    for (size_t i = 0; i < reads.size(); ++i)
        patches.emplace_back(co_await reads[i], m_patchSources[i], *priorities);

    PatchingReport report;
    PatchingResult result = PatchApplier::ApplyPatches(m_catalogJson, patches, &report);
    m_catalogJson = result.Catalog;
    // Replaced only after patching: if a read or ApplyPatches throws, the old guids stay and a
    // later request can try again.
    m_appliedPatchGuids.clear();
    for (const CompletePatchData& patch : patches)
        m_appliedPatchGuids.insert(patch.Guid());
    co_return result;
}

} // namespace Dasko::Sdk::Configuration
