#include "world/level/level_logic.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/level_settings.h"
#include "core/levels/q_level_manager.h"
#include "core/time/pause_manager.h"
#include "economy/skins/player_skin.h"
#include "engine/math/random.h"
#include "services/ads/ad_settings.h"
#include "services/analytics/analytic_manager.h"
#include "support/level_test.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/level/last_kill_handler.h"
#include "world/level/start_level_trigger.h"
#include "world/level/wave_based_level_progress_bar.h"
#include "world/level/zombie_game_level_polytry.h"
#include "world/level/zombie_spawner.h"

using enum EGameState;
using enum EZombieType;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// Notes the analytics events whose names start with "Level".
class LevelEvents : public Referable, public IAnalyticsHandler {
public:
    LevelEvents() { Shortcuts::Get<AnalyticManager>()->RegisterAnalyticsHandler(this); }
    ~LevelEvents() override { Shortcuts::Get<AnalyticManager>()->UnregisterAnalyticsHandler(this); }

    std::vector<std::string> Take() { return std::exchange(m_names, {}); }

private:
    void TrackDesignEvent(const std::string& name) override {
        if (name.starts_with("Levels:") || name.starts_with("Level_"))
            m_names.push_back(name);
    }
    void TrackDesignEvent(const std::string& name, float) override { TrackDesignEvent(name); }
    void TrackAttributionEvent(const std::string& name) override { TrackDesignEvent(name); }
    void TrackProgressionEvent(AnalyticManager::ProgressionStatus status, const std::string& name) override {
        m_names.push_back(fmt::format("{} {}", EnumName(status), name));
    }
    void TrackIAPEvent(const std::string&, const std::string&, double) override {}
    void TrackResourceEvent(AnalyticManager::ResourceEventFlowType, const std::string&, float, const std::string&,
                            const std::string&) override {}

    std::vector<std::string> m_names;
};

class LevelFlow : public LevelTest {
protected:
    static QLevelManager& Levels() { return Shortcuts::LevelManager(); }

    void Win() {
        KillUpTo(Logic().TotalZombies);
        RunFrames(2);
        ASSERT_EQ(State(), VICTORY);
    }
    /// What the level flow pays on entering the lobby, as coins and gems.
    Vec2 Payment() {
        const Vec2 before(Coins(), Gems());
        Enter(LOBBY);
        return Vec2(Coins(), Gems()) - before;
    }
};

TEST_F(LevelFlow, TheLastKillWinsAndTheLobbyPaysTheLevelsRow) {
    StartLevel(0);
    KillUpTo(14);
    RunSeconds(1);
    EXPECT_EQ(State(), INGAME);
    Win();
    EXPECT_EQ(Levels().CurrentLevelIndex(), 1);
    EXPECT_EQ(Payment(), Vec2(15, 2));
    EXPECT_EQ(Levels().CurrentLevel(), Levels().GetLevelForIndex(1));
}

TEST_F(LevelFlow, ALostLevelPaysByItsCompletionAndNoGems) {
    StartLevel(1);
    KillUpTo(11);
    Enter(GAMEOVER);
    const int reward = Logic().CurrentLevelEconomyData()->goldReward;
    EXPECT_EQ(Payment(), Vec2(static_cast<int>(0.5 * reward * 0.75 + 10), 0));
    EXPECT_EQ(Levels().CurrentLevelIndex(), 1);
}

TEST_F(LevelFlow, ADefeatJustBeforeTheEndPaysNoMoreThanTheVictory) {
    Set(Parameters().CoinsLoseRatio, 1.6f);
    StartLevel(1);
    KillUpTo(21);
    Enter(GAMEOVER);
    const int reward = Logic().CurrentLevelEconomyData()->goldReward;
    EXPECT_EQ(Payment(), Vec2(reward, 0));
}

TEST_F(LevelFlow, TheSkinsBonusCountsOnceForALevelsRow) {
    Set(Parameters().PirateSkinCoinMultiplier, 1.2f);
    Shortcuts::Get<PlayerSkin>()->ApplySkin(EPlayerSkinType::PIRATE);
    StartLevel(0);
    Win();
    EXPECT_EQ(Payment(), Vec2(18, 2));
}

TEST_F(LevelFlow, ALevelWithoutARowPaysItsKills) {
    StartWaves("3:nor_A");
    Win();
    ASSERT_GT(Logic().CoinEarnedThisLevel, 0);
    EXPECT_EQ(Payment().x, Logic().CoinEarnedThisLevel);
}

TEST_F(LevelFlow, GemsStopWithTheLevelThatComesNext) {
    Set(Parameters().RemoveGemLevelRewards, 2);
    StartLevel(0);
    EXPECT_TRUE(LevelLogic::PaysLevelGems());
    Win();
    EXPECT_EQ(Payment(), Vec2(15, 0));
}

