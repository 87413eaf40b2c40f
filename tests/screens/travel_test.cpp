#include "combat/bots/bot_controller.h"
#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "engine/audio/audio.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_walk.h"
#include "engine/canvas/text.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "engine/scene/scene.h"
#include "screens/screen_test.h"
#include "screens/travel/map_piece.h"
#include "screens/travel/world_recap.h"
#include "ui_framework/transitions/screen_transition_handler.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/base/barricade.h"
#include "world/base/barricade_manager.h"
#include "world/base/room.h"
#include "world/base/section.h"
#include "world/game_logic.h"
#include "world/level/level_logic.h"
#include "world/level/zombie_spawner.h"
#include "world/navigation/navigation.h"
#include "world/tutorial/ftue_arrow.h"
#include "world/tutorial/ftue_manager.h"
#include "world/worlds/game_color_manager.h"
#include "world/worlds/inplace_fog.h"
#include "world/worlds/world_manager.h"

#include <set>

namespace {

using testing::UnorderedElementsAre;

class Travel : public ScreenTest {
protected:
    Travel() { Set(Parameters().EnableStoryBoards, false); }

    static WorldManager& Worlds() { return *Shortcuts::Get<WorldManager>(); }
    static bool IsBlocked() { return Shortcuts::Get<InputBlocker>()->IsInputBlocked(); }

    /// Wins the level before that index, and is back in the lobby.
    void Reach(int levelIndex) {
        StartLevel(levelIndex - 1);
        Enter(VICTORY);
        Enter(LOBBY);
        RunSeconds(1);
    }

    void FlyToRecap() {
        Tap("NextWorld");
        ASSERT_TRUE(RunUntil([] { return IsVisible("WorldRecap"); }, 6));
    }

    void Land() {
        Tap("Continue");
        ASSERT_TRUE(RunUntil([] { return !Player().IsTravelling(); }, 6));
    }

    template <class T>
    static void ExpectInCurrentWorld(const std::vector<Ref<T>>& registry) {
        EXPECT_FALSE(registry.empty());
        for (const Ref<T>& entry : registry)
            EXPECT_TRUE(entry && entry->Owner().IsChildOf(Worlds().CurrentWorldInstance()->Owner()));
    }

    /// The views of which there is something to see.
    static std::set<std::string> LeftOnScreen() {
        std::set<std::string> names;
        for (const Ref<UIView>& view : UIViewManager::GetAllAliveNamedViews()) {
            if (!view->GetCanvas().IsVisible() || view->Name() == "CoinScreen" || view->Name() == "SettingsButton")
                continue;
            CanvasWalk::Visit(view->GetCanvas(), CanvasWalk::For::Picture, [&](Component& part, const CanvasState&) {
                if (dynamic_cast<Graphic*>(&part))
                    names.insert(view->Name());
            });
        }
        return names;
    }

