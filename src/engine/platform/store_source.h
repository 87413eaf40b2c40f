#pragma once

#include <string>
#include <string_view>

/// Who installed the game, as a phone's package installer tells it. A desktop keeps no such record.
class StoreSource {
public:
    static constexpr std::string_view kClassName = "com.daskogames.storesource.StoreSource";

    static std::string GetInstallingPackageName() { return {}; }
    static std::string GetInitiatingPackageName() { return {}; }
    static std::string GetOriginatingPackageName() { return {}; }
    /// 0 is "unspecified".
    static int GetPackageSource() { return 0; }
};
