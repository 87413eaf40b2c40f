#include "remote_config/sdk_configuration/foundation/sdk_info.h"

#include "engine/base/enum_names.h"
#include "engine/base/strings.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"

namespace Dasko::Sdk {
namespace {

struct Module {
    std::string_view Id;
    std::string_view Version;
    std::string_view NamespacePrefix;
};

/// A class belongs to the first module whose prefix its full name has.
constexpr Module kModules[] = {
    {SdkInfo::kCoreModuleId, "1.0.0", "Dasko.Sdk."},
    {SdkInfo::kCoreModuleId, "1.0.0", "DaskoGames."},
};

} // namespace

std::string SdkInfo::UserAgent() {
    return Strings::ToUpper(EnumName(kPlatform));
}

std::optional<std::string> SdkInfo::GetModuleVersionString(std::string_view moduleId) {
    for (const Module& module : kModules)
        if (module.Id == moduleId)
            return std::string(module.Version);
    return std::nullopt;
}

std::optional<std::string> SdkInfo::GetModuleId(const std::type_info& type) {
    const std::string name = FullNameOf(type);
    for (const Module& module : kModules)
        if (name.starts_with(module.NamespacePrefix))
            return std::string(module.Id);
    return std::nullopt;
}

} // namespace Dasko::Sdk
