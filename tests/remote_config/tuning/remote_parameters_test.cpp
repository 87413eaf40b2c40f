/*
 * Follows remote variables from the server into the game's parameters, levels, weapons and camera.
 * Some tests boot the whole game against a local server; others put variables straight into the
 * shared database and spawn the applier alone. In both cases the applier copies usable texts into
 * the parameters and fills its tables of waves, health and difficulty, which the level code then
 * reads. A value that cannot be used must leave the shipped one standing and never keep the game
 * from its lobby.
 */
#include "app/load_phases.h"
#include "app/start_game.h"
#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "core/camera/h_camera_follower.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_helper.h"
#include "core/parameters/game_parameter_list.h"
#include "core/states/game_state_manager.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/base/strings.h"
#include "remote_config/live_ops_server.h"
#include "remote_config/polytrial/polytrial_service.h"
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/tuning/dvr.h"
#include "remote_config/tuning/game_parameter_ab_applier.h"
#include "support/game_test.h"
#include "world/level/level_logic.h"
#include "world/level/zombie_game_level_polytry.h"

namespace {

using Applier = GameParameterABApplier;
using Reply = LiveOpsServer::Reply;
using Store = DaskoGames::Vireo::Config;
using testing::ElementsAre;
using testing::Pair;
using testing::StartsWith;

class RemoteParameters : public GameTest {
protected:
    /// Starts the whole game against the server, with no waits between attempts.
    void BootWithServer() {
        // The order imitates a real launch: the old run ends, the early phases run, and only then
        // is the service replaced, before the first scene and the phase after it can use it. A
        // failed ASSERT leaves this helper but not the calling test, which goes on.
        Engine::Get().Quit();
        RestartEngine();
        RunLoadPhasesBeforeFirstScene();
        DaskoGames::Vireo::PolytrialService::ReplaceInstance(server.ClientConfig());
        Scenes::Load(Scenes::NameAt(0));
        RunLoadPhase(LoadPhase::AfterFirstScene);
        ASSERT_TRUE(RunUntil(HasGameLoaded));
        EXPECT_EQ(Shortcuts::GameStateManager().State(), EGameState::LOBBY);
    }

    /// Runs the applier alone, over these variables.
    void Apply(std::string_view variables) {
        // The variables go in before the applier is spawned, because it applies them once, in its
        // first frames. Calling this again spawns another applier over the updated database.
        Store::DvrDatabase.Update(Dasko::Sdk::JsonToken::Parse(variables).Members());
        Spawn(R"({"GameParameterABApplier": {}})");
        RunFrames(2);
    }

    static GameParameterList& Parameters() { return Shortcuts::GameParameters(); }