TEST_F(LevelFlow, AReviveResumesThePlanOnce) {
    StartWaves("8:nor_A");
    KillUpTo(3);
    Enter(GAMEOVER);
    RunSeconds(2);
    EXPECT_EQ(Logic().SpawnedZombies, 3);
    EXPECT_TRUE(Logic().CanRevive());

    Enter(INGAME);
    EXPECT_FALSE(Logic().CanRevive());
    EXPECT_EQ(KillUpTo(8).size(), 5);
    Win();
    Enter(LOBBY);
    Enter(INGAME);
    EXPECT_TRUE(Logic().CanRevive());
}

TEST_F(LevelFlow, ALevelClearedWhileThePlayerLayDeadIsWonOnTheRevive) {
    StartWaves("1:nor_A");
    RunSeconds(0.5);
    Player().Die(NORMAL, 1);
    KillUpTo(1);
    RunSeconds(1);
    ASSERT_EQ(State(), GAMEOVER);

    Enter(INGAME);
    Player().Revive();
    RunFrames(2);
    EXPECT_EQ(State(), VICTORY);
}

TEST_F(LevelFlow, ZombiesWithoutASpawnerAreWrittenOffAndTheLevelEnds) {
    StartCustomLevel(R"({"$type": "ZombieGameLevel", "ZombieSpawnTime": 3,
                         "ZombieSpawnInfos": [{"Amount": 3, "SpawnProbability": 1}]})");
    KillUpTo(1);
    for (const Ref<ZombieSpawner>& spawner : std::vector(Logic().ActiveSpawners()))
        spawner->Owner().SetActive(false);
    EXPECT_TRUE(RunUntil([] { return State() == VICTORY; }, 3));
    EXPECT_THAT(TakeErrors(), Contains("Zombie spawn impossible, spawner pool is empty").Times(2));
}

TEST_F(LevelFlow, WavesReportTheirEndAndShareTheProgressEqually) {
    std::vector<int> ended;
    LevelLogic::OnWaveEnded.Add(this, [&ended](int wave) { ended.push_back(wave); });
    StartWaves("1:fst_1:nor_A_1_4:nor_B_1_6:nor_1:bos_A");
    EXPECT_EQ(Logic().BossInLevel, 1);

    EXPECT_THAT(KillUpTo(3), ElementsAre(FAST, NORMAL, NORMAL));
    EXPECT_THAT(ended, ElementsAre(1));
    EXPECT_NEAR(Levels().CurrentLevel()->GetCompletionPercent(), 1 / 3.0 + 0.25 / 3, 1e-5);
    Win();
    EXPECT_THAT(ended, ElementsAre(1, 2, 3));
    EXPECT_EQ(Levels().CurrentLevel()->GetCompletionPercent(), 1);
}

TEST_F(LevelFlow, TheProgressBarMarksTwoOrThreeWavesAndLightsThoseThatAreDone) {
    // A letter for each marker: "o" when it shows, "x" when it is also lit.
    const auto markers = [this] {
        RunFrames(2);
        const Object& bar = Scenes::FindFirst<WaveBasedLevelProgressBar>()->Owner();
        std::string shown;
        for (const char* name : {"Wave1", "Wave2", "Wave3"}) {
            const Ref<Object> marker = bar.FindDescendant(name);
            shown += marker->Find("Done")->IsActive() ? 'x' : marker->IsActive() ? 'o' : '-';
        }
        return shown;
    };
    StartWaves("2:nor_A_0_4:nor_A_0_2:nor_A");
    KillUpTo(2);
    EXPECT_EQ(markers(), "x-o");
    Enter(LOBBY);
    StartWaves("2:nor_A_0_2:nor_A");
    EXPECT_EQ(markers(), "-o-");
    Enter(LOBBY);
    StartWaves("1:nor_A_0_1:nor_A_0_1:nor_A_0_1:nor_A");
    EXPECT_EQ(markers(), "---");
}

TEST_F(LevelFlow, WithoutARemoteWaveStringTheLevelsOwnCounts) {
    StartCustomLevel(R"({"$type": "ZombieGameLevelPolytry", "zombieWaveDefaultValue": "2:nor_A"})", 1);
    EXPECT_EQ(Logic().TotalZombies, 2);
}

