#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "economy/pickups/pickup_text.h"
#include "engine/canvas/canvas_walk.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/screen.h"
#include "screens/hud/threat_arrows.h"
#include "screens/screen_test.h"
#include "screens/upgrades/section_build_view.h"
#include "ui_framework/widgets/spawn_alert_icon.h"
#include "world/base/section.h"
#include "world/level/level_logic.h"
#include "world/level/zombie_spawner.h"
#include "world/modes/bonus_level_manager.h"
#include "world/traps/trap.h"

namespace {

class Hud : public ScreenTest {
protected:
    static std::vector<Ref<Object>> ShownArrows() {
        std::vector<Ref<Object>> arrows = Part("IngameScreen", "Threats")->Children();
        std::erase_if(arrows, [](const Ref<Object>& arrow) {
            return !arrow->GetComponent<Image>()->IsEnabled() || arrow->LocalScale().x == 0;
        });
        return arrows;
    }

    ZombiePtr FirstZombie() {
        EXPECT_TRUE(RunUntil([] { return !Zombies().empty(); }));
        return Zombies().at(0);
    }
};

TEST_F(Hud, TheBarTurnsRedForABossAndGivesWayToTheArenaPanel) {
    const Ref<Object> bar = Part("IngameScreen", "LevelProgress");
    for (const auto& [levelIndex, colour] : {std::pair{9, "alarm"}, {1, "gold"}}) {
        StartLevel(levelIndex);
        EXPECT_EQ(bar->FindDescendant("Fill")->GetComponent<Image>()->GetColor(), Color::Named(colour));
        Enter(LOBBY);
        RunSeconds(1);
    }
    Shortcuts::Get<BonusLevelManager>()->OnBonusLevelLoaded(nullptr);
    EXPECT_TRUE(!bar->IsActive() && Part("IngameScreen", "BonusLevelPanel")->IsActive());
    Shortcuts::Get<BonusLevelManager>()->OnBonusLevelExit();
    EXPECT_TRUE(bar->IsActive() && !Part("IngameScreen", "BonusLevelPanel")->IsActive());
}

TEST_F(Hud, AnArrowStandsOnTheSideOfAZombieThatIsOutOfSight) {
    StartWaves("1:nor_A");
    const ZombiePtr zombie = FirstZombie();
    const auto placeAt = [&](Vec3 offset) {
        zombie->ZombieObject->SetPosition(Player().Position() + offset);
        RunFrames(2);
    };
    // The last lies behind the camera.
    for (const Vec3& offset : {Vec3(30, 0, 0), Vec3(-30, 0, 0), Vec3(0, 0, 40), Vec3(0, 0, -20), Vec3(0, 0, -70)}) {
        placeAt(offset);
        ASSERT_EQ(ShownArrows().size(), 1U) << offset.x << ' ' << offset.z;
        const Ref<Object> arrow = ShownArrows().front();
        const Vec2 way = Math::Normalized(Vec2(offset.x, offset.z));
        EXPECT_GT(glm::dot(Math::Normalized(Vec2(arrow->LocalPosition())), way), 0.9f) << offset.x << ' ' << offset.z;
        EXPECT_GT(glm::dot(Vec2(arrow->Right()), way), 0.99f);
        EXPECT_TRUE(RectTransform::Of(*arrow->Parent()).LocalRect().Contains(arrow->LocalPosition()));
    }
    placeAt({2, 0, 0});
    EXPECT_TRUE(ShownArrows().empty());

    Enter(LOBBY);
    EXPECT_EQ(Part("IngameScreen", "Threats")->ChildCount(), 0);
    for (const Ref<ZombieSpawner>& spawner : Logic().ActiveSpawners())
        EXPECT_FALSE(spawner->isTracked);
}

TEST_F(Hud, AnArrowNeverMeetsAButtonOrABuildPanel) {
    StartWaves("1:nor_A");
    const ZombiePtr zombie = FirstZombie();
    Player().Teleport(Math::Flat(Section::Find("T1-1")->Owner().Parent()->Find("Sign")->Position()));
    RunSeconds(1);
    for (const Ref<Object>& cover :
         {Part("IngameScreen", "TankHolder"), Shortcuts::Get<SectionBuildView>()->Owner().FindDescendant("Bubble")}) {
        // Down the left border, past both.
        int beside = 0;
        for (float z = 8; z > -16; z -= 0.5f) {
            zombie->ZombieObject->SetPosition(Player().Position() + Vec3(-14, 0, z));
            RunFrames(2);
            ASSERT_EQ(ShownArrows().size(), 1U);
            const Rect arrow = RectTransform::Of(*ShownArrows().front()).ScreenRect();
            const Rect button = RectTransform::Of(*cover).ScreenRect();
            const bool sameHeight = arrow.min.y < button.max.y && arrow.max.y > button.min.y;
            EXPECT_TRUE(!sameHeight || arrow.min.x >= button.max.x) << cover->Name() << ' ' << z;
            beside += sameHeight;
        }
        EXPECT_GT(beside, 0) << cover->Name();
    }
}

TEST_F(Hud, AnArrowLeavesAButtonsSideOnlyWithRoomToSpare) {
    StartWaves("1:nor_A");
    const ZombiePtr zombie = FirstZombie();
    const auto placeFor = [&](float z) {
        zombie->ZombieObject->SetPosition(Player().Position() + Vec3(-14, 0, z));
        RunFrames(2);
        return ShownArrows().at(0)->LocalPosition().x;
    };
    // Down the left border, to the tank's place.
    const float border = placeFor(8);
    float z = 8;
    while (z > -16 && placeFor(z) == border)
        z -= 0.1f;
    EXPECT_GT(placeFor(z + 0.2f), border);
    EXPECT_EQ(placeFor(z + 4), border);
}

TEST_F(Hud, ArrowsToTwoGatesInOneDirectionStandSideBySide) {
    StartWaves("1:nor_A_0_0-sw_1:nor_B");
    ASSERT_TRUE(RunUntil([] { return Zombies().size() == 2; }));
    for (const Vec3& offset : {Vec3(-20, 0, -14), Vec3(20, 0, -14), Vec3(0, 0, -20)}) {
        for (const ZombiePtr& zombie : Zombies())
            zombie->ZombieObject->SetPosition(Player().Position() + offset);
        RunFrames(2);
        ASSERT_EQ(ShownArrows().size(), 2U);
        const RectTransform& first = RectTransform::Of(*ShownArrows().front());
        const Vec2 apart = ShownArrows().back()->LocalPosition() - ShownArrows().front()->LocalPosition();
        EXPECT_GE(glm::length(apart), first.Width()) << offset.x;
    }
}

TEST_F(Hud, AnArrowThatMakesWayForAnotherDoesNotLandOnABuildPanel) {
    // Wide enough for one arrow between the border and the panel.
    Screen::SetWindowSize({720, 960});
    StartWaves("1:nor_A_0_0-sw_1:nor_B");
    ASSERT_TRUE(RunUntil([] { return Zombies().size() == 2; }));
    Player().Teleport(Math::Flat(Section::Find("T1-1")->Owner().Parent()->Find("Sign")->Position()));
    RunSeconds(1);
    const RectTransform& panel =
        RectTransform::Of(*Shortcuts::Get<SectionBuildView>()->Owner().FindDescendant("Bubble"));
    for (float z = 16; z > -16; z -= 0.5f) {
        for (const ZombiePtr& zombie : Zombies())
            zombie->ZombieObject->SetPosition(Player().Position() + Vec3(-20, 0, z));
        RunFrames(2);
        ASSERT_EQ(ShownArrows().size(), 2U);
        for (const Ref<Object>& arrow : ShownArrows())
            EXPECT_FALSE(RectTransform::Of(*arrow).ScreenRect().Overlaps(panel.ScreenRect())) << z;
    }
}

TEST_F(Hud, NoTrapsDialLiesOverTheLastKill) {
    const auto addTrap = [this] { return Spawn(R"({"template": "defences/spike_trap"})")->GetComponent<Trap>(); };
    const auto dialAlpha = [](const Trap& trap) {
        return CanvasWalk::StateOf(*trap.Owner().Find("Cooldown"), CanvasWalk::For::Picture).alpha;
    };
    StartLevel(kFreeLevelIndex);
    const Ref<Trap> early = addTrap();
    const Ref<Trap> late = addTrap();
    early->SetState(Trap::TrapState::COOLING_DOWN);
    EXPECT_EQ(dialAlpha(*early), 1);
    Enter(VICTORY);
    RunSeconds(0.2);
    late->SetState(Trap::TrapState::COOLING_DOWN);
    EXPECT_EQ(dialAlpha(*early), 0);
    EXPECT_EQ(dialAlpha(*late), 0);

    Enter(LOBBY);
    StartLevel(kFreeLevelIndex);
    early->SetState(Trap::TrapState::COOLING_DOWN);
    EXPECT_EQ(dialAlpha(*early), 1);
}

TEST_F(Hud, BossesThatComeTogetherAreNamedInTurn) {
    StartWaves("1:bos_1:bsp_1:nor_A");
    ASSERT_TRUE(RunUntil([] { return Shows("THE GIANT!"); }, 5));
    EXPECT_FALSE(Shows("SPITTER BOSS!"));
    ASSERT_TRUE(RunUntil([] { return Shows("SPITTER BOSS!"); }, 3));
    EXPECT_FALSE(Shows("THE GIANT!"));
    EXPECT_TRUE(RunUntil([] { return !Shows("SPITTER BOSS!"); }, 3));
}

TEST_F(Hud, AnAlertStaysLitUntilTwoSecondsAfterTheLastSpawn) {
    SpawnAlertIcon& alert = *Logic().ActiveSpawners().at(0)->AlertIcon();
    EXPECT_FALSE(alert.IsAlertActive());
    alert.RaiseAlert();
    RunSeconds(1.5);
    alert.RaiseAlert();
    RunSeconds(1.9);
    EXPECT_TRUE(alert.IsAlertActive());
    RunSeconds(0.2);
    EXPECT_FALSE(alert.IsAlertActive());
}

TEST_F(Hud, TheKillBannerIgnoresThePlayerAndYieldsOnlyToABiggerBurst) {
    StartWaves("1:nor_A");
    const ZombiePtr zombie = FirstZombie();
    const Ref<Object> banner = Part("IngameScreen", "KillText");
    const Ref<IZombieKiller> blast = zombie.get();
    const auto burst = [&](int kills, const Ref<IZombieKiller>& killer) {
        for (int i = 0; i < kills; ++i)
            Shortcuts::Get<CrowdController>()->OnZombieKilledEvent(*zombie, killer);
        RunSeconds(0.4);
        return banner->GetComponent<Text>()->GetText();
    };
    EXPECT_EQ(burst(30, &Player()), "");
    EXPECT_EQ(burst(4, blast), "");
    EXPECT_THAT(burst(1, blast), testing::AnyOf("NICE!", "GREAT!"));
    EXPECT_EQ(burst(13, blast), "AWESOME!");
    EXPECT_EQ(burst(5, blast), "AWESOME!");
    RunSeconds(2);
    EXPECT_THAT(burst(5, blast), testing::AnyOf("NICE!", "GREAT!"));
}

TEST_F(Hud, AStreamOfPickupsFloatsUpAsOneLabelForEachCurrency) {
    StartWaves("9:nor_A");
    PickupText& labels = *Shortcuts::Get<PickupText>();
    for (int i = 0; i < 3; ++i)
        labels.Add(Shortcuts::MainCurrency(), 2, Player().Position());
    labels.Add(Shortcuts::HardCurrency(), 1, Player().Position());
    RunSeconds(0.6);
    EXPECT_TRUE(Shows("+6") && Shows("+1"));
    RunSeconds(2);
    EXPECT_FALSE(Shows("+6"));
}

TEST_F(Hud, WhereThePayIsFixedTheLabelsPromiseNoMoreThanThat) {
    StartLevel(0);
    ASSERT_TRUE(Logic().UsingCustomEconomyData());
    const int pay = Logic().GetCurrentLevelCoinsEarned(true);
    ASSERT_TRUE(RunUntil([] { return !Logic().HasZombiesLeftToSpawn(); }));
    KillUpTo(Logic().TotalZombies);
    Shortcuts::Get<PickupText>()->Add(Shortcuts::MainCurrency(), 999, Player().Position());
    RunSeconds(0.5);
    EXPECT_TRUE(Shows(fmt::format("+{}", pay)));
}

} // namespace
