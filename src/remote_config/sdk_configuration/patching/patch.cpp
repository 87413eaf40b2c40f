/*
 * Applies patches from several sources to the catalog, weakest first, so that a later operation
 * overwrites an earlier one on the same value. Each patch gets its priority when it is collected;
 * the operations of all patches are then put into one list, sorted and run one by one. An
 * operation that throws is reported and does not stop the rest. The ids of the documents whose
 * operations returned true are handed back with the catalog.
 */
#include "remote_config/sdk_configuration/patching/patch.h"

#include <algorithm>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk::Configuration {
namespace {

// When the catalog ranks the sources, the position in the list is the priority: the first gets 0,
// the second 1, and an unlisted source -1, which puts it before both. Null entries never match but
// still take up a position, and for a duplicate the first one counts.
int PriorityOf(const IPatchSource& source, const PatchingConfig& priorities) {
    if (priorities.UseAllPatchSources)
        return source.DefaultPatchPriority();
    const auto& listed = priorities.IncludedPatchSources;
    const std::string name = FullNameOf(typeid(source));
    const auto found =
        std::ranges::find_if(listed, [&](const ClassInfo* type) { return type && type->FullName == name; });
    return found == listed.end() ? -1 : static_cast<int>(found - listed.begin());
}

} // namespace

MergePatchOperation::MergePatchOperation(std::string targetConfigId, PropertyPath propertyPath, JsonToken newValue)
    : m_targetConfigId(std::move(targetConfigId)), m_propertyPath(std::move(propertyPath)),
      m_newValue(std::move(newValue)) {}

// A null config makes the merge throw. With a path, the error is wrapped in one that names the
// config and the path, keeping the original nested inside; without a path it passes through
// unchanged.
bool MergePatchOperation::ApplyTo(JsonTree* config) const {
    if (m_propertyPath.IsEmpty())
        return JsonMerger::Merge(config, m_newValue.Tree(), MergeSettings);
    try {
        return JsonMerger::Merge(config, m_newValue.Tree(), m_propertyPath, MergeSettings);
    } catch (const std::exception&) {
        std::throw_with_nested(
            std::logic_error(fmt::format("Failed to apply merge operation.\nConfigId: '{}'\nPath: '{}'",
                                         m_targetConfigId, m_propertyPath.ToString())));
    }
}

void PatchingConfig::Describe(ConfigFields& fields) {
    fields.Add("UseAllPatchSources", UseAllPatchSources);
    fields.Add("IncludedPatchSources", IncludedPatchSources);
}

// Priority is computed from the member PatchSource, since the parameter has been moved from by
// then. This relies on PatchSource being declared before Priority, and on the source not being
// null.
CompletePatchData::CompletePatchData(Configuration::Patch patch, std::shared_ptr<const IPatchSource> patchSource,
                                     const PatchingConfig& priorities)
    : Patch(std::move(patch)), PatchSource(std::move(patchSource)), Priority(PriorityOf(*PatchSource, priorities)) {}

std::string CompletePatchData::SourceName() const {
    const IPatchSource& source = *PatchSource;
    return NameOf(typeid(source));
}

void PatchingReport::LogFailedOperation(const IPatchOperation& operation, const CompletePatchData& patch,
                                        const std::exception_ptr& error) {
    Log::Error("Failed to apply patch operation '{}'\nConfig Id: {}\nSource: {}\n{}", NameOf(typeid(operation)),
               operation.TargetConfigId(), patch.SourceName(), ExceptionText(error));
}

PatchingResult PatchApplier::ApplyPatches(std::shared_ptr<JsonTree> catalog,
                                          const std::vector<CompletePatchData>& patches, IPatchingReport* report) {
    // Must finish before the next line moves the catalog pointer away. The operations point into
    // patches, which the caller keeps alive for the whole call.
    std::set<std::string> modified = ApplyOperations(*catalog, GetSortedPatchOperations(patches), report);
    return {std::move(catalog), std::move(modified)};
}

std::vector<PatchApplier::OperationInfo>
PatchApplier::GetSortedPatchOperations(const std::vector<CompletePatchData>& patches) {
    std::vector<OperationInfo> operations;
    for (const CompletePatchData& patch : patches)
        for (const auto& operation : patch.Operations())
            operations.push_back({operation, &patch});
    // The sort has to be stable: operations of one patch keep their order, and patches of equal
    // priority stay as collected. Priorities 5, 1, 5 run as second, first, third patch, so the
    // third wins over the first.
    std::ranges::stable_sort(operations, {}, [](const OperationInfo& info) { return info.Patch->Priority; });
    return operations;
}

std::set<std::string> PatchApplier::ApplyOperations(JsonTree& catalog, const std::vector<OperationInfo>& operations,
                                                    IPatchingReport* report) {
    std::set<std::string> modified;
    for (const auto& [operation, patch] : operations) {
        // One try block for each operation, with the document lookup inside it. Changes made by
        // earlier operations stay in the catalog when a later one fails.
        try {
            if (operation->ApplyTo(GetConfig(catalog, operation->TargetConfigId())))
                modified.insert(operation->TargetConfigId());
        } catch (const std::exception&) {
            if (report)
                report->LogFailedOperation(*operation, *patch, std::current_exception());
        }
    }
    return modified;
}

JsonTree* PatchApplier::GetConfig(JsonTree& catalog, const std::string& configId) {
    // The empty object is added before the operation runs, and stays in the catalog even if that
    // operation then throws.
    if (!catalog.contains(configId))
        catalog[configId] = JsonTree::object();
    JsonTree& document = catalog[configId];
    // Null is passed on to the operation, so a merge into a value that is not an object fails with
    // an error instead of overwriting it.
    return document.is_object() ? &document : nullptr;
}

} // namespace Dasko::Sdk::Configuration
