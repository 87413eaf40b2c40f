#include "world/level/spawn_schedule.h"

#include "support/engine_test.h"
#include "world/level/zombie_game_level_polytry.h"
#include "world/level/zombie_spawner.h"

using enum EZombieType;
using testing::ElementsAre;

namespace {

TEST(WaveString, GivesCountsGatesPausesAndWindows) {
    ZombieGameLevelPolytry level;
    level.ParseWaveString("20-sw_5:fst_4:kam_25:nor_4:kam_AB_7_x-sw_30-sw_2:fat_3:new_B");

    EXPECT_EQ(level.totalWavesInLevel, 2);
    EXPECT_THAT(level.zombiesInWaves, ElementsAre(38, 5));
    EXPECT_THAT(level.m_waveGates, ElementsAre("AB", "B"));
    EXPECT_THAT(level.m_waveDelay, ElementsAre(7));
    EXPECT_THAT(level.m_waveSpawningWindow, ElementsAre(20, 30));
    EXPECT_THAT(level.m_zombieWaves[0].SpawnPriority, ElementsAre(FAST, KAMIKAZE, NORMAL));
    EXPECT_EQ(level.m_zombieWaves[0].ZombieSpawnInfos[static_cast<int>(KAMIKAZE)].Amount, 8);
    EXPECT_THAT(level.m_zombieWaves[1].SpawnPriority, ElementsAre(FAT));
}

TEST(WaveString, RefusesCountsThatCannotBePlayed) {
    for (const char* text : {"nor_A", "x:nor_A", "-3:nor_A", "2000000000:nor_A", "99999999999:nor_A",
                             "60000:nor_A_1_60000:nor_A", "5:nor_A_99999999999_5:nor_A"}) {
        ZombieGameLevelPolytry level;
        EXPECT_THROW(level.ParseWaveString(text), std::invalid_argument) << text;
    }
}

class Schedule : public EngineTest {
protected:
    void MakeSpawners(int count) {
        m_spawners.clear();
        for (int i = 0; i < count; ++i) {
            const Ref<Object> object = Object::Create(std::string(1, static_cast<char>('A' + i)));
            object->SetActive(false);
            m_spawners.push_back(object->AddComponent<ZombieSpawner>());
        }
    }

    void Follow(std::unique_ptr<SpawnSchedule> schedule) {
        m_schedule = std::move(schedule);
        m_schedule->OnZombieDue.Add(this, [this](const Ref<ZombieSpawner>& spawner, EZombieType, int wave) {
            m_gates += spawner ? spawner->Owner().Name() : "-";
            m_waves.push_back(wave);
        });
        m_gates.clear();
        m_waves.clear();
    }

    void FollowWaves(std::string_view text) {
        ZombieGameLevelPolytry level;
        level.ParseWaveString(text);
        std::vector<std::vector<EZombieType>> queues;
        for (const int count : level.zombiesInWaves)
            queues.emplace_back(count, NORMAL);
        Follow(std::make_unique<WaveSchedule>(level, queues, m_spawners));
    }

    void FollowList(int zombies, float seconds) {
        Follow(std::make_unique<FixedListSchedule>(std::vector(zombies, NORMAL), seconds, m_spawners));
    }

    /// The gates used so far, a letter for each zombie and "-" for one without a spawner.
    const std::string& Run(float seconds) {
        for (int step = 0; step < Math::RoundToInt(seconds * 100); ++step)
            m_schedule->Advance(0.01f);
        return m_gates;
    }

    SpawnSchedule::Spawners m_spawners;
    std::unique_ptr<SpawnSchedule> m_schedule;
    std::string m_gates;
    std::vector<int> m_waves;
};

TEST_F(Schedule, WavesTakeTheirGatesInTurnWithAPauseBetween) {
    MakeSpawners(2);
    FollowWaves("3:nor_AB_7_2:nor_B");
    EXPECT_EQ(Run(0.55f), "AB");
    EXPECT_EQ(Run(7.3f), "ABA");
    EXPECT_EQ(Run(0.5f), "ABABB");
    EXPECT_THAT(m_waves, ElementsAre(1, 1, 1, 2, 2));
}

TEST_F(Schedule, AWindowSpreadsItsWave) {
    MakeSpawners(1);
    FollowWaves("20-sw_10:nor_Z");
    EXPECT_EQ(Run(11).size(), 5);
}

TEST_F(Schedule, OddWaveStringsStillComeToAnEnd) {
    const std::pair<const char*, const char*> cases[] = {
        {"1:nor_A_1_B_1_2:nor_B", "ABB"}, // An empty wave in the middle,
        {"A_1_2:nor_B", "BB"},            // and at the start.
        {"2:nor_D", "AA"},                // No such gate.
        {"2:nor_?", "AA"},                // No letter.
        {"1:nor_B_1:nor_A", "BA"},        // No pause.
        {"1-sw_1:nor_B_1_1:nor_B", "BB"}, // Too few windows.
        {"0-sw_2:nor_B", "BB"},
    };
    MakeSpawners(2);
    for (const auto& [text, gates] : cases) {
        FollowWaves(text);
        EXPECT_EQ(Run(10), gates) << text;
    }
}

TEST_F(Schedule, ALongFrameReleasesSeveralOfAFixedList) {
    MakeSpawners(1);
    FollowList(8, 2);
    m_schedule->Advance(1);
    EXPECT_EQ(m_gates, "AAA");
}

TEST_F(Schedule, ALoneSpawnerKeepsASmallQuota) {
    MakeSpawners(1);
    FollowList(3, 1);
    EXPECT_EQ(Run(2), "AAA");
}

TEST_F(Schedule, NoGateGetsAHandfulOfAFixedList) {
    for (int seed = 0; seed < 30; ++seed) {
        Random::Seed(seed);
        MakeSpawners(3);
        const SpawnSchedule::Spawners gateLetters = m_spawners;
        FollowList(30, 1);
        EXPECT_EQ(m_spawners, gateLetters);
        ASSERT_EQ(Run(2).size(), 30);
        for (const char gate : {'A', 'B', 'C'})
            EXPECT_THAT(std::ranges::count(m_gates, gate), testing::AnyOf(0, testing::Ge(5))) << m_gates;
        EXPECT_EQ(m_gates.find('-'), std::string::npos);
    }
}

TEST_F(Schedule, ARemovedSpawnersZombiesGoElsewhereUnlessOneIsLeft) {
    for (const int count : {3, 2}) {
        MakeSpawners(count);
        FollowList(300, 1);
        const Ref<ZombieSpawner> leaving = m_spawners.front();
        m_schedule->RemoveSpawner(leaving);
        EXPECT_EQ(Run(2).find(leaving->Owner().Name()), std::string::npos);
        EXPECT_EQ(m_gates.find('-') != std::string::npos, count == 2);
    }
}

} // namespace
