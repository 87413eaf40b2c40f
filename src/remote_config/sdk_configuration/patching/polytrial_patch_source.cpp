/*
 * Turns remote variables into one patch of catalog documents. Initialize joins two lists of
 * bindings into a BindingsRegistry, which drops the unusable ones and orders the rest by path
 * length. ReadPatchAsync walks that order and emits one merge operation for each binding whose
 * variable exists. When an update brings a changed configuration hash, the source takes a new
 * patch guid and then requests a catalog update. Before Initialize and after Deinitialize the
 * registry is empty, so a patch read then has no operations.
 */
#include "remote_config/sdk_configuration/patching/polytrial_patch_source.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk::VireoConfiguration {
namespace {

using Configuration::Config;
using Store = DaskoGames::Vireo::Config;

const bool kRegistered = ReflectionUtility::Register<PolytrialPatchSource, Configuration::IPatchSource>();

/// Of a binding that is valid, as all in a registry are.
Configuration::PropertyPath PathOf(const ConfigBinding& binding) {
    if (const auto path = binding.PropertyPath())
        return *path;
    throw std::logic_error("The binding has no valid path");
}

/// A variable of text kind holds a record as its JSON text, as the waterfalls' do.
JsonToken WithoutQuotes(const JsonToken& value) {
    // Trimming serves the test alone. The text `{"a":1}` becomes an object, while `12` or `on`
    // stays a text.
    if (value.IsString() && Strings::Trim(value.ToText()).starts_with('{')) {
        try {
            return JsonToken::Parse(value.ToText());
        } catch (const JsonException&) {
            // A plain text after all.
        }
    }
    return value;
}

} // namespace

std::optional<Configuration::PropertyPath> ConfigBinding::PropertyPath() const {
    return Configuration::PropertyPath::Parse(ConfigPropertyPath);
}

bool ConfigBinding::IsValid() const {
    // An empty property path passes, because it parses to a path with no parts, the whole
    // document. An empty variable name or document id does not.
    return !PolytrialVariableName.empty() && !ConfigId.empty() && PropertyPath();
}

void ConfigBinding::Describe(Configuration::ConfigFields& fields) {
    // These texts are the member names looked up in the JSON, so renaming one makes existing
    // documents lose that value.
    fields.Add("PolytrialVariableName", PolytrialVariableName);
    fields.Add("ConfigId", ConfigId);
    fields.Add("ConfigPropertyPath", ConfigPropertyPath);
}

void PolytrialBindingsConfig::Describe(Configuration::ConfigFields& fields) {
    fields.Add("Bindings", Bindings);
}

void PolytrialConfig::Describe(Configuration::ConfigFields& fields) {
    fields.Add("ConfigBindings", ConfigBindings);
}

BindingsRegistry::BindingsRegistry(std::vector<ConfigBinding> bindings) {
    // Has to run before the sort, whose key calls PathOf, and that throws on a path that does not
    // parse.
    std::erase_if(bindings, [](const ConfigBinding& binding) { return !binding.IsValid(); });
    // `Ads` has one part and goes before `Ads.Limits` with two. The sort is stable, so bindings of
    // equal length keep their order in the list, which decides which of two duplicates Accept
    // meets first and keeps.
    std::ranges::stable_sort(bindings, {}, [](const ConfigBinding& b) { return PathOf(b).Parts().size(); });
    for (const ConfigBinding& binding : bindings)
        Accept(binding);
}

void BindingsRegistry::Accept(const ConfigBinding& binding) {
    const Configuration::PropertyPath path = PathOf(binding);
    const auto twin = std::ranges::find_if(m_sortedBindings, [&binding](const ConfigBinding& accepted) {
        return accepted.ConfigId == binding.ConfigId && accepted.ConfigPropertyPath == binding.ConfigPropertyPath;
    });
    if (twin != m_sortedBindings.end()) {
        Log::Warning("Poly-Trial parameter '{0}' and '{1}' are bound to the same config property '{2}.{3}'. "
                     "The binding '{0}' will be ignored.",
                     binding.PolytrialVariableName, twin->PolytrialVariableName, binding.ConfigId, path.ToString());
        return;
    }
    // Testing one direction is enough: the constructor hands bindings over by growing length, so
    // no accepted path is longer than this one. An overlap is only reported, and both bindings
    // stay.
    for (const ConfigBinding& accepted : m_sortedBindings) {
        if (accepted.ConfigId == binding.ConfigId && IsPrefixOf(PathOf(accepted), path))
            Log::Warning("Inconsistent property binding detected. Poly-Trial parameter '{}' and '{}' modify "
                         "overlapping config properties:\n'{}' and\n'{}'.",
                         accepted.PolytrialVariableName, binding.PolytrialVariableName, PathOf(accepted).ToString(),
                         path.ToString());
    }
    m_sortedBindings.push_back(binding);
}

bool BindingsRegistry::IsPrefixOf(const Configuration::PropertyPath& a, const Configuration::PropertyPath& b) {
    // The length test makes the prefix strict and also protects std::equal, which reads as many
    // parts from `b` as `a` has.
    return a.Parts().size() < b.Parts().size() && std::equal(a.Parts().begin(), a.Parts().end(), b.Parts().begin());
}

void PolytrialPatchSource::Initialize() {
    Store::ConfigUpdated.Add(this, &PolytrialPatchSource::OnConfigUpdated);
    // A copy, so that appending below leaves the loaded record alone. Its bindings stand before
    // the application's, and therefore win when both name the same document and path.
    std::vector<ConfigBinding> bindings = Config::GetHandle<PolytrialBindingsConfig>()->Config()->Bindings;
    const auto added = Config::GetHandle<PolytrialConfig>()->Config();
    bindings.insert(bindings.end(), added->ConfigBindings.begin(), added->ConfigBindings.end());
    m_bindingsRegistry = BindingsRegistry(std::move(bindings));
}

Task<Configuration::Patch> PolytrialPatchSource::ReadPatchAsync() {
    // The guid is the one that the last accepted OnConfigUpdated made, or a default Guid if there
    // was none yet. A variable that is missing from the store adds no operation.
    Configuration::Patch patch{m_patchGuid, {}};
    for (const ConfigBinding& binding : m_bindingsRegistry.SortedBindings())
        if (const auto variable = Store::DvrDatabase.Raw.TryGet(binding.PolytrialVariableName))
            patch.Operations.push_back(std::make_shared<Configuration::MergePatchOperation>(
                binding.ConfigId, PathOf(binding), WithoutQuotes(variable->Value())));
    co_return patch;
}

void PolytrialPatchSource::Deinitialize() {
    Store::ConfigUpdated.Remove(this, &PolytrialPatchSource::OnConfigUpdated);
    m_bindingsRegistry = BindingsRegistry();
}

void PolytrialPatchSource::OnConfigUpdated() {
    // No hash is held at first, so the first update that brings one passes. Later updates with the
    // same hash end here and cause no new patch.
    if (m_configHash == Store::SegmentationIdentifiers.ConfigHash)
        return;
    m_configHash = Store::SegmentationIdentifiers.ConfigHash;
    // Set before the request, so that a catalog update started by it already sees the new guid.
    m_patchGuid = Guid::New();
    Config::RequestCatalogUpdate();
}

} // namespace Dasko::Sdk::VireoConfiguration
