/*
 * Checks how the camera manager blends between handlers, how the follower trails its object, and
 * how game states and trauma alter the pose. Each test changes a handler, a state or a shake
 * profile, lets frames run, and then reads the resulting pose from the manager. Position, field of
 * view and rotation are all judged on that one pose.
 */
#include "core/camera/camera_manager.h"
#include "core/camera/camera_shake.h"
#include "core/camera/h_camera_follower.h"
#include "core/states/game_state_manager.h"
#include "engine/base/time.h"
#include "support/game_test.h"

namespace {

class GameCameraTest : public GameTest {
protected:
    GameCameraTest() {
        // Written before the restart so that the restarted game finds it. The camera scene has to
        // be there before the manager is fetched.
        WriteAsset("settings/game_states.json", R"({"$type": "GameStateSettings"})");
        RestartGame();
        Instantiate(Assets::Template("scene/camera"));
        follower = Spawn(R"({"HCameraFollower": {"m_smoothTime": 0.15}})")->GetComponent<HCameraFollower>();
        manager = Shortcuts::Get<QCameraManager>();
        manager->SetStartCameraHandler(follower);
        RunFrames();
    }

    Ref<CameraFollower> HandlerAt(float x) {
        // The doubled braces are fmt escapes for single ones; only the lone pair is replaced by x.
        return Spawn(fmt::format(R"({{"position": [{}, 0, 0], "CameraFollower": {{}}}})", x))
            ->GetComponent<CameraFollower>();
    }
    CameraInfo Pose() const { return manager->GetCurrentCameraInfo(); }

    Ref<HCameraFollower> follower;
    Ref<QCameraManager> manager;
};

TEST_F(GameCameraTest, BlendsRunOnRealTimeAndAnInterruptionDoesNotJump) {
    Time::SetScale(0);
    manager->SwitchToNewCamera(HandlerAt(100), 2, EasingType::QUAD_OUT);
    // Half of a 2 s blend with QUAD_OUT covers 1 - 0.5 * 0.5 = 0.75 of the way, hence 75, even
    // though the time scale is 0.
    RunSeconds(1);
    EXPECT_NEAR(Pose().Position.x, 75, 0.01);

    // The new blend must start from the 75 on screen and not from either handler's own position.
    manager->SwitchToNewCamera(HandlerAt(-100), 1, EasingType::QUAD_IN);
    RunFrames();
    EXPECT_NEAR(Pose().Position.x, 75, 0.1);
    RunSeconds(1.1);
    EXPECT_EQ(Pose().Position.x, -100);
}

TEST_F(GameCameraTest, LeavingAHandlerThatIsDestroyedEndsAtTheTarget) {
    const Ref<CameraFollower> closeUp = HandlerAt(10);
    manager->SwitchToNewCamera(closeUp, 0);
    RunFrames();
    EXPECT_EQ(Pose().Position.x, 10);
    manager->SwitchToNewCamera(follower, 5);
    // The source of a 5 s blend vanishes, so the camera must reach the target within three frames
    // and not stay with the lost pose.
    closeUp->Owner().Destroy();
    RunFrames(3);
    EXPECT_EQ(Pose().Position.x, 0);
}

TEST_F(GameCameraTest, TheFollowerTrailsItsObjectUnlessForced) {
    follower->Owner().SetPosition({10, 0, 0});
    RunSeconds(0.1);
    EXPECT_THAT(Pose().Position.x, testing::AllOf(testing::Gt(1), testing::Lt(9)));

    follower->SetTargetOffset({0, 0, 3});
    // Forcing skips the smoothing for one update: the pose lands on 10 plus the offset, and the
    // flag clears itself.
    follower->SetForceUpdate(true);
    RunFrames();
    EXPECT_EQ(Pose().Position, Vec3(10, 0, 3));
    EXPECT_FALSE(follower->ForceUpdate());
}

TEST_F(GameCameraTest, AGameOverZoomsInAtFullSpeedAndTheLobbyCutsBack) {
    Time::SetScale(0.1f);
    Shortcuts::GameStateManager().SetState(EGameState::GAMEOVER);
    // At scale 0.1 only 0.2 s of game time pass here, so reaching 48 shows the zoom ignores the
    // slow motion.
    RunSeconds(2);
    EXPECT_NEAR(Pose().Fov, 48, 1);
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
    RunFrames();
    EXPECT_EQ(Pose().Fov, 60);
}

TEST_F(GameCameraTest, TraumaIsCappedShakesWithinItsAnglesAndDecays) {
    WriteAsset("shakes/plain.json", "{}");
    const Ref<CameraShakeProfile> profile = Assets::Load<CameraShakeProfile>("plain");
    profile->AddTrauma(0.6f);
    profile->AddTrauma(0.6f);
    // 0.6 + 0.6 would be 1.2; the sum stops at 1.
    EXPECT_EQ(Shortcuts::Get<CameraShake>()->CameraShakeProfiles.at(0).second.Trauma, 1);

    float widest = 0;
    // Tracks the widest tilt over the whole shake, since a single frame may lie close to rest. By
    // the last frame the rotation must be exactly neutral again.
    for (int frame = 0; frame < 63; ++frame) {
        RunFrames();
        widest = std::max(widest, Math::Angle(Pose().Rotation, Quat()));
    }
    EXPECT_THAT(widest, testing::AllOf(testing::Gt(0.1), testing::Lt(1.8)));
    EXPECT_EQ(Pose().Rotation, Quat());
}

} // namespace