    LiveOpsServer server;
};

TEST_F(RemoteParameters, AServedValueHoldsInThatRunAndLaterWithTheServerDown) {
    server.Serve({LiveOpsServer::Configuration("h1", R"({"PlayerScale": "1,5", "LEVEL_TWO_COMPOSITION": "3:fat_A"})"),
                  LiveOpsServer::Configuration("h2", R"({"PlayerScale": "2"})")});
    // This test starts through the environment variable, as BootGame does not replace the service.
    // It has to be set before the boot.
    setenv("HOLDFAST_LIVEOPS_HOST", server.Address().c_str(), 1);
    BootGame();
    // The decimal comma is accepted, so "1,5" becomes 1.5. LEVEL_TWO is stored under index 1,
    // since the tables count levels from zero.
    EXPECT_EQ(Parameters().PlayerScale.Value(), 1.5f);
    EXPECT_THAT(Applier::ZombieWaves(), ElementsAre(Pair(1, "3:fat_A")));

    Store::UpdateConfiguration();
    RunFrames(3);
    EXPECT_EQ(Store::LastConfigHash(), "h2");
    EXPECT_EQ(Parameters().PlayerScale.Value(), 1.5f) << "A refresh waits for the next start";

    server.Stop();
    // The server is down, so 2 can only come from the copy of h2 saved on the device during the
    // previous run.
    BootWithServer();
    EXPECT_EQ(Parameters().PlayerScale.Value(), 2.0f);
    EXPECT_THAT(TakeWarnings(), testing::Contains(StartsWith("Failed to fetch config due to network error")));
}

TEST_F(RemoteParameters, NoAnswerKeepsTheGameFromTheLobby) {
    const std::string deep = std::string(100'000, '[') + std::string(100'000, ']');
    // Gives every parameter the same text, whatever its type, so one reply tries out all the
    // places that use a parameter. The text doubles as the configuration's hash.
    const auto everyParameterIs = [](const std::string& text) {
        Dasko::Sdk::JsonMap variables;
        for (const auto& parameter : GameParameterHelper::GetAllGameParameter(Parameters()))
            variables.Set(parameter.Name, text);
        return LiveOpsServer::Configuration(text, Dasko::Sdk::JsonToken(variables).Dump());
    };
    const Reply replies[] = {
        {200, "garbage"},
        LiveOpsServer::Configuration("deep", R"({"A": )" + deep + "}"),
        LiveOpsServer::Configuration("huge", R"({"A": ")" + std::string(9 << 20, 'x') + R"("})"),
        LiveOpsServer::Configuration("deep text", R"({"DynamicDifficultyConfiguration": ")" + deep + R"("})"),
        everyParameterIs("[garbage"),
        everyParameterIs("-2147483648"),
        everyParameterIs("0"),
    };
    // BootWithServer itself checks that the lobby is reached. Beyond that, each reply must leave
    // at least one error in the log.
    for (const Reply& reply : replies) {
        SCOPED_TRACE(reply.body.substr(0, 60));
        server.Serve({reply});
        BootWithServer();
        EXPECT_FALSE(TakeErrors().empty()) << "The trouble went unreported";
    }
    // Ends the run that used the last reply, in which every parameter was 0, and takes out
    // whatever errors are logged by then.
    Engine::Get().Quit();
    RestartEngine();
    TakeErrors();
}

TEST_F(RemoteParameters, AWeaponThatTheServerLeavesOutKeepsItsPriceInGems) {
    // The quotes are escaped because the weapon table travels as a text inside the JSON. The
    // second reply omits the uzi, whose price must return to 50 and not stay at the 70 of the boot
    // before. The katana is served in neither and costs 120 both times.
    for (const auto& [served, uzi] : {std::pair{R"({\"uzi\": {\"unlockCost\": 70}})", 70}, {"{}", 50}}) {
        server.Serve({LiveOpsServer::Configuration(served, fmt::format(R"({{"WeaponConfiguration": "{}"}})", served))});
        BootWithServer();
        const WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
        EXPECT_EQ(weapons.GetWeaponTemplate(WeaponType::UZI)->GetUnlockCost(), uzi);
        EXPECT_EQ(weapons.GetWeaponTemplate(WeaponType::KATANA)->GetUnlockCost(), 120);
        EXPECT_EQ(weapons.GetGoldenCost(WeaponType::KATANA), 50);
    }
}

TEST_F(RemoteParameters, AWaveStringWithoutZombiesGivesWayToTheLevelsOwn) {
    BootGame();
    auto& level = dynamic_cast<ZombieGameLevelPolytry&>(*Shortcuts::LevelManager().GetLevelForIndex(0));
    const std::pair<const char*, int> cases[] = {
        {"4:fat_A", 4}, {"", 15}, {"GARBAGE", 15}, {"0:nor_A", 15}, {"5:xyz_A", 15}};
    // 15 is the size of the level's own wave. It is used when the count is 0 or the zombie type is
    // unknown, as well as for plain garbage. The level is told to parse again because the applier
    // only stores the text.
    for (const auto& [waves, zombies] : cases) {
        Apply(fmt::format(R"({{"LEVEL_ONE_COMPOSITION": "{}"}})", waves));
        level.ParseZombieWaves();
        EXPECT_THAT(level.zombiesInWaves, ElementsAre(zombies)) << waves;
    }
}

TEST_F(RemoteParameters, WithoutAServerTheGamesOwnLevelsAndWorldsCount) {
    WriteAsset("levels/01.json", R"({"$type": "ZombieGameLevelPolytry", "zombieWaveDefaultValue": "7:nor_A"})");
    BootGame();
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    ASSERT_TRUE(RunUntil([] { return Shortcuts::GameStateManager().State() == EGameState::INGAME; }, 5));
    EXPECT_EQ(Shortcuts::Get<LevelLogic>()->TotalZombies, 7);
    EXPECT_THAT(Applier::ZombieHealths(), testing::IsEmpty());
}

TEST_F(RemoteParameters, ServedWavesAndHealthWinByTheWordsOfTheirNumbers) {
    BootGame();
    Apply(R"({"LEVEL_TWENTY-ONE_COMPOSITION": "4:fat_A", "ZOMBIELIFEWORLDONE": "[zombie_level]+100",
              "ZOMBIELIFEWORLDSEVEN": "7"})");
    // The words are turned into a number and lowered by one: TWENTY-ONE is index 20, and world
    // SEVEN is index 6.
    EXPECT_THAT(Applier::ZombieWaves(), ElementsAre(Pair(20, "4:fat_A")));
    EXPECT_THAT(Applier::ZombieHealths(), ElementsAre(Pair(0, "[zombie_level]+100"), Pair(6, "7")));
    // Level 11 fills in the formula of the first world: 11 + 100 = 111.
    Shortcuts::Get<CrowdController>()->InitLevel(11, 1.0f);
    EXPECT_EQ(Shortcuts::Get<CrowdController>()->BaseZombieHealth(), 111);
}

TEST_F(RemoteParameters, OnlyTextsThatParseChangeParameters) {
    int parsed = 0;
    Applier::OnPolytrialParsed.Add(this, [&] { ++parsed; });
    const float shootRange = Parameters().ShootRangeFactor;
    // The shoot range is served with the value it already has, and so must not be marked as a test
    // value. The name s_cameraSetup shows that prefix and case are ignored, and the object served
    // for the difficulty arrives as its JSON text.
    Apply(fmt::format(R"({{"s_cameraSetup": "2", "DisplayPlayerHealthBar": "1", "SpecialBubbleLevel": 3,
                           "ShootRangeFactor": "{}", "DynamicDifficultyConfiguration": {{"segmentEnable": true}}}})",
                      shootRange));
    EXPECT_EQ(Parameters().CameraSetup.Value(), 2);
    EXPECT_THAT(Parameters().DynamicDifficultyConfiguration.Value(), testing::HasSubstr(R"("segmentEnable": true)"));
    EXPECT_EQ(Parameters().SpecialBubbleLevel.Value(), 16) << "A JSON number is not a text";
    EXPECT_FALSE(Parameters().ShootRangeFactor.IsABTestValue());
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("DisplayPlayerHealthBar Failed to parse parameter type")));
    RunFrames(3);
    EXPECT_EQ(parsed, 1);
}

