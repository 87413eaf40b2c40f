#include "remote_config/sdk_configuration/patching/patch.h"

#include <algorithm>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk::Configuration {
namespace {

using PartKind = PropertyPath::Part::Kind;

namespace JsonMerger {

/// Quoted keys are not followed, so a value under one always counts as new.
const JsonTree* ValueAt(const JsonTree* node, const PropertyPath& path) {
    for (const PropertyPath::Part& part : path.Parts()) {
        if (node && node->is_object() && part.Is == PartKind::Name && node->contains(part.Text))
            node = &node->at(part.Text);
        else if (node && node->is_array() && part.Is == PartKind::Index && part.Index < node->size())
            node = &node->at(part.Index);
        else
            return nullptr;
    }
    return node;
}

/// The path a.b and the value 5 give {"a": {"b": 5}}.
JsonTree CreateWithProperty(const PropertyPath& path, JsonTree value) {
    for (auto part = path.Parts().rbegin(); part != path.Parts().rend(); ++part) {
        if (part->Is == PartKind::Index)
            throw std::invalid_argument("Path contains index which is not supported.");
        JsonTree wrapper = JsonTree::object();
        wrapper[part->Text] = std::move(value);
        value = std::move(wrapper);
    }
    return value;
}

/// Unlike a standard merge patch, a null is stored and deletes nothing.
void MergeMembers(JsonTree& target, const JsonTree& patch) {
    for (const auto& [name, value] : patch.get_ref<const JsonTree::object_t&>()) {
        JsonTree& existing = target[name];
        if (existing.is_object() && value.is_object())
            MergeMembers(existing, value);
        else
            existing = value;
    }
}

bool Merge(JsonTree* target, const JsonTree& patch) {
    if (!target)
        throw std::logic_error("The catalog's value under this id is not a JSON object.");
    if (!patch.is_object())
        throw std::invalid_argument("Only a JSON object can be merged into a whole document.");
    if (DeepEquals(*target, patch))
        return false;
    MergeMembers(*target, patch);
    return true;
}

bool Merge(JsonTree* target, const JsonTree& value, const PropertyPath& path) {
    const JsonTree* current = ValueAt(target, path);
    if (current && DeepEquals(*current, value))
        return false;
    return Merge(target, CreateWithProperty(path, value));
}

} // namespace JsonMerger

/// A missing document is created; null when the id holds something other than an object.
JsonTree* GetConfig(JsonTree& catalog, const std::string& configId) {
    if (!catalog.contains(configId))
        catalog[configId] = JsonTree::object();
    JsonTree& document = catalog[configId];
    return document.is_object() ? &document : nullptr;
}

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

bool MergePatchOperation::ApplyTo(JsonTree* config) const {
    if (m_propertyPath.IsEmpty())
        return JsonMerger::Merge(config, m_newValue.Tree());
    try {
        return JsonMerger::Merge(config, m_newValue.Tree(), m_propertyPath);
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

CompletePatchData::CompletePatchData(Configuration::Patch patch, const IPatchSource& source,
                                     const PatchingConfig& priorities)
    : Patch(std::move(patch)), SourceName(NameOf(typeid(source))), Priority(PriorityOf(source, priorities)) {}

void PatchingReport::LogFailedOperation(const IPatchOperation& operation, const CompletePatchData& patch,
                                        const std::exception_ptr& error) {
    Log::Error("Failed to apply patch operation '{}'\nConfig Id: {}\nSource: {}\n{}", NameOf(typeid(operation)),
               operation.TargetConfigId(), patch.SourceName, ExceptionText(error));
}

PatchingResult PatchApplier::ApplyPatches(JsonTree& catalog, std::vector<CompletePatchData> patches,
                                          IPatchingReport* report) {
    std::ranges::stable_sort(patches, {}, &CompletePatchData::Priority);
    PatchingResult result;
    for (const CompletePatchData& patch : patches) {
        for (const auto& operation : patch.Patch.Operations) {
            try {
                if (operation->ApplyTo(GetConfig(catalog, operation->TargetConfigId())))
                    result.ModifiedConfigIds.insert(operation->TargetConfigId());
            } catch (const std::exception&) {
                if (report)
                    report->LogFailedOperation(*operation, patch, std::current_exception());
            }
        }
    }
    return result;
}

} // namespace Dasko::Sdk::Configuration
