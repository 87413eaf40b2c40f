#pragma once

#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "remote_config/sdk_configuration/patching/property_path.h"

namespace Dasko::Sdk::Configuration {

/// How a merge treats a member that the target already has. Two objects always merge member by member.
struct JsonMergeSettings {
    bool ReplaceArrays = true;   ///< Otherwise the new elements follow the old.
    bool MergeNulls = true;      ///< Otherwise a null changes nothing. It never deletes the member.
    bool IgnoreNameCase = false; ///< Otherwise "a" and "A" are two members.
};

class JsonBuilder {
public:
    /// The path a.b and the value 5 give {"a": {"b": 5}}. Throws for a path with an index.
    static JsonTree CreateWithProperty(const PropertyPath& path, JsonTree value);
};

/// Merges values into a JSON object. Each form tells whether the target differed, and throws when it is not an object.
class JsonMerger {
public:
    static bool Merge(JsonTree* target, const JsonTree& value, const PropertyPath& path,
                      const JsonMergeSettings& settings);
    static bool Merge(JsonTree* target, const JsonTree& patch, const JsonMergeSettings& settings);

    /// Null when there is none. Quoted keys are not followed, so a value under one always counts as new.
    static const JsonTree* ValueAt(const JsonTree* document, const PropertyPath& path);
};

} // namespace Dasko::Sdk::Configuration
