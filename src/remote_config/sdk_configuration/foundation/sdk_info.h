#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>

namespace Dasko::Sdk {

enum class Platform { Linux, Android, Ios };

/// The SDK's modules, their versions, and the platform that they were built for.
class SdkInfo {
public:
    static constexpr std::string_view kCoreModuleId = "com.daskogames.sdk-core";
#if defined(__ANDROID__)
    static constexpr Platform kPlatform = Platform::Android;
#elif defined(__APPLE__)
    static constexpr Platform kPlatform = Platform::Ios;
#else
    static constexpr Platform kPlatform = Platform::Linux;
#endif

    /// The platform's name in capitals, as the servers know it.
    static std::string UserAgent();

    static std::optional<std::string> GetModuleVersionString(std::string_view moduleId);
    /// None for a class that is not the SDK's.
    static std::optional<std::string> GetModuleId(const std::type_info& type);
};

} // namespace Dasko::Sdk
