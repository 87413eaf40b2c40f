/*
 * Checks the two measures that adapt the game to a player: segmentation, which picks a treatment
 * of ad and health settings, and dynamic difficulty, which picks a skill group. Both act when the
 * lobby is entered, on the level number and on counts in the save such as losses and watched
 * videos. They share the video count, so a judgement by one restarts it for the other. A test
 * changes the configuration texts first and then calls Place or StartAgain, because the rules are
 * read at creation. After that it moves through the game states with ReachLobby.
 */
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/game_parameters_manager.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/platform/preferences.h"
#include "remote_config/tuning/dynamic_difficulty.h"
#include "remote_config/tuning/player_measures.h"
#include "remote_config/tuning/player_segmentation.h"
#include "services/ads/ad_settings.h"
#include "support/level_test.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

class RemoteSegmentation : public LevelTest {
protected:
    /// Changes a piece of a shipped configuration text.
    static void Tune(GameParameter<std::string>& parameter, std::string_view from, std::string_view to) {
        // Spaces after colons are dropped so that the pieces searched for need not match the
        // shipped layout. The assertion matters because a replacement that finds nothing would
        // leave the text as it was, and the test would run on untuned rules.
        const std::string compact = Strings::Replace(parameter.Value(), ": ", ":");
        ASSERT_THAT(compact, HasSubstr(from));
        parameter.SetValueFromABTest(Strings::Replace(compact, from, to));
    }
    static void TuneSegments(std::string_view from, std::string_view to) {
        Tune(Shortcuts::GameParameters().PlayerSegmentationConfiguration, from, to);
    }
    static void TuneDifficulty(std::string_view from, std::string_view to) {
        Tune(Shortcuts::GameParameters().DynamicDifficultyConfiguration, from, to);
    }

    /// Renews the scene's tuning, which reads its rules only when it is created.
    void Place() {
        Shortcuts::Get<PlayerSegmentation>()->Owner().Destroy();
        // Lets the destroyed pair go before the new one is created. The frames after the creation
        // let the new one start and read its rules.
        RunFrames();
        const Ref<Object> tuning = Instantiate(Assets::Template("scene/remote_tuning"));
        segmentation = tuning->GetComponent<PlayerSegmentation>();
        difficulty = tuning->GetComponent<DynamicDifficulty>();
        RunFrames();
    }

    /// Keeps the two configurations over a real start, for a test of the order in which the lobby's listeners run.
    void StartAgain() {
        // Values set on the parameters alone would not outlast the boot, so they are handed over
        // as overrides. The components are new afterwards and both references must be fetched
        // again.
        GameParametersManager::AddOverride("DynamicDifficultyConfiguration",
                                           Parameters().DynamicDifficultyConfiguration.Value());
        GameParametersManager::AddOverride("PlayerSegmentationConfiguration",
                                           Parameters().PlayerSegmentationConfiguration.Value());
        Boot();
        segmentation = Shortcuts::Get<PlayerSegmentation>();
        difficulty = Shortcuts::Get<DynamicDifficulty>();
    }

    // Takes the level number as the player sees it, counted from 1. The index is set before the
    // lobby is entered, since the listeners judge the level on entry. Leaving through GAMEOVER
    // counts as a loss.
    void ReachLobby(int levelNumber, EGameState from = EGameState::VICTORY) {
        Enter(EGameState::INGAME);
        Enter(from);
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelNumber - 1);
        Enter(EGameState::LOBBY);
    }

    static GameSaveData& Save() { return Shortcuts::SaveData(); }

    Ref<PlayerSegmentation> segmentation;
    Ref<DynamicDifficulty> difficulty;
};

TEST_F(RemoteSegmentation, TheFirstFittingSegmentGivesItsTreatmentAtTheTenthLevelOnly) {
    // The first two treatments are all nines, so a wrong choice of segment would show at once. In
    // the third, " 1e2" reads as 100 and "+30" as 30, while "x" becomes 0 without spoiling the
    // fields after it.
    TuneSegments(R"("failsegmenttreatments":"1_90_0_90_0_8_0_12:1_90_0_90_0_8_0_12:1_90_0_90_0_8_0_12")",
                 R"("failsegmenttreatments":"9_9_9_9_9_9_9_9:9_9_9_9_9_9_9_9:0.75_ 1e2_+30_x_1_2_3_4")");
    int treatments = 0;
    PlayerSegmentation::OnPlayerSegmented.Add(this, [&] { ++treatments; });
    Place();
    Save().FailureRate = 3;

    ReachLobby(9);
    EXPECT_FALSE(segmentation->IsSegmentEnabled());
    ReachLobby(10);
    EXPECT_TRUE(segmentation->IsSegmentEnabled());
    const PlayerSegmentationTreatment& t = Save().SegmentationTreatment;
    EXPECT_EQ(std::tuple(t.ZombieHealthMultiplier, t.InterstitialCoolDown, t.RVCooldown, t.BubbleRvCoolDown),
              std::tuple(0.75f, 100.0f, 30, 0.0f));
    EXPECT_EQ(std::tuple(t.StarterPackVariant, t.StarterPackCoolDown, t.PremiumPackVariant, t.VipPopupCoolDown),
              std::tuple(1, 2, 3, 4));
    const AdSettings& ads = *Shortcuts::Get<AdSettings>();
    EXPECT_EQ(std::pair(ads.m_delayBetweenInterstitialAds, ads.RVCoolDownSeconds), std::pair(100.0f, 30));
    // Level 20 would be due by the spacing of ten, but the treatment is given only once.
    ReachLobby(20);
    EXPECT_EQ(treatments, 1);
}

