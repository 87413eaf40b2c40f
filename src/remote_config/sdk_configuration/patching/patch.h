#pragma once

#include <exception>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "remote_config/sdk_configuration/config_record.h"
#include "remote_config/sdk_configuration/foundation/guid.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "remote_config/sdk_configuration/patching/property_path.h"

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
    CompletePatchData(Configuration::Patch patch, const IPatchSource& source, const PatchingConfig& priorities);

    Configuration::Patch Patch;
    std::string SourceName;
    int Priority = 0;
};

struct PatchingResult {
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

class PatchApplier {
public:
    /// Changes the catalog in place, weakest patch first. An operation that fails is reported, if there is a report,
    /// and skipped.
    static PatchingResult ApplyPatches(JsonTree& catalog, std::vector<CompletePatchData> patches,
                                       IPatchingReport* report);
};

} // namespace Dasko::Sdk::Configuration