TEST_F(RemoteParameters, DifficultyTakesPlainNumbersOutsideTheFixedLevels) {
    // A sign, an exponent, a leading space and a second point are refused, while a decimal comma
    // and a bare ".5" are accepted. FORTY_ONE is joined by an underscore instead of a hyphen and
    // matches no level.
    Apply(R"({"LEVEL_DIFFICULTY_ONE": "1,25", "LEVEL_DIFFICULTY_TWO": "-0.5", "LEVEL_DIFFICULTY_THREE": "1e1",
              "LEVEL_DIFFICULTY_FOUR": " 1", "LEVEL_DIFFICULTY_FIVE": "1.2.3", "LEVEL_DIFFICULTY_FIFTEEN": ".5",
              "LEVEL_DIFFICULTY_SIXTEEN": "0.7", "LEVEL_DIFFICULTY_TWENTY-SIX": "0.7", "LEVEL_DIFFICULTY_TWENTY-SEVEN": "2",
              "LEVEL_DIFFICULTY_FORTY_ONE": "2", "LEVEL_DIFFICULTY_FIFTY": "3"})");
    std::map<int, float> expected{{0, 1.25f}, {14, 0.5f}, {26, 2}, {49, 3}};
    // Indices 15 to 25 are fixed at 1. The 0.7 served for SIXTEEN and TWENTY-SIX, the two ends of
    // that range, is therefore ignored, while TWENTY-SEVEN, index 26, takes its 2.
    for (int index = 15; index <= 25; ++index)
        expected[index] = 1;
    EXPECT_EQ(Applier::DifficultyFactor(), expected);
}