TEST_F(RemoteSegmentation, RetentionCountsDatesAcrossTheEndOfAMonth) {
    Place();
    // From 27 February at 23:00 to the morning of 2 March is less than three full days, yet the
    // date changes three times: the 28th, the 1st and the 2nd.
    Save().FirstGameStartDateTime = DateTime::FromParts(2026, 2, 27, 23);
    ReachLobby(10); // On the morning of 2 March.
    EXPECT_EQ(Save().RetentionDay, 3);
}

TEST_F(RemoteSegmentation, BothMeasuresCountTheVideosSinceTheLastOfEither) {
    TuneSegments(R"("playerSegmentIterations":1)", R"("playerSegmentIterations":9)");
    TuneDifficulty(R"("segmentEnable":false)", R"("segmentEnable":true)");
    Place();
    // Segmentation judges at 10 and 20, calibration at 13 and 23. The five videos are counted at
    // 10, so 13 and 20 find none new, and 23 finds 7 - 5 = 2.
    const std::tuple<int, int, int> steps[] = {{10, 5, 5}, {13, 5, 0}, {20, 5, 0}, {23, 7, 2}};
    for (const auto& [level, lifetime, measured] : steps) {
        Preferences::SetInt(kLifetimeRewardedVideosKey, lifetime);
        ReachLobby(level);
        EXPECT_EQ(Save().RVWatched, measured) << level;
    }
    RestartGame();
    MeasureRewardedVideos();
    // The mark of what has been counted outlasts a restart; otherwise the lifetime total of 7
    // would be counted again.
    EXPECT_EQ(Save().RVWatched, 0);
}

TEST_F(RemoteSegmentation, ALevelThatHasCalibratedIsNotSegmented) {
    TuneDifficulty(R"("segmentEnable":false)", R"("segmentEnable":true)");
    // Moves calibration onto level 10, where segmentation is due as well. The long duration set
    // next keeps level 20 free of calibration, so segmentation can take its turn there.
    TuneDifficulty(R"("segmentFirstLevel":13)", R"("segmentFirstLevel":10)");
    TuneDifficulty(R"("segmentDuration":10)", R"("segmentDuration":100)");
    StartAgain();
    Preferences::SetInt(kLifetimeRewardedVideosKey, 5);
    ReachLobby(10);
    EXPECT_EQ(difficulty->GetCurrentDifficultyGroupIndex(), 3) << "The videos were the calibration's to count";
    EXPECT_FALSE(segmentation->IsSegmentEnabled());
    ReachLobby(20);
    EXPECT_TRUE(segmentation->IsSegmentEnabled());
}

TEST_F(RemoteSegmentation, AnArenaOnOfferPutsOffNoJudgementButTheReturnFromARunDoes) {
    // Puts segmentation on level 18, which like calibration's 13 is a bonus level, so both
    // measures meet an arena on offer.
    TuneSegments(R"("playerSegmentFrequency":10)", R"("playerSegmentFrequency":18)");
    TuneDifficulty(R"("segmentEnable":false)", R"("segmentEnable":true)");
    StartAgain();
    Set(Parameters().EnableBonusLevel, true);
    // The return from a run comes first because it must leave no trace: the last calibration is
    // still 0. The same levels are then judged in the second pass.
    for (const bool fromRun : {true, false}) {
        Shortcuts::Get<InfiniteMode>()->SetIsInInfiniteMode(fromRun);
        for (const int level : {13, 18}) {
            ReachLobby(level);
            ASSERT_TRUE(Logic().IsLevelBonus(level - 1));
        }
        EXPECT_EQ(Save().LastCalibrationLevel, fromRun ? 0 : 13);
        EXPECT_EQ(segmentation->IsSegmentEnabled(), !fromRun);
    }
}

