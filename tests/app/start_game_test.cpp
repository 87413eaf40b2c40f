#include "app/start_game.h"

#include "app/loading_screen.h"
#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "engine/base/time.h"
#include "engine/render/environment.h"
#include "remote_config/tuning/game_parameter_ab_applier.h"
#include "support/game_test.h"
#include "world/game_logic.h"

namespace {

using StartUpTest = EngineTest;

TEST_F(StartUpTest, TheLoadingScreenHoldsTheGameSceneBackAndThenLeaves) {
    Options().scenes = GameScenes();
    RestartEngine();
    StartGame();
    int finished = 0;
    Shortcuts::Get<LoadingScreen>()->OnLoadingFinished.Add([&] { ++finished; });

    RunFrames();
    EXPECT_EQ(Shortcuts::GameStateManager().State(), EGameState::LOBBY);
    ASSERT_TRUE(RunUntil([&] { return finished > 0; }));
    EXPECT_FALSE(Shortcuts::IsSingletonSet<GameLogic>());
    EXPECT_GT(Time::Now(), 20 / 60.0 + 0.4);

    ASSERT_TRUE(RunUntil(HasGameLoaded, 2));
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(Scenes::Active()->Name(), "MainScene");
    EXPECT_TRUE(Shortcuts::IsSingletonSet<GameLogic>());
    EXPECT_FALSE(Shortcuts::IsSingletonSet<LoadingScreen>());
}

TEST_F(StartUpTest, TheLoadingScreensGlowHasFadedWhenTheLobbyIsSeen) {
    Options().scenes = GameScenes();
    RestartEngine();
    StartGame();
    const Ref<Bloom> glow = Scenes::FindFirst<Bloom>();
    std::vector<float> seen;
    ASSERT_TRUE(RunUntil([&] {
        if (glow)
            seen.push_back(glow->intensity);
        return !glow;
    }));
    EXPECT_GT(std::ranges::max(seen), 4);
    EXPECT_LT(seen.back(), 0.2f);
}

TEST_F(StartUpTest, TheGameSceneWaitsForTheRemoteValues) {
    Options().scenes = GameScenes();
    RestartEngine();
    StartGame();
    Shortcuts::Get<LoadingScreen>()->GetComponent<GameParameterABApplier>()->SetEnabled(false);
    EXPECT_FALSE(RunUntil(Shortcuts::IsSingletonSet<GameLogic>, 5));

    GameParameterABApplier::OnPolytrialParsed();
    EXPECT_TRUE(RunUntil(HasGameLoaded, 2));
}

TEST_F(StartUpTest, BrokenSettingsEndTheStartByName) {
    Options().scenes = GameScenes();
    RestartEngine();
    WriteAsset("settings/save.json", R"({"$type": "SaveSettings", "m_encryptionType": "Rot13"})");
    EXPECT_THAT(StartGame, testing::ThrowsMessage<AssetError>(testing::HasSubstr("settings/save")));
}

using GameLogicTest = GameTest;

TEST_F(GameLogicTest, ThePacksAreGrantedOnce) {
    BootGame();
    EXPECT_EQ(Shortcuts::Inventory().GetMoney(Shortcuts::HardCurrency()), 500);
    EXPECT_TRUE(Shortcuts::SaveData().AllWeaponData[WeaponType::BANANA].Unlocked);
    EXPECT_TRUE(Shortcuts::SaveData().PlayerSkinData[EPlayerSkinType::VIP].Unlocked);
    Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), 500);

    BootGame();
    EXPECT_EQ(Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()), 4000);
}

TEST_F(GameLogicTest, ItCountsSectionsAndEndsTheCoinMagnetWithEachLevel) {
    Shortcuts::SaveData().SectionData = {{"a", {true, 5}}, {"b", {false, 3}}, {"c", {true, 0}}};
    const Ref<GameLogic> logic = Spawn(R"({"GameLogic": {}})")->GetComponent<GameLogic>();
    EXPECT_EQ(logic->SectionUnlocked, 2);

    logic->EnableGlobalCoinMagnetThisLevel();
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    EXPECT_FALSE(logic->GlobalCoinMagnetEnabled());
}

} // namespace
