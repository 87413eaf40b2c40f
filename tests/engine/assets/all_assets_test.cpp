/*
 * Loads the game's real asset files and checks the rules by which one asset folder patches
 * another. Options and files are set up first and the engine is restarted before anything is
 * loaded.
 */
#include "engine/assets/asset.h"
#include "engine/assets/document.h"
#include "support/engine_test.h"
#include "support/tuning.h"

#include <nlohmann/json.hpp>

using AllAssets = EngineTest;

TEST_F(AllAssets, EveryFileLoads) {
    UseShippedTuning(Options());
    RestartEngine();
    for (const std::string& problem : Assets::CheckAll())
        ADD_FAILURE() << problem;
}

TEST_F(AllAssets, TheFrozenTuningStillFitsThem) {
    // The iterator throws if the folder does not exist, so a missing copy fails the test.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(BuildFolder() / "test_tuning")) {
        if (entry.is_regular_file()) {
            EXPECT_NO_THROW(Document::IsPartial(entry.path().lexically_relative(BuildFolder() / "test_tuning")))
                << entry.path();
        }
    }
}

TEST_F(AllAssets, APatchChangesWhatItNamesAndKeepsTheRest) {
    WriteAsset("under/thing.json",
               R"({"a": {"b": 1, "c": 2}, "d": 3, "list": [{"id": "x", "n": 1}, {"id": "y", "n": 1}]})");
    // The added folder lies beneath the first one, whose file of the same name is then applied as
    // a patch.
    Options().assetFolders.push_back(Options().assetFolders.front() / "under");

    // Null removes "d", and "where" picks the list entry to change.
    WriteAsset("thing.json", R"({"patch": [{"where": {"id": "y"}, "set": {"n": 7}}], "a": {"b": 5}, "d": null})");
    RestartEngine();
    EXPECT_EQ(Document::Load("thing.json").dump(), R"({"a":{"b":5,"c":2},"list":[{"id":"x","n":1},{"id":"y","n":7}]})");

    // A patch that matches nothing is an error, as is one with no file beneath it.
    WriteAsset("thing.json", R"({"patch": [{"where": {"id": "z"}, "set": {"n": 7}}]})");
    WriteAsset("alone.json", R"({"patch": true})");
    RestartEngine();
    EXPECT_THROW(Document::Load("thing.json"), AssetError);
    EXPECT_THROW(Document::Load("alone.json"), AssetError);
}
