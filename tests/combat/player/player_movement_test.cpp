#include "combat/player/player_movement.h"

#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "support/player_test.h"

class PlayerMovementTest : public PlayerTest {
protected:
    static PlayerMovement& Legs() { return *Player().PlayerMovement(); }
    static Vec3 Moved() { return Math::Flat(Player().Position() - kField); }

    void Steer(Vec2 input, int frames) {
        for (int i = 0; i < frames; ++i) {
            Legs().Move(input);
            RunFrames();
        }
    }
};

TEST_F(PlayerMovementTest, ADragWalksTheCharacterAndTheCameraFollows) {
    RunSeconds(3);
    const Vec3 cameraStart = Camera::Main()->Position();
    const Vec2 thumb = Vec2(Screen::Size()) * Vec2(0.4f, 0.4f);
    Input::PressFinger(0, thumb);
    RunFrames(2);
    Input::MoveFinger(0, thumb + Vec2(200, 0));
    RunSeconds(1);
    EXPECT_FLOAT_EQ(Player().GetCurrentSpeed(), 6);
    EXPECT_NEAR(Player().CharacterVisual()->Forward().x, 1, 0.01f);

    Input::ReleaseFinger(0, thumb);
    RunSeconds(0.15);
    EXPECT_EQ(Player().GetCurrentSpeed(), 0);
    EXPECT_NEAR(Moved().x, 5.8f, 0.3f);
    EXPECT_NEAR(Moved().z, 0, 0.01f);
    RunSeconds(1);
    EXPECT_NEAR(Camera::Main()->Position().x - cameraStart.x, Moved().x, 0.05f);
}

TEST_F(PlayerMovementTest, TheSideGatesOfARoomAreInViewOnEveryScreen) {
    for (const glm::ivec2& size : {glm::ivec2(420, 980), glm::ivec2(540, 960), glm::ivec2(720, 960)}) {
        Screen::SetWindowSize(size);
        RunSeconds(2);
        const float edge = Camera::Main()->WorldToScreenPoint(kField + Vec3(7, 0, 0)).x;
        EXPECT_LT(edge, Screen::Size().x) << size.x;
    }
}

TEST_F(PlayerMovementTest, WallsAndLocksStopIt) {
    AddWall({2, 0, 0});
    Steer({1, 0}, 60);
    EXPECT_NEAR(Moved().x, 1.55f, 0.05f);

    Player().PreventMove.AddToken(this);
    Steer({-1, 0}, 10);
    EXPECT_NEAR(Moved().x, 1.55f, 0.05f);
    EXPECT_EQ(Legs().Speed(), 0);
}

TEST_F(PlayerMovementTest, AWalkArrivesOnceAtAnySpeed) {
    for (const float speed : {6.0f, 90.0f}) {
        Legs().MaxSpeed = speed;
        const Vec3 target = Player().Position() + Vec3(3, 0, 4.13f);
        int arrivals = 0;
        Player().MoveTo(target, [&] { ++arrivals; });
        RunSeconds(2);
        EXPECT_EQ(arrivals, 1) << speed;
        EXPECT_LT(glm::distance(Player().Position(), target), 0.11f) << speed;
    }
}

TEST_F(PlayerMovementTest, EndingAWalkCallsBackAndCancellingDoesNot) {
    int calls = 0;
    Legs().MoveTo(kField + Vec3(50, 0, 0), [&] { ++calls; });
    Legs().CancelMoveTo();
    RunSeconds(0.5);
    EXPECT_EQ(calls, 0);
    EXPECT_NEAR(Moved().x, 0, 0.01f);

    Legs().MoveTo(kField + Vec3(50, 0, 0), [&] { ++calls; });
    Player().ForceDeath();
    Legs().EndMoveTo();
    EXPECT_EQ(calls, 1);
}

TEST_F(PlayerMovementTest, FrostSlowsAndThenMeltsWithoutATrace) {
    const MaterialValues& look = Player().CharacterVisual()->GetComponent<Renderer>()->Values();
    Steer({1, 0}, 20);
    Legs().SetFreezePercentage(0.5f);
    Steer({1, 0}, 1);
    EXPECT_FLOAT_EQ(Legs().Speed(), 3);
    EXPECT_FLOAT_EQ(look.GetFloat("_FreezePercent"), 1);
    Steer({1, 0}, 40);
    EXPECT_FLOAT_EQ(Legs().Speed(), 6);
    EXPECT_EQ(look.GetFloat("_FreezePercent"), 0);

    // A blast that freezes nothing takes the place of what froze him before.
    Legs().SetFreezePercentage(0.5f);
    Steer({1, 0}, 1);
    Legs().SetFreezePercentage(0);
    Steer({1, 0}, 1);
    EXPECT_EQ(look.GetFloat("_FreezePercent"), 0);
}

TEST_F(PlayerMovementTest, ACharacterInTheAirIsPutBackOnTheFloor) {
    Player().Teleport(kField + Vec3(0, 3, 0));
    RunFrames();
    EXPECT_EQ(Player().Position().y, 0);
}
