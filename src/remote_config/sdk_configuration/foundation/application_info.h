#pragma once

#include <atomic>
#include <filesystem>

namespace Dasko::Sdk {

/// What the SDK needs to know of the place where it runs.
class ApplicationInfo {
public:
    /// Whether this is an author's run rather than a player's: HOLDFAST_EDITOR=1 says so. Set it before the SDK starts.
    static std::atomic<bool> IsEditor;

    static std::filesystem::path PersistentDataPath();
    static std::filesystem::path TemporaryCachePath();
    /// In the game's own asset folder. A folder that is laid over it can hold files of the same names.
    static std::filesystem::path StreamingAssetsPath();
};

} // namespace Dasko::Sdk
