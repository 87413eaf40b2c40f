#include "remote_config/sdk_configuration/foundation/application_info.h"

#include <cstdlib>
#include <string_view>

#include "engine/platform/files.h"
#include "engine/scene/engine.h"

namespace Dasko::Sdk {

std::atomic<bool> ApplicationInfo::IsEditor = [] {
    const char* setting = std::getenv("HOLDFAST_EDITOR");
    return setting && std::string_view(setting) == "1";
}();

std::filesystem::path ApplicationInfo::PersistentDataPath() {
    return Files::DataFolder();
}

std::filesystem::path ApplicationInfo::TemporaryCachePath() {
    return Files::DataFolder() / "cache";
}

std::filesystem::path ApplicationInfo::StreamingAssetsPath() {
    return Engine::Get().Options().assetFolders.back() / "streaming";
}

} // namespace Dasko::Sdk
