
#include "combat/player/player_controller.h"
#include "combat/zombies/zombie_info.h"
#include "engine/base/time.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "support/level_test.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/level/level_logic.h"

namespace {

class LastKill : public LevelTest {
protected:
    static bool IsBlocked() { return Shortcuts::Get<InputBlocker>()->IsInputBlocked(); }
    static Vec3 CameraPosition() { return Camera::Main()->Position(); }

    ZombiePtr NextZombie(bool inside) {
        EXPECT_TRUE(RunUntil([] { return !Zombies().empty(); }));
        const ZombiePtr zombie = Zombies().front();
        if (inside) {
            zombie->ZombieObject->SetPosition({2, 0, 3});
            EXPECT_TRUE(RunUntil([&] { return !zombie->CurrentRooms.empty(); }, 1));
        }
        return zombie;
    }
};

TEST_F(LastKill, ClosesInOnceAndReusesItsCamera) {
    Set(Parameters().EnableRoomUnlockCameraPanning, false);
    for (int level = 0; level < 2; ++level) {
        StartWaves("1:nor_A");
        const ZombiePtr zombie = NextZombie(true);
        const float usualHeight = CameraPosition().y;
        // Two pellets of one shot.
        zombie->ShotLaunched(1e6f);
        Kill(zombie);
        EXPECT_TRUE(IsBlocked());
        EXPECT_TRUE(RunUntil([&] { return CameraPosition().y < usualHeight / 2 && Time::Scale() < 0.5f; }, 1));
        EXPECT_TRUE(Player().PreventMove.HasToken());

        ASSERT_TRUE(RunUntil([] { return !Player().PreventMove.HasToken(); }, 2));
        EXPECT_FALSE(IsBlocked());
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_NEAR(CameraPosition().y, usualHeight, 0.2f);
        Enter(EGameState::LOBBY);
    }
    EXPECT_EQ(
        std::ranges::count(Scenes::Roots(), "LastZombieCameraFollower", [](const auto& root) { return root->Name(); }),
        1);
}

TEST_F(LastKill, NotWhileMoreAreToComeNorOutsideTheBase) {
    StartWaves("1:nor_A_5_1:nor_A");
    Kill(NextZombie(true));
    EXPECT_FALSE(IsBlocked());
    Kill(NextZombie(false));
    EXPECT_FALSE(IsBlocked());
    EXPECT_EQ(Logic().KilledZombies, 2);
}

TEST_F(LastKill, ShowsEachRoomForSaleOnceBeforeTheVictoryScreen) {
    const auto isVictoryShown = [] { return UIViewManager::GetView("VictoryScreen")->IsVisible(); };
    Player().Teleport({0, 0, 4});
    // To the left of the courtyard, then to its right.
    for (const float side : {-1, 1}) {
        StartWaves("1:nor_A");
        Kill(NextZombie(true));
        EXPECT_TRUE(RunUntil([=] { return CameraPosition().x * side > 3; }, 3));
        EXPECT_TRUE(IsBlocked() && !isVictoryShown());
        EXPECT_TRUE(RunUntil([] { return !IsBlocked(); }, 2));
        EXPECT_FALSE(isVictoryShown());
        EXPECT_NEAR(CameraPosition().x, Player().Position().x, 0.2f);
        EXPECT_TRUE(RunUntil(isVictoryShown, 0.5));
        Enter(EGameState::LOBBY);
    }
    StartWaves("1:nor_A");
    Kill(NextZombie(true));
    EXPECT_FALSE(RunUntil([] { return std::abs(CameraPosition().x) > 3; }, 3));
    EXPECT_TRUE(isVictoryShown());
}

TEST_F(LastKill, ShowsTheRoomAlsoWhileTheLastShotIsInTheAirForLong) {
    StartWaves("1:nor_A");
    const ZombiePtr zombie = NextZombie(true);
    zombie->ShotLaunched(1e6f);
    RunSeconds(1);
    Kill(zombie);
    const auto isVictoryShown = [] { return UIViewManager::GetView("VictoryScreen")->IsVisible(); };
    EXPECT_TRUE(RunUntil([] { return CameraPosition().x < -3; }, 3));
    EXPECT_TRUE(RunUntil([] { return !IsBlocked(); }, 2));
    EXPECT_FALSE(isVictoryShown());
    EXPECT_TRUE(RunUntil(isVictoryShown, 0.7));
}

TEST_F(LastKill, TheVictoryScreenWaitsForTheNewRoomOnASlowMachineToo) {
    StartWaves("1:nor_A");
    Kill(NextZombie(true));
    int frames = 0;
    for (; !UIViewManager::GetView("VictoryScreen")->IsVisible() && frames < 50; ++frames)
        Engine::Get().Frame(0.2);
    EXPECT_FALSE(IsBlocked());
    EXPECT_LT(frames, 25);
}

} // namespace
