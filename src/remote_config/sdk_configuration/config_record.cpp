/*
 * Validates record classes and finds them by id. ReasonAgainst holds the rules in one place:
 * IsValidConfigType checks that it has no objection, and GetConfigAttribute puts the objection
 * into its exception.
 */
#include "remote_config/sdk_configuration/config_record.h"

#include <fmt/format.h>

namespace Dasko::Sdk::Configuration {
namespace {

/// Empty for a valid record class.
std::string_view ReasonAgainst(const ClassInfo& type) {
    if (type.IsAbstract)
        return "Config Type must not be abstract.";
    if (!type.FindMark<ConfigAttribute>())
        return "Config Type must have a ConfigAttribute.";
    return {};
}

} // namespace

const std::vector<const ClassInfo*>& ConfigInfo::ConfigTypes() {
    // Collected at the first call and then kept, so a class registered after that would not be
    // found.
    static const auto kTypes = ReflectionUtility::GetTypesWithAttribute<ConfigAttribute>();
    return kTypes;
}

const ConfigAttribute& ConfigInfo::GetConfigAttribute(const ClassInfo& type) {
    if (!IsValidConfigType(type))
        throw InvalidConfigTypeException(
            fmt::format("Type {} is an invalid config type. {}", type.FullName, ReasonAgainst(type)));
    // Not null here, because the validity check has already found the mark.
    return *type.FindMark<ConfigAttribute>();
}

bool ConfigInfo::IsValidConfigType(const ClassInfo& type) {
    return ReasonAgainst(type).empty();
}

const ClassInfo* ConfigInfo::GetConfigType(std::string_view id) {
    for (const ClassInfo* type : ConfigTypes())
        if (GetConfigAttribute(*type).Id == id)
            return type;
    return nullptr;
}

} // namespace Dasko::Sdk::Configuration