TEST_F(RemoteSegmentation, UnusableRulesSwitchBothOffButTheCountsGoOn) {
    // Cuts a treatment down to two of its eight fields, which makes the group incomplete and the
    // whole segmentation unusable.
    TuneSegments(":1_90_0_90_0_8_0_12\"", ":1_90\"");
    Shortcuts::GameParameters().DynamicDifficultyConfiguration.SetValueFromABTest(std::string());
    Shortcuts::GameParameters().SpecialBubbleGroups.SetValueFromABTest(std::string("1_x"));
    Place();
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("DynamicDifficultyConfiguration"), HasSubstr("no complete HIGH group"),
                            HasSubstr("Bubble Groups Parsing Error!")));
    EXPECT_THAT(TakeWarnings(), Contains("Disabling Dynamic Difficulty..."));

    Save().Playtime = 0;
    RunSeconds(3.5);
    Time::SetScale(0);
    RunSeconds(3);
    Time::SetScale(1);
    // Of the first 3.5 seconds only whole ones are counted, and the 3 seconds at time scale 0 add
    // nothing.
    EXPECT_EQ(Save().Playtime, 3);
    ReachLobby(10, EGameState::GAMEOVER);
    EXPECT_FALSE(segmentation->IsSegmentEnabled());
    // The loss is still recorded with both measures off.
    EXPECT_EQ(Save().FailureRate, 1);
}

TEST_F(RemoteSegmentation, CalibrationPicksTheGroupOfTheLossesAndVideosOncePerLevel) {
    TuneDifficulty(R"("segmentEnable":false)", R"("segmentEnable":true)");
    Place();
    Preferences::SetInt(kLifetimeRewardedVideosKey, 5);
    ReachLobby(12, EGameState::GAMEOVER);
    ReachLobby(12, EGameState::GAMEOVER);
    EXPECT_EQ(difficulty->GetDifficultyFactor(), 1.0f);
    ReachLobby(13);
    // Two losses and five videos lead to group 6 with a factor of 0.7. Before level 13 the factor
    // stays at 1, and calibrating sets the count of losses back to 0.
    EXPECT_EQ(difficulty->GetCurrentDifficultyGroupIndex(), 6);
    EXPECT_EQ(difficulty->GetDifficultyFactor(), 0.7f);
    EXPECT_EQ(Save().FailureRate, 0);
    EXPECT_FALSE(difficulty->IsSpecialBubbleDue(16));

    // Returning to level 13 must not calibrate again, so the factor holds. The loss is kept for
    // level 23, where one loss and no new videos give group 4.
    ReachLobby(13, EGameState::GAMEOVER);
    EXPECT_EQ(difficulty->GetDifficultyFactor(), 0.7f);
    ReachLobby(23);
    EXPECT_EQ(difficulty->GetCurrentDifficultyGroupIndex(), 4);
    EXPECT_TRUE(difficulty->IsSpecialBubbleDue(16));
    EXPECT_FALSE(difficulty->IsSpecialBubbleDue(17));
}

TEST_F(RemoteSegmentation, APlayerInNoGroupEndsDynamicDifficulty) {
    // Calibration is switched on without any groups, so its first judgement, at level 2, finds
    // none and turns the measure off.
    Shortcuts::GameParameters().DynamicDifficultyConfiguration.SetValueFromABTest(
        std::string(R"({"segmentEnable": true, "segmentFirstLevel": 2})"));
    Place();
    ReachLobby(2);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("NO MATCHING SKILL GROUP FOUND")));
    EXPECT_FALSE(difficulty->IsSegmentEnabled());
}

TEST(RemoteCalibration, FollowsTheFirstLevelAndTheSpacing) {
    // The spacing normally counts from the first level: 5 gives 15 and 25. With a first level of 3
    // there is one more at 7, and the spacing counts from there: 17, 27. A duration of 0 leaves
    // the first level alone and must not be divided by. The last row would overflow an int if the
    // first level were subtracted from the current one.
    const std::tuple<int, int, std::vector<int>> cases[] = {
        {13, 10, {13, 23}}, {5, 10, {5, 15, 25}}, {3, 10, {3, 7, 17, 27}}, {4, 0, {4}}, {INT_MIN, INT_MAX, {}}};
    for (const auto& [first, duration, expected] : cases) {
        const SegmentationRules rules{true, first, duration, {}};
        std::vector<int> levels;
        for (int level = 1; level <= 30; ++level)
            if (rules.CalibratesAt(level))
                levels.push_back(level);
        EXPECT_EQ(levels, expected) << first << ", " << duration;
    }
}

} // namespace
