#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "economy/upgrades/money_fx.h"
#include "engine/base/time.h"
#include "engine/particles/particle_system.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "screens/screen_test.h"
#include "world/base/section.h"
#include "world/base/section_unlocker.h"
#include "world/worlds/world_definition.h"
#include "world/worlds/world_manager.h"

namespace {

class Stations : public ScreenTest {
protected:
    Stations() { RunSeconds(0.6); }

    static Ref<Object> Station(const std::string& id) {
        return Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner().FindDescendant("Station_" + id);
    }
    static MoneyFX& Stream() { return *Player().MoneyFX(); }
    static int Paid(const std::string& id) { return Section::Find(id)->CoinSpent; }
    static void SetCoins(float coins) {
        Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), Coins());
        Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), coins);
    }

    /// As a walk would, so that the triggers see him leave and arrive.
    static void StandAt(Vec3 position) { Player().Owner().SetPosition(position); }
    static void StandOn(const std::string& id) { StandAt(Station(id)->Position()); }

    /// Leaves 12 coins, all that the player had, on their way to Z1-3.
    void LaunchCoins() {
        SetCoins(12);
        StandOn("Z1-3");
        ASSERT_TRUE(RunUntil([] { return Coins() == 0; }, 1));
        ASSERT_GT(Stream().CurrentSpawnedValue(), 0);
    }

    void ReloadWorld() {
        WorldManager& worlds = *Shortcuts::Get<WorldManager>();
        worlds.SwitchToNewWorld(worlds.CurrentWorldDefinition());
        RunSeconds(1);
    }
};

TEST_F(Stations, TakeWhatThePlayerHasAndNeverMoreThanThePrice) {
    LaunchCoins();
    // Well inside a coin's life: they are booked by landing, not by dying.
    RunSeconds(0.9);
    EXPECT_EQ(Paid("Z1-3"), 12);
    EXPECT_TRUE(Shows("18"));

    SetCoins(1000);
    RunSeconds(2);
    EXPECT_EQ(Coins(), 982);
    EXPECT_TRUE(Section::Find("Z1-3")->Unlocked);
    EXPECT_FALSE(Station("Z1-3")->IsActive());
}

TEST_F(Stations, ThePaymentGathersSpeedAndStartsSlowAgainOnTheNextVisit) {
    Section::Find("Z1-3")->SetCost(100000);
    SetCoins(100000);
    const auto paidIn = [this](double seconds) {
        const float before = Coins();
        RunSeconds(seconds);
        return before - Coins();
    };
    StandOn("Z1-3");
    RunSeconds(0.5);
    const float first = paidIn(0.1);
    EXPECT_GT(paidIn(0.1), first * 2);
    StandAt(Vec3(0));
    RunSeconds(0.1);
    StandOn("Z1-3");
    RunSeconds(0.5);
    EXPECT_NEAR(paidIn(0.1), first, first * 0.6);
}

TEST_F(Stations, CostAPlayerNothingWhoOnlyRunsAcross) {
    const Vec3 pad = Station("Z1-2")->Position();
    SetCoins(100);
    for (const bool isFighting : {false, true}) {
        if (isFighting)
            StartLevel(0);
        StandAt(pad - Vec3(0, 0, 2));
        Player().GetComponent<PlayerMovement>()->MoveTo(pad + Vec3(0, 0, 2));
        RunSeconds(2);
        ASSERT_GT(Player().Position().z, pad.z + 1.5f);
        EXPECT_EQ(Coins(), 100) << isFighting;
    }
    StandAt(pad);
    RunSeconds(0.4);
    EXPECT_EQ(Coins(), 100);
    RunSeconds(1);
    EXPECT_EQ(Coins(), 85);
}

TEST_F(Stations, AThumbThatRestsOrPushesThePlayerAgainstTheWallPays) {
    Section::Find("Z1-2")->SetCost(100000);
    const Vec2 thumb = Vec2(Screen::Size()) * Vec2(0.5f, 0.6f);
    for (const float push : {0, -200}) {
        StandOn("Z1-2");
        Input::PressFinger(0, thumb);
        RunFrames(2);
        Input::MoveFinger(0, thumb + Vec2(push, 0));
        RunSeconds(0.5);
        SetCoins(100);
        RunSeconds(0.5);
        EXPECT_LT(Coins(), 100) << push;
        Input::ReleaseFinger(0, thumb);
        RunFrames();
    }
}

TEST_F(Stations, AHiddenOneTakesNothing) {
    SetCoins(100);
    Section::Find("Z1-2")->SetHidden(true);
    StandOn("Z1-2");
    RunSeconds(1);
    EXPECT_EQ(Coins(), 100);
    EXPECT_FALSE(Shows("15"));

    Section::Find("Z1-2")->SetHidden(false);
    RunSeconds(1);
    EXPECT_EQ(Coins(), 100);
    StandAt(Vec3(0));
    RunSeconds(0.1);
    StandOn("Z1-2");
    RunSeconds(2);
    EXPECT_EQ(Coins(), 85);
}