TEST_F(LevelFlow, AProceduralLevelSpendsItsPointsTheSameWayEachTime) {
    Set(Parameters().FastZombiePoints, 0);
    std::vector<std::vector<EZombieType>> attempts;
    for (const int seed : {1, 2}) {
        Random::Seed(seed);
        StartCustomLevel(R"({"$type": "ZombieGameLevel", "ZombieSpawnTime": 1, "IsProcedural": true, "Points": 40,
                             "ZombiesWeights": {"m_data": ["NORMAL", "FAT", "FAST"], "m_weights": [1, 1, 1]}})");
        std::vector<EZombieType>& types = attempts.emplace_back(KillUpTo(Logic().TotalZombies));
        std::ranges::sort(types);
        EXPECT_EQ(std::ranges::count(types, NORMAL) + 3 * std::ranges::count(types, FAT), 40);
        EXPECT_THAT(types, Each(testing::Ne(FAST)));
        Enter(LOBBY);
    }
    EXPECT_EQ(attempts[0], attempts[1]);
}

TEST_F(LevelFlow, TreasureZombiesReplaceNormalOnesAndThenRest) {
    const auto play = [this] {
        StartWaves("1:fst_2:nor_A_0_1:nor_A");
        const std::vector<EZombieType> types = KillUpTo(4);
        Enter(LOBBY);
        return types;
    };
    Set(Parameters().GoldZombieSpawnChance, 1);
    Set(Parameters().GemZombieSpawnChance, 1);
    Calendar::Advance(TimeSpan::FromHours(1));
    EXPECT_THAT(play(), ElementsAre(FAST, GOLD, NORMAL, NORMAL));
    EXPECT_THAT(play(), ElementsAre(FAST, GEM, NORMAL, GEM));
    EXPECT_THAT(play(), ElementsAre(FAST, NORMAL, NORMAL, NORMAL));
}

TEST_F(LevelFlow, TheArenaComesAtItsFrequencyButNeverOnABossLevel) {
    Set(Parameters().ArenaNewPlacement, true);
    const auto bonusLevels = [](int first, int frequency) {
        Set(Parameters().ArenaFirstLevel, first);
        Set(Parameters().ArenaFrequency, frequency);
        std::vector<int> indices;
        for (int index = 0; index < 30; ++index) {
            if (Logic().IsLevelBonus(index))
                indices.push_back(index);
        }
        return indices;
    };
    EXPECT_THAT(bonusLevels(10, 10), ElementsAre(10, 20));
    EXPECT_THAT(bonusLevels(3, -8), ElementsAre(3, 11, 27));
    EXPECT_THAT(bonusLevels(3, 0), ElementsAre(3));
}

TEST_F(LevelFlow, AnAlternateRunPlansAndPaysNothing) {
    StartLevel(0);
    Win();
    Enter(LOBBY);
    Logic().ForceSetLevelBonus(true);
    Enter(INGAME);
    RunSeconds(2);
    EXPECT_TRUE(Zombies().empty());
    EXPECT_EQ(Payment(), Vec2(0));
}

TEST_F(LevelFlow, TheStartZoneFillsAndDrainsAndStartsTheRegularLevel) {
    const Vec3 outside = Player().Position();
    const Vec3 zone = Scenes::FindFirst<StartLevelTrigger>()->Position();
    Logic().ForceSetLevelBonus(true);
    for (const auto& [place, seconds] : {std::pair{zone, 0.6}, {outside, 0.3}, {zone, 0.6}}) {
        Player().Owner().SetPosition(place);
        RunSeconds(seconds);
        ASSERT_EQ(State(), LOBBY);
    }
    RunSeconds(0.2);
    EXPECT_EQ(State(), INGAME);
    EXPECT_EQ(Logic().TotalZombies, 15);
}

TEST_F(LevelFlow, InterstitialsComeFurtherApartByLevel) {
    Set(Parameters().EnableEvolutiveInterstitials, true);
    Set(Parameters().EvolutiveInterstitialLevels, {10, 15, 20, 25});
    Set(Parameters().EvolutiveInterstitialInterval, {30, 60, 90, 120});
    for (const auto& [index, seconds] : {std::pair{3, 30}, {10, 60}, {41, 120}}) {
        StartLevel(index);
        EXPECT_EQ(Shortcuts::Get<AdSettings>()->m_delayBetweenInterstitialAds, seconds) << index;
        Enter(LOBBY);
    }
}

TEST_F(LevelFlow, TriesAreCountedAndReported) {
    LevelEvents events;
    StartLevel(5);
    EXPECT_THAT(events.Take(), ElementsAre("Levels:Reached:6", "Levels:Started:6", "Start Level_6"));
    Enter(GAMEOVER);
    Enter(LOBBY);
    Enter(INGAME);
    EXPECT_THAT(events.Take(), ElementsAre("Levels:Failed:6", "Fail Level_6", "Levels:Started:6", "Start Level_6"));
    EXPECT_EQ(Levels().LevelTryAmount(), 2);
    Enter(VICTORY);
    EXPECT_THAT(events.Take(),
                ElementsAre("Levels:Duration:6", "Levels:Attempts:6", "Complete Level_6", "Level_achieved_5"));
    EXPECT_EQ(Levels().LevelTryAmount(), 0);

    Enter(LOBBY);
    Levels().SetDisabled(true);
    Enter(INGAME);
    Enter(VICTORY);
    EXPECT_EQ(Levels().CurrentLevelIndex(), 6);
}

