#include "engine/assets/asset.h"
#include "support/engine_test.h"

using AllAssets = EngineTest;

TEST_F(AllAssets, EveryFileLoads) {
    for (const std::string& problem : Assets::CheckAll())
        ADD_FAILURE() << problem;
}
