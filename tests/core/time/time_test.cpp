/*
 * Checks how pauses, slow motion, focus and touches settle the one global time scale, and which
 * clock delayed calls follow. Pause tokens hold the scale at 0 until the last is removed, while
 * slow motion goes on underneath and decides what the scale returns to.
 */
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "core/time/pause_manager.h"
#include "core/time/slowmo_manager.h"
#include "engine/base/time.h"
#include "engine/platform/input.h"
#include "support/game_test.h"

using testing::ElementsAre;

namespace {

class GameTimeTest : public GameTest {
protected:
    Ref<PauseManager> pause = Shortcuts::Get<PauseManager>();
    // The name of its object ends both error messages in the token test, and destroying that
    // object ends the delayed calls it hosts.
    Ref<SlowmoManager> slowmo = Object::Create("Slowmo")->AddComponent<SlowmoManager>();
};

TEST_F(GameTimeTest, TheLastPauseTokenRestoresTheEarlierScale) {
    std::vector<bool> heard;
    pause->OnPauseChanged.Add([&](bool paused) { heard.push_back(paused); });
    Time::SetScale(0.5f);
    pause->AddPauseToken(this);
    pause->AddPauseToken(slowmo);
    // A second add of the same token is refused with an error, so one removal is enough to take it
    // out. The two removals after that find nothing, and just one of them is reported, as they
    // differ in the flag.
    pause->AddPauseToken(slowmo);
    pause->RemovePauseToken(slowmo);
    pause->RemovePauseToken(slowmo, false);
    pause->RemovePauseToken(slowmo, true);
    EXPECT_EQ(Time::Scale(), 0);
    pause->RemovePauseToken(this);

    EXPECT_EQ(Time::Scale(), 0.5f);
    EXPECT_THAT(heard, ElementsAre(true, false));
    EXPECT_THAT(TakeErrors(), ElementsAre("Trying to add the same token multiple timeSlowmo",
                                          "Trying to remove a token which is not stored Slowmo"));
}

TEST_F(GameTimeTest, APulseShutsOutLesserOnesUntilItEnds) {
    // The three times add up to 1.6 s, so the scale is held at 0.2 after 1 s and is back at 1
    // after 1.7 s. The next pulse ranks 0 against 5 and changes nothing.
    slowmo->SlowMoPulse(0.2f, 0.3f, 1, 0.3f, 5);
    slowmo->SlowMoPulse(0.9f, 0, 9, 0, 0);
    RunSeconds(1);
    EXPECT_FLOAT_EQ(Time::Scale(), 0.2f);
    RunSeconds(0.7);
    EXPECT_EQ(Time::Scale(), 1);

    // Even a rank of -3 gets through now, so the finished pulse has left no bar behind.
    slowmo->SlowMoPulse(0.5f, 0, 1, 0, -3);
    RunFrames(2);
    EXPECT_EQ(Time::Scale(), 0.5f);
}

TEST_F(GameTimeTest, ATapJustBeforeLeavingDoesNotKeepAFightGoing) {
    RunFrames();
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    // All between the same two frames.
    Input::PressFinger(0, {50, 50});
    Input::ReleaseFinger(0, {50, 50});
    Input::CancelAll();
    Engine::Get().NotifyFocus(false);
    RunFrames(5);
    EXPECT_EQ(Time::Scale(), 0);

    Input::PressFinger(0, {50, 50});
    RunFrames();
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(GameTimeTest, SlowMotionNeitherUnpausesNorOutlastsAPause) {
    slowmo->SlowMoPulse(0.1f, 0.3f, 0.2f, 0.3f);
    RunSeconds(0.2);
    pause->AddPauseToken(this);
    // The pulse lasts 0.8 s in all and is paused at 0.2 s. Waiting 2 s lets it run out under the
    // pause, so the scale comes back as 1 and not as the slow value it had.
    EXPECT_FALSE(RunUntil([] { return Time::Scale() != 0; }, 2));
    pause->RemovePauseToken(this);
    EXPECT_EQ(Time::Scale(), 1);

    pause->AddPauseToken(this);
    slowmo->SmoothTimeScale(0.5f, 0.1f);
    RunSeconds(0.5);
    pause->RemovePauseToken(this);
    EXPECT_EQ(Time::Scale(), 0.5f);
}

TEST_F(GameTimeTest, DelayedCallsKeepToTheirClocksAndTheirHost) {
    std::string calls;
    pause->AddPauseToken(this);
    BehaviourExt::InvokeAfter(slowmo, 1, [&] { calls += "scaled "; });
    BehaviourExt::InvokeAfter(slowmo, 3, [&] { calls += "orphan "; });
    BehaviourExt::InvokeAfterRealtime(slowmo, 1, [&] { calls += "real "; });
    BehaviourExt::InvokeEndOfFrame(slowmo, [&] { calls += "end "; });
    BehaviourExt::InvokeNextFrame(slowmo, [&] { calls += "next "; });
    BehaviourExt::InvokeNextFrame(slowmo, [&] { calls += "stopped "; }).Stop();
    RunSeconds(2);
    EXPECT_EQ(calls, "next end real ");

    pause->RemovePauseToken(this);
    RunSeconds(1.1);
    // The orphan has used 1.1 of its 3 seconds and would run 1.9 s from now, well within the wait
    // below, if its host still lived.
    slowmo->Owner().Destroy();
    RunSeconds(3);
    EXPECT_EQ(calls, "next end real scaled ");
}

} // namespace