using LevelAssets = GameTest;

TEST_F(LevelAssets, TheListLoopsPastItsEnd) {
    const QLevelManager& levels = Shortcuts::LevelManager();
    LevelSettings& settings = *Shortcuts::Get<LevelSettings>();
    settings.LevelList->Levels.resize(10);
    settings.LoopLevelIndex = 4;
    for (const auto& [index, position] : {std::pair{9, 9}, {10, 4}, {15, 9}, {16, 4}, {-1, 0}})
        EXPECT_EQ(levels.GetLevelForIndex(index), settings.LevelList->Levels[position]) << index;

    settings.LoopLevelIndex = 10;
    EXPECT_TRUE(levels.GetLevelForIndex(12));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Fix your data")));
}

TEST_F(LevelAssets, EveryWaveStringPlansAllThatItCountsAndEachWorldEndsOnABoss) {
    const auto& levels = Shortcuts::Get<LevelSettings>()->LevelList->Levels;
    for (std::size_t index = 0; index < levels.size(); ++index) {
        SCOPED_TRACE(levels[index]->AssetName());
        EXPECT_EQ(levels[index]->HasTag("Boss"), index % 10 == 9);
        auto* level = dynamic_cast<ZombieGameLevelPolytry*>(levels[index].Get());
        if (!level)
            continue;
        level->ParseZombieWaves();
        ASSERT_EQ(level->m_waveGates.size(), level->totalWavesInLevel);
        for (int wave = 0; wave < level->totalWavesInLevel; ++wave) {
            int planned = 0;
            for (const ZombieSpawnInfo& info : level->m_zombieWaves[wave].ZombieSpawnInfos)
                planned += info.Amount;
            EXPECT_GT(planned, 0);
            EXPECT_EQ(planned, level->zombiesInWaves[wave]);
        }
    }
}

TEST_F(LevelFlow, AStartZoneThatComesBackUnderThePlayerWaitsForHimToLeaveAndReturn) {
    const Vec3 zone = Scenes::FindFirst<StartLevelTrigger>()->Position();
    StartLevel(0);
    RunSeconds(1);
    Player().Owner().SetPosition(zone);
    Enter(VICTORY);
    Enter(LOBBY);
    Shortcuts::Get<PauseManager>()->AddPauseToken(this);
    RunSeconds(1);
    EXPECT_EQ(Scenes::FindFirst<StartLevelTrigger>()->Owner().LocalScale().x, 1) << "its sign has grown in the pause";
    Shortcuts::Get<PauseManager>()->RemovePauseToken(this);
    RunSeconds(3);
    ASSERT_EQ(State(), LOBBY);

    Player().Owner().SetPosition(zone + Vec3(-3, 0, 0));
    RunSeconds(0.2);
    Player().Owner().SetPosition(zone);
    RunSeconds(1.2);
    EXPECT_EQ(State(), INGAME);
}

TEST_F(LevelFlow, QuittingOnTheVictoryScreenPaysTheLevelOnce) {
    const float coins = Coins();
    const float gems = Gems();
    StartLevel(5);
    const LevelEconomyData pay = Logic().CurrentLevelEconomyData().value();
    Enter(VICTORY);
    Engine::Get().NotifyPause(true);
    Engine::Get().NotifyPause(false);
    EXPECT_EQ(Coins(), coins) << "the lobby will pay";
    for (int start = 0; start < 2; ++start) {
        Boot();
        EXPECT_EQ(Coins(), coins + pay.goldReward);
        EXPECT_EQ(Gems(), gems + pay.gemReward);
    }
}

TEST_F(LevelFlow, ACloseUpThatIsCutShortFreesTheScreenAndThePlayer) {
    StartWaves("1:nor_A");
    ASSERT_TRUE(RunUntil([] { return !Zombies().empty(); }));
    Zombies().front()->ZombieObject->SetPosition(Player().Position() + Vec3(0, 0, 3));
    RunSeconds(0.1);
    Player().OnEnemyWillDie(*Zombies().front());
    ASSERT_TRUE(RunUntil([] { return Player().PreventMove.HasToken(); }, 2));
    ASSERT_TRUE(Shortcuts::Get<InputBlocker>()->IsInputBlocked());
    Scenes::FindFirst<LastKillHandler>()->StopAllRoutines();
    EXPECT_FALSE(Shortcuts::Get<InputBlocker>()->IsInputBlocked());
    EXPECT_FALSE(Player().PreventMove.HasToken());
}

} // namespace