TEST_F(Stations, CoinsWhoseParticlesDieStillArrive) {
    LaunchCoins();
    Stream().GetComponent<ParticleSystem>()->Clear();
    RunFrames(2);
    EXPECT_EQ(Paid("Z1-3"), 12);
    EXPECT_EQ(Stream().CurrentSpawnedValue(), 0);
}

TEST_F(Stations, CoinsInFlightStayWithTheirSectionWhenThePlayerMovesToAnother) {
    LaunchCoins();
    StandOn("Z1-2");
    RunSeconds(2);
    EXPECT_EQ(Paid("Z1-3"), 12);
    EXPECT_EQ(Paid("Z1-2"), 0);
}

TEST_F(Stations, ASaveInMidFlightHoldsTheCoinsOnce) {
    LaunchCoins();
    SaveManager::Instance().SaveGame();
    RunSeconds(2);
    EXPECT_EQ(Paid("Z1-3"), 12);

    CrashAndRestartGame();
    Boot();
    EXPECT_EQ(Paid("Z1-3"), 12);
    EXPECT_EQ(Coins(), 0);
}

TEST_F(Stations, QuittingInMidFlightCanFinishTheRoom) {
    SetCoins(40);
    StandOn("Z1-3");
    ASSERT_TRUE(RunUntil([] { return Coins() == 10; }, 1));
    ASSERT_FALSE(Section::Find("Z1-3")->Unlocked);
    RestartGame();
    Boot();
    EXPECT_TRUE(Section::Find("Z1-3")->Unlocked);
    EXPECT_EQ(Coins(), 10);
}

TEST_F(Stations, NothingIsBookedDuringAPause) {
    LaunchCoins();
    const int paid = Paid("Z1-3");
    Time::SetScale(0);
    RunFrames(120);
    EXPECT_EQ(Paid("Z1-3"), paid);
    Time::SetScale(1);
    RunSeconds(1);
    EXPECT_EQ(Paid("Z1-3"), 12);
}

TEST_F(Stations, WithoutCostsAGatedRoomOpensByItselfEvenAfterADefeat) {
    Set(Parameters().RoomsNewUnlockEnabled, true);
    Set(Parameters().RoomsNewUnlockCostEnabled, false);
    ReloadWorld();
    SetCoins(100);
    StandOn("Z1-2");
    RunSeconds(1);
    EXPECT_EQ(Coins(), 100);

    StartLevel(0);
    Enter(GAMEOVER);
    EXPECT_TRUE(Section::Find("Z1-2")->Unlocked);
    EXPECT_FALSE(Section::Find("Z1-3")->Unlocked);
}

TEST_F(Stations, OnlyTheFirstWorldsRoomsHoldBackTheNextLevel) {
    Set(Parameters().RoomsNewUnlockMandatory, true);
    struct Case {
        const char* world;
        int levelIndex;
        bool canStart;
    };
    for (const auto& [world, levelIndex, canStart] : {Case{"one", 1, false}, Case{"two", 10, true}}) {
        // The second room's, which is the first for sale.
        Set(Parameters().RoomsNewUnlockLevels, fmt::format("0_{}", levelIndex));
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        Shortcuts::Get<WorldManager>()->SwitchToNewWorld(Assets::Load<WorldDefinition>(world));
        RunSeconds(1);
        EXPECT_EQ(IsVisible("StartButton"), canStart) << world << " at its start";
        StartLevel(levelIndex);
        Enter(GAMEOVER);
        Enter(LOBBY);
        RunSeconds(1);
        EXPECT_EQ(IsVisible("StartButton"), canStart) << world << " after a level";
    }
}

TEST_F(Stations, EachLevelsEndAnnouncesTheFirstRoomForSaleThatTheCameraHasNotShown) {
    struct Case {
        int levelIndex;
        const char* bought;
        std::vector<std::string> shown;
        const char* announced;
    };
    const Case cases[] = {{0, "", {}, ""},       {1, "", {}, "Z1-2"},       {1, "", {"Z1-2"}, ""},
                          {2, "", {}, "Z1-2"},   {2, "", {"Z1-2"}, "Z1-3"}, {2, "Z1-2", {}, "Z1-3"},
                          {3, "", {"Z1-3"}, ""}, {4, "", {"Z1-3"}, "Z1-4"}};
    for (const auto& [levelIndex, bought, shown, announced] : cases) {
        if (const Ref<Section> room = Section::Find(bought))
            room->UnlockSection();
        RunFrames();
        Shortcuts::SaveData().RoomsShown = shown;
        StartLevel(levelIndex);
        EXPECT_FALSE(Player().NewLevelUnlocked);
        Enter(GAMEOVER);
        EXPECT_EQ(Player().NewLevelUnlocked ? Player().NewLevelSection : "", announced) << levelIndex << bought;
        Enter(LOBBY);
    }
}

TEST_F(Stations, ARoomBeyondTheListOfLevelsHasNoGate) {
    Set(Parameters().RoomsNewUnlockEnabled, true);
    Set(Parameters().RoomsNewUnlockLevels, "0_x_9");
    ReloadWorld();
    EXPECT_TRUE(Shows("LEVEL 10"));
    SetCoins(100);
    StandOn("Z1-3");
    RunSeconds(2);
    EXPECT_TRUE(Section::Find("Z1-3")->Unlocked);
}

} // namespace
