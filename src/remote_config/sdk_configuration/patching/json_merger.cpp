/*
 * Merges JSON values into a JSON object in place, either as a whole document or at a path. A value
 * at a path is first wrapped in nested objects, so both forms end in the same recursive walk over
 * members. Values are compared before merging, and an equal one leaves the target untouched.
 */
#include "remote_config/sdk_configuration/patching/json_merger.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/base/strings.h"

namespace Dasko::Sdk::Configuration {
namespace {

using PartKind = PropertyPath::Part::Kind;
using Members = JsonTree::object_t;

// The target must be an object, or get_ref throws. When case is ignored and several names match,
// the first in the object's order is taken.
JsonTree* FindMember(JsonTree& target, const std::string& name, bool ignoreCase) {
    auto& members = target.get_ref<Members&>();
    const auto found = std::ranges::find_if(members, [&](const auto& member) {
        return ignoreCase ? Strings::EqualsIgnoringCase(member.first, name) : member.first == name;
    });
    return found == members.end() ? nullptr : &found->second;
}

// With the default settings, {"a": {"b": 1}, "c": [1]} patched with {"a": {"d": 2}, "c": [2]}
// gives {"a": {"b": 1, "d": 2}, "c": [2]}; without ReplaceArrays, c becomes [1, 2]. Values of
// different kinds are replaced, so an object can take the place of a number. A null under a new
// name is stored whatever MergeNulls says, as that setting only protects existing members.
void MergeMembers(JsonTree& target, const JsonTree& patch, const JsonMergeSettings& settings) {
    for (const auto& [name, value] : patch.get_ref<const Members&>()) {
        JsonTree* existing = FindMember(target, name, settings.IgnoreNameCase);
        if (!existing)
            target[name] = value;
        else if (existing->is_object() && value.is_object())
            MergeMembers(*existing, value, settings);
        else if (existing->is_array() && value.is_array() && !settings.ReplaceArrays)
            existing->insert(existing->end(), value.begin(), value.end());
        else if (!value.is_null() || settings.MergeNulls)
            *existing = value;
    }
}

} // namespace

JsonTree JsonBuilder::CreateWithProperty(const PropertyPath& path, JsonTree value) {
    // Wraps from the last part outward: for a.b, 5 becomes {"b": 5} and then {"a": {"b": 5}}. An
    // empty path returns the value as it is.
    for (auto part = path.Parts().rbegin(); part != path.Parts().rend(); ++part) {
        if (part->Is == PartKind::Index)
            throw std::invalid_argument("Path contains index which is not supported.");
        JsonTree wrapper = JsonTree::object();
        wrapper[part->Text] = std::move(value);
        value = std::move(wrapper);
    }
    return value;
}

bool JsonMerger::Merge(JsonTree* target, const JsonTree& value, const PropertyPath& path,
                       const JsonMergeSettings& settings) {
    // Checked before the wrapping, so a path with an index returns false if the value there is
    // already equal, and throws only when a merge would be needed.
    const JsonTree* current = ValueAt(target, path);
    if (current && DeepEquals(*current, value))
        return false;
    return Merge(target, JsonBuilder::CreateWithProperty(path, value), settings);
}

bool JsonMerger::Merge(JsonTree* target, const JsonTree& patch, const JsonMergeSettings& settings) {
    if (!target)
        throw std::logic_error("The catalog's value under this id is not a JSON object.");
    if (!patch.is_object())
        throw std::invalid_argument("Only a JSON object can be merged into a whole document.");
    if (DeepEquals(*target, patch))
        return false;
    MergeMembers(*target, patch, settings);
    return true;
}

// An empty path gives the document itself. Names are followed only into objects and indexes only
// into arrays: in {"a": [10, 20]}, index 1 under a gives 20 and index 2 gives null. The result
// points into the document.
const JsonTree* JsonMerger::ValueAt(const JsonTree* document, const PropertyPath& path) {
    const JsonTree* node = document;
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

} // namespace Dasko::Sdk::Configuration