    static std::string Strip() {
        std::string slots;
        for (const Ref<Object>& slot : Part("TitleScreen", "Slots")->Children())
            slots += slot->Name() + slot->GetComponentInChildren<Text>()->GetText() + (slot->Find("Icon") ? "* " : " ");
        return slots;
    }
};

TEST_F(Travel, EachFlightLandsThePlayerInAWorldThatOwesNothingToTheLast) {
    // The levels that are skipped here have live-ops offers waiting.
    for (auto* popup : {&Parameters().UserwiseDisplayRVPopup, &Parameters().UserwiseDisplayIAPPopup,
                        &Parameters().UserwiseDisplayIAPVSRVPopup, &Parameters().UserwiseDisplayRVVSRVPopup,
                        &Parameters().UserwiseDisplayGetAllRVPopup})
        Set(*popup, false);
    const Ref<BotController> bot = Instantiate(Assets::Template("player/bot"))->GetComponent<BotController>();
    for (const int world : {1, 2}) {
        for (const auto& [id, section] : Section::AllSections)
            section->UnlockSection();
        Reach(world * 10);
        EXPECT_FALSE(Scenes::Find("StartZone"));
        FlyToRecap();
        EXPECT_FALSE(IsBlocked());
        EXPECT_FALSE(Player().HealthBar());
        EXPECT_EQ(Worlds().GetCurrentWorldIndex(), world - 1);
        Land();

        EXPECT_EQ(Worlds().GetCurrentWorldIndex(), world);
        const Vec3 spawn = Worlds().CurrentWorldInstance()->SpawnTransform()->Position();
        EXPECT_LT(glm::distance(Player().CharacterVisual()->Position(), spawn), 0.1f);
        EXPECT_LT(glm::distance(bot->Position(), spawn), 3);
        EXPECT_THAT(TakeWarnings(), testing::Not(testing::Contains(testing::HasSubstr("No navigation path"))));
        EXPECT_EQ(Player().Owner().Child(0), Player().CharacterVisual());
        EXPECT_TRUE(Player().HealthBar());
        EXPECT_TRUE(PressablePoint("Start"));
        EXPECT_TRUE(Scenes::Find("StartZone"));

        std::vector<Ref<Section>> sections;
        for (const auto& [id, section] : Section::AllSections)
            sections.push_back(section);
        ExpectInCurrentWorld(sections);
        ExpectInCurrentWorld(Shortcuts::Get<BarricadeManager>()->Barricades);
        ExpectInCurrentWorld(Shortcuts::Get<Navigation>()->Rooms());
        ExpectInCurrentWorld(Logic().ActiveSpawners());
        ExpectInCurrentWorld(Player().CurrentRooms());

        RunSeconds(3);
        EXPECT_FALSE(Scenes::Find("Helicopter", Inactive::Include));
        EXPECT_EQ(Audio::PlayingCount("Helicopter") + Audio::PlayingCount("UI_Count_Loop"), 0);
    }
}

TEST_F(Travel, TheRingUnderThePlayerDoesNotReachTheNewWorldBeforeHim) {
    const Ref<Object> ring = Player().Owner().Find("Ring");
    Reach(10);
    FlyToRecap();
    Tap("Continue");
    ASSERT_TRUE(RunUntil([] { return Worlds().GetCurrentWorldIndex() == 1; }, 3));
    EXPECT_EQ(ring->LocalScale(), Vec3(0));
    ASSERT_TRUE(RunUntil([] { return !Player().IsTravelling(); }, 6));
    EXPECT_EQ(ring->LocalScale(), Vec3(1));
}

TEST_F(Travel, TheBossesFogStaysBehindAndTheNewWorldHasItsOwn) {
    StartLevel(9);
    RunSeconds(1.5);
    const Color firstBossColor = Environment::Current().fogColor;
    Enter(VICTORY);
    Enter(LOBBY);
    RunSeconds(1);
    FlyToRecap();
    Land();

    const float fogStart = Worlds().CurrentWorldInstance()->GetComponent<InplaceFog>()->FogStart();
    const Color usualColor = Shortcuts::Get<GameColorManager>()->FogColor();
    EXPECT_NEAR(Environment::Current().fogStart, fogStart - Camera::Main()->Position().z, 0.1f);
    EXPECT_EQ(Environment::Current().fogColor, usualColor);

    StartLevel(19);
    RunSeconds(1.5);
    EXPECT_NE(Environment::Current().fogColor, usualColor);
    EXPECT_NE(Environment::Current().fogColor, firstBossColor);
}

TEST_F(Travel, AnUnfinishedTutorialAndItsArrowsStayBehind) {
    Shortcuts::LevelManager().SetCurrentLevelIndex(9);
    Shortcuts::SaveData().FTUETags = {"MoneyFirstSection", "UnlockFirstSection"};
    Shortcuts::SaveData().FirstInventoryFTUE = true;
    BootGameAsNewPlayer();
    Set(Parameters().EnableStoryBoards, false);
    Set(Parameters().RatingPopupEnabled, false);
    Set(Parameters().WofEnabled, false);
    ASSERT_TRUE(FTUEArrow::FTUEArrows.at("merchant")->Owner().IsActive());
    Enter(INGAME);
    Enter(VICTORY);
    Enter(LOBBY);
    RunSeconds(1);
    FlyToRecap();
    Land();

    // These two belong to the lobby's buttons, not to a world.
    EXPECT_THAT(FTUEArrow::FTUEArrows,
                UnorderedElementsAre(testing::Key("start_button"), testing::Key("piggy_bank_button")));
    EXPECT_FALSE(FTUEArrow::FTUEArrows.at("start_button")->Owner().IsActive());
    EXPECT_FALSE(IsVisible("Narrator"));
    // This is what the tutorial was waiting for.
    UIViewManager::ShowView("NewWeaponUpgrades");
    RunFrames(2);
    EXPECT_FALSE(Player().PreventMove.IsHeldBy(Shortcuts::Get<FTUEManager>().Get()));
}

TEST_F(Travel, NoHandPointsAtStartForAPlayerWhoClosedTheGameBeforeHisFirstFlight) {
    const auto hand = [] { return FTUEArrow::FTUEArrows.at("start_button")->Owner().IsActive(); };
    Reach(10);
    EXPECT_TRUE(hand());
    BootGame();
    StartLevel(10);
    Enter(GAMEOVER);
    Enter(LOBBY);
    EXPECT_FALSE(hand());
}

TEST_F(Travel, ASpotOnTheWayToTheHelicopterOpensNoPanel) {
    for (const auto& [id, section] : Section::AllSections)
        section->UnlockSection();
    Reach(10);
    const Vec3 start = Player().Position();
    const Vec3 endOfWalk = start - Vec3(0, 0, 2.5f);
    Scenes::Find("UpgradeMerchant")->SetPositionAndRotation(endOfWalk, Math::Euler(0, 180, 0));
    Player().MoveTo(endOfWalk);
    ASSERT_TRUE(RunUntil([] { return IsVisible("UpgradeScreen"); }, 3));
    Player().MoveTo(start);
    RunSeconds(2);

    Tap("NextWorld");
    ASSERT_TRUE(RunUntil([] { return IsVisible("WorldRecap"); }, 6));
    EXPECT_THAT(LeftOnScreen(), UnorderedElementsAre("WorldRecap"));
}

TEST_F(Travel, TheFlightWaitsForAnotherTransitionAndGoesOnOnlyOnce) {
    Reach(10);
    Tap("NextWorld");
    RunSeconds(3.5f);
    Shortcuts::Get<ScreenTransitionHandler>()->Show(0.5f, 0.5f, 0.5f, Color());
    ASSERT_TRUE(RunUntil([] { return IsVisible("WorldRecap"); }, 3));

    int switches = 0;
    Worlds().OnLoadNewWorld.Add({&Worlds(), [&switches] { ++switches; }});
    const auto recap = Scenes::FindFirst<WorldRecap>();
    recap->GoToNextWorld();
    recap->GoToNextWorld();
    RunSeconds(8);
    EXPECT_EQ(switches, 1);
    EXPECT_FALSE(IsBlocked());
}

TEST_F(Travel, TheRecapCountsTheWorldAndMarksTheRoute) {
    Reach(10);
    WorldData& record = Worlds().CurrentWorldData();
    record.KillCount = 1234;
    record.MoneyEarned = 567;
    record.GemEarned = 0;
    FlyToRecap();
    RunSeconds(1.1f);
    EXPECT_NEAR(std::stoi(Part("WorldRecap", "Zombies")->GetComponentInChildren<Text>()->GetText()), 617, 60);
    EXPECT_TRUE(Shows("JOURNEY 0%"));
    RunSeconds(1.5f);
    for (const char* text : {"WORLD 1", "1234", "567", "0"})
        EXPECT_TRUE(Shows(text)) << text;
    const size_t flights = Shortcuts::Get<WorldList>()->WorldDefinitions.size() - 1;
    EXPECT_TRUE(Shows(fmt::format("JOURNEY {:.0f}%", 100.0 / static_cast<double>(flights))));
    EXPECT_EQ(Audio::PlayingCount("UI_Count_Loop"), 0);

    const auto pieces = Scenes::FindAll<MapPiece>();
    ASSERT_EQ(pieces.size(), Shortcuts::Get<WorldList>()->WorldDefinitions.size());
    int index = 0;
    for (const std::string_view mark : {"Flag", "Outline", "Lock"}) {
        for (const std::string_view part : {"Flag", "Outline", "Lock"})
            EXPECT_EQ(pieces[index]->Owner().Find(part)->IsActive(), part == mark) << index << part;
        ++index;
    }
}

TEST_F(Travel, TheStripSlidesWithinTheWorld) {
    const std::pair<int, const char*> cases[] = {
        {2, "Done1 Done2 Current3 Todo4 Todo5 "},
        {5, "Done4 Done5 Current6 Todo7 Todo8* "},
        {6, "Done6 Current7 Todo8* Todo9 Todo10* "},
        {10, "Done6 Done7 Done8* Done9 Done10* "},
    };
    for (const auto& [level, slots] : cases) {
        Reach(level);
        EXPECT_EQ(Strip(), slots);
    }
    Worlds().SwitchToNewWorld(Worlds().AboutToJoinWorld());
    EXPECT_EQ(Strip(), "Current11 Todo12 Todo13* Todo14 Todo15 ");

    // The last world has no end, and its levels keep their tags as they repeat.
    const auto& [start, last] = *Shortcuts::Get<WorldList>()->WorldDefinitions.rbegin();
    Shortcuts::LevelManager().SetCurrentLevelIndex(start + 18);
    Worlds().SwitchToNewWorld(last);
    EXPECT_EQ(Strip(),
              fmt::format("Done{0}7 Done{0}8* Current{0}9 Todo{1}0* Todo{1}1 ", start / 10 + 1, start / 10 + 2));
}

/// Seconds after the tap: walking, riding, on the recap, under the second transition, and landing.
class InterruptedFlight : public Travel, public testing::WithParamInterface<std::tuple<float, bool>> {};

TEST_P(InterruptedFlight, ResumesInTheNewWorld) {
    constexpr float kRecapSeconds = 6.5f;
    const auto [seconds, crashes] = GetParam();
    Reach(10);
    Tap("NextWorld");
    RunSeconds(std::min(seconds, kRecapSeconds));
    if (seconds > kRecapSeconds) {
        Tap("Continue");
        RunSeconds(seconds - kRecapSeconds);
    }
    ASSERT_TRUE(Player().IsTravelling());
    if (crashes)
        CrashAndRestartGame();
    Boot();

    EXPECT_EQ(Worlds().GetCurrentWorldIndex(), 1);
    Tap("Start");
    EXPECT_TRUE(RunUntil([] { return State() == INGAME; }, 2));
    EXPECT_EQ(Shortcuts::LevelManager().CurrentLevelIndex(), 10);
}

INSTANTIATE_TEST_SUITE_P(Steps, InterruptedFlight,
                         testing::Combine(testing::Values(0.3f, 2.5f, 5.5f, 7.1f, 8.5f), testing::Bool()));

} // namespace
