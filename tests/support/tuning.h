#pragma once

#include "engine/scene/engine.h"

/// Tests play by the frozen amounts of `tests/tuning/`. A check of the shipped data calls this, and then restarts the
/// engine or the game.
inline void UseShippedTuning(EngineOptions& options) {
    std::erase_if(options.assetFolders, [](const auto& folder) { return folder.filename() == "test_tuning"; });
}
