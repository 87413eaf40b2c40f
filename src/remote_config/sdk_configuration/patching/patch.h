#pragma once

#include <exception>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "remote_config/sdk_configuration/config_record.h"
#include "remote_config/sdk_configuration/foundation/guid.h"
#include "remote_config/sdk_configuration/patching/json_merger.h"

namespace Dasko::Sdk::Configuration {

/// One change to one document of the catalog.
class IPatchOperation {
public:
    virtual ~IPatchOperation() = default;

    virtual const std::string& TargetConfigId() const = 0;
    /// True when the document changed. `config` is null when the catalog holds no object under the id.
    virtual bool ApplyTo(JsonTree* config) const = 0;
};

/// Merges a value into a document at a path: objects member by member, while anything else, null included, replaces.
class MergePatchOperation final : public IPatchOperation {
public:
    static constexpr JsonMergeSettings MergeSettings;

    MergePatchOperation(std::string targetConfigId, PropertyPath propertyPath, JsonToken newValue);

    const std::string& TargetConfigId() const override { return m_targetConfigId; }
    bool ApplyTo(JsonTree* config) const override;

private:
    std::string m_targetConfigId;
    PropertyPath m_propertyPath;
    JsonToken m_newValue;
};

struct Patch {
    Sdk::Guid Guid;
    std::vector<std::shared_ptr<const IPatchOperation>> Operations;
};

/// Something that changes the catalog at run time. Implementations are found in the type registry.
class IPatchSource {
public:
    virtual ~IPatchSource() = default;

    /// Where two patches touch the same value, the higher priority wins.
    virtual int DefaultPatchPriority() const = 0;
    /// Changes whenever the content of the patch does.
    virtual Guid PatchGuid() const = 0;
    virtual void Initialize() = 0;
    virtual Task<Patch> ReadPatchAsync() = 0;
    virtual void Deinitialize() = 0;
};

/// Lets the catalog rank the patch sources in place of their own priorities.
struct PatchingConfig : ConfigRecord {
    static constexpr ConfigAttribute kConfig{.Id = "sdk-config-patching",
                                             .ProjectSettingsTabPath = "DASKO/Configuration/Remote Patching"};

    bool UseAllPatchSources = true;
    std::vector<const ClassInfo*> IncludedPatchSources; ///< Weakest first; a source that is left out is weaker still.

    void Describe(ConfigFields& fields) override;
};

/// A patch as an update collected it, with where it came from.
struct CompletePatchData {
    CompletePatchData(Configuration::Patch patch, std::shared_ptr<const IPatchSource> patchSource,
                      const PatchingConfig& priorities);

    const Sdk::Guid& Guid() const { return Patch.Guid; }
    const auto& Operations() const { return Patch.Operations; }
    std::string SourceName() const;

    Configuration::Patch Patch;
    std::shared_ptr<const IPatchSource> PatchSource;
    int Priority;
};

struct PatchingResult {
    std::shared_ptr<JsonTree> Catalog;
    std::set<std::string> ModifiedConfigIds;
};

class IPatchingReport {
public:
    virtual ~IPatchingReport() = default;

    virtual void LogFailedOperation(const IPatchOperation& operation, const CompletePatchData& patch,
                                    const std::exception_ptr& error) = 0;
};

/// Reports each failure as one console error.
class PatchingReport final : public IPatchingReport {
public:
    void LogFailedOperation(const IPatchOperation& operation, const CompletePatchData& patch,
                            const std::exception_ptr& error) override;
};

/// Changes the catalog in place. An operation that fails is reported, if there is a report, and skipped.
class PatchApplier {
public:
    struct OperationInfo {
        std::shared_ptr<const IPatchOperation> Operation;
        const CompletePatchData* Patch; ///< Where it came from.

        bool operator==(const OperationInfo&) const = default;
    };

    static PatchingResult ApplyPatches(std::shared_ptr<JsonTree> catalog, const std::vector<CompletePatchData>& patches,
                                       IPatchingReport* report);

    /// The weakest patch's first. They point into `patches`.
    static std::vector<OperationInfo> GetSortedPatchOperations(const std::vector<CompletePatchData>& patches);
    /// Gives the ids of the documents that changed.
    static std::set<std::string> ApplyOperations(JsonTree& catalog, const std::vector<OperationInfo>& operations,
                                                 IPatchingReport* report);
    /// A missing document is created; null when the id holds something other than an object.
    static JsonTree* GetConfig(JsonTree& catalog, const std::string& configId);
};

} // namespace Dasko::Sdk::Configuration