TEST_F(RemoteParameters, TheCameraSetupPicksAPresetOrLeavesTheCameraAlone) {
    const std::tuple<int, float, float> cases[] = {{0, 5, 60}, {1, 10, 70}, {2, 20, 80}, {3, 5, 60}};
    for (const auto& [setup, height, fov] : cases) {
        // Set before the rig is spawned, which picks its preset when it starts. Setups 0 and 3
        // have no preset, so the rig keeps its own height of 5 and view of 60.
        Parameters().CameraSetup.SetValueFromABTest(setup);
        const Ref<Object> rig =
            Spawn(R"({"position": [0, 5, 0], "HCameraFollower": {"m_baseFov": 60}, "CameraSetupPolytry": {
            "zoomedOutCameraInfo": {"Position": [0, 10, 0], "Rotation": [50, 0, 0], "Fov": 70},
            "zoomedOutTopDownCameraInfo": {"Position": [0, 20, 0], "Rotation": [80, 0, 0], "Fov": 80}}})");
        RunFrames();
        EXPECT_EQ(rig->LocalPosition().y, height) << setup;
        EXPECT_EQ(rig->GetComponent<HCameraFollower>()->BaseFov(), fov) << setup;
        rig->Destroy();
    }
}

TEST_F(RemoteParameters, CatalogueDefaultsReachOnlyTheirCallerAndGiveWayToRemoteValues) {
    EXPECT_TRUE(DVR::Bool("ENABLE_GDPR")->Value());
    EXPECT_THROW(DVR::Text("ENABLE_GDPR"), std::out_of_range);
    const auto test = DVR::Text("TEST");
    EXPECT_EQ(test->Value(), "7");
    // The default of 7 belongs to the variable handed out by the catalogue. It is not written to
    // the shared database, where another caller would find it.
    EXPECT_EQ(DaskoGames::Vireo::DynamicVariable<std::string>::TryGet("TEST"), std::nullopt);
    Store::DvrDatabase.Update({{"S_Test", "8"}});
    // The variable obtained earlier sees the new value, so it looks it up on reading and callers
    // may keep it.
    EXPECT_EQ(test->Value(), "8");

    // Renaming a parameter would silently cut it off from its remote variable.
    const auto parameters = GameParameterHelper::GetAllGameParameter(Parameters());
    // Names are looked up in upper case. The total has to change together with any parameter or
    // catalogue entry that is added or removed.
    EXPECT_EQ(std::ranges::count_if(parameters,
                                    [](const auto& p) { return DVR::Catalogue().Find(Strings::ToUpper(p.Name)); }),
              179);
}

TEST_F(RemoteParameters, AServedFormulaThatCannotBeEvaluatedGivesWayToTheShippedOne) {
    server.Serve({LiveOpsServer::Configuration(
        "h1", R"({"ZombieCoinFormula": "[level]*2", "RifleStunDurationFormula": "1 +* 2"})")});
    setenv("HOLDFAST_LIVEOPS_HOST", server.Address().c_str(), 1);
    BootGame();
    // The applier takes a formula as plain text, without evaluating it. Trouble shows only when
    // the level runs, which is why the test goes on to play.
    ASSERT_EQ(Parameters().ZombieCoinFormula.Value(), "[level]*2");
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    EXPECT_TRUE(RunUntil([] { return Shortcuts::Get<LevelLogic>()->SpawnedZombies > 0; }, 5));
    EXPECT_TRUE(Shortcuts::Get<PlayerController>()->CurrentWeapon());
    EXPECT_GT(Shortcuts::Get<PlayerController>()->PlayerMovement()->MaxSpeed, 0);
    // Being well formed is not enough: "[level]*2" also fails to evaluate here. One error per
    // formula is expected, the stun duration's first.
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("1 +* 2"), testing::HasSubstr("[level]*2")));
}

} // namespace
