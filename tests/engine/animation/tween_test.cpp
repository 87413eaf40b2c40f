/*
 * Checks how engine tweens move, order their callbacks and end. The cases start a tween on one
 * shared object, run the test engine for a stretch of time, then compare the object's position,
 * scale or angles with values worked out by hand. Callbacks append letters to a shared string, so
 * a single comparison shows both which of them ran and in what order. Easing curves are checked
 * first, as plain functions without an engine.
 */
#include "engine/animation/tween.h"

#include "engine/base/time.h"
#include "engine/math/curve.h"
#include "engine/scene/component.h"
#include "support/engine_test.h"

namespace {

TEST(EaseTest, CurvesJoinTheirEndsAndKeepTheirShapes) {
    for (int i = 0; i < kEaseCount; ++i) {
        const auto ease = static_cast<Ease>(i);
        // The ends of this curve are accepted within 0.0005, while the other curves must meet 0
        // and 1 almost exactly.
        const float tolerance = ease == Ease::InOutElastic ? 5e-4f : 1e-6f;
        EXPECT_NEAR(EvaluateEase(ease, 0), 0, tolerance) << i;
        EXPECT_NEAR(EvaluateEase(ease, 1), 1, tolerance) << i;
    }
    // Times may lie outside 0 to 1 and are not clamped: OutQuad at 1.5 gives 1 - (1 - 1.5)^2 =
    // 0.75, already falling again. The back and elastic samples pin the overshoot beyond 0 and 1.
    const std::tuple<Ease, float, float> samples[] = {
        {Ease::OutQuad, 1.5f, 0.75f},       {Ease::InOutCubic, 0.75f, 0.9375f},    {Ease::OutExpo, 0.1f, 0.5f},
        {Ease::OutBounce, 0.5f, 0.765625f}, {Ease::OutBack, 0.5f, 1.0876975f},     {Ease::OutElastic, 0.2f, 1.25f},
        {Ease::InElastic, 0.8f, -0.25f},    {Ease::InOutBack, 0.25f, -0.0996818f},
    };
    for (const auto& [ease, t, expected] : samples)
        EXPECT_NEAR(EvaluateEase(ease, t), expected, 1e-5f) << int(ease);
}

class TweenTest : public EngineTest {
protected:
    float X() const { return object->LocalPosition().x; }
    // Linear and one second long, so that expected positions are plain fractions of the way.
    Tween MoveTo(float x) const { return Tween::LocalX(object, x, 1).Ease(Ease::Linear); }
    Tween::Callback Note(char letter) {
        return [this, letter] { notes += letter; };
    }

    Ref<Object> object = Object::Create("Mover");
    std::string notes;
};

TEST_F(TweenTest, EachKindIsWhereItShouldBeOnTheWayAndAtTheEnd) {
    const auto there = [&] { return Tween::Sequence(object).Append(MoveTo(4)).Append(MoveTo(10)); };
    // The object starts at x = 2. Yoyo, for example, is a quarter into its way back at 1.25
    // seconds, 6 - 0.25 * 4 = 5, and incremental adds 4 per round: 6, 10, 14.
    const struct {
        std::string name;
        std::function<Tween()> make;
        float seconds, onTheWay, atTheEnd;
    } cases[] = {
        {"out-quad", [&] { return Tween::LocalX(object, 6, 1); }, 0.5f, 5, 6},
        {"delay", [&] { return MoveTo(6).Delay(1); }, 1.25f, 3, 6},
        {"from", [&] { return MoveTo(6).From(); }, 0.25f, 5, 2},
        {"from a value, delayed", [&] { return MoveTo(6).From(-1).Delay(1); }, 0, -1, 6},
        {"relative", [&] { return MoveTo(6).Relative(); }, 0.5f, 5, 8},
        {"curve", [&] { return MoveTo(6).Ease(Curve{{{0, 0}, {1, 2}, {2, 1}}}); }, 0.5f, 10, 6},
        {"loops", [&] { return MoveTo(6).Loops(2); }, 1.25f, 3, 6},
        {"yoyo", [&] { return MoveTo(6).Loops(2, LoopMode::Yoyo); }, 1.25f, 5, 2},
        {"incremental", [&] { return MoveTo(6).Loops(3, LoopMode::Incremental); }, 1.5f, 8, 14},
        {"punch", [&] { return Tween::PunchPosition(object, {4, 0, 0}, 1, 4, 0.5f); }, 0.3f, 0.5f, 2},
        {"shake", [&] { return Tween::ShakePosition(object, Vec3(1), 1); }, 0, 2, 2},
        {"sequence", there, 1.5f, 7, 10},
        {"sequence loops", [&] { return there().Loops(2); }, 2.5f, 3, 10},
        {"sequence yoyo", [&] { return there().Loops(2, LoopMode::Yoyo); }, 2.5f, 7, 2},
    };
    for (const auto& [name, make, seconds, onTheWay, atTheEnd] : cases) {
        SCOPED_TRACE(name);
        object->SetLocalPosition({2, 0, 0});
        const Tween tween = make();
        RunSeconds(seconds);
        EXPECT_NEAR(X(), onTheWay, 1e-3f);
        // The longest case lasts four seconds in total, so this outlasts them all.
        RunSeconds(4);
        EXPECT_TRUE(tween.IsComplete());
        EXPECT_EQ(X(), atTheEnd);
    }
}

TEST_F(TweenTest, OnlyUnscaledAndZeroLengthTweensEndWhileTimeStands) {
    Time::SetScale(0);
    MoveTo(1).OnComplete(Note('s'));
    Tween::After(object, 0.5f, Note('u')).Unscaled();
    Tween::Scale(object, 3, 0).OnComplete(Note('z'));
    RunSeconds(2);
    // The zero-length tween ends before the unscaled one, although it was started later, and the
    // scaled move never ends.
    EXPECT_EQ(notes, "zu");
    EXPECT_EQ(object->LocalScale(), Vec3(3));
}

TEST_F(TweenTest, KilledAndOrphanedTweensNeverComplete) {
    const Ref<Object> other = Object::Create("Other");
    MoveTo(1).OnComplete(Note('k')).Kill();
    MoveTo(1).OnComplete(Note('a'));
    Tween::KillAll(object);
    Tween::Scale(other, 0, 1).OnComplete(Note('o'));
    MoveTo(1).Link(other).OnComplete(Note('l'));
    Tween self;
    // The tween has no target and no length, yet its update callback runs before completion and
    // can still prevent it by killing the tween.
    self = Tween::After(nullptr, 0, Note('s')).OnUpdate([&] { self.Kill(); });
    // Started after KillAll, so it survives, and deactivating its object does not stop it either.
    Tween::After(object, 1, Note('!'));
    other->Destroy();
    object->SetActive(false);
    RunSeconds(2);
    EXPECT_EQ(notes, "!");
}

TEST_F(TweenTest, ASequenceCompletesAtOnceInOrderAndRestartsFromItsFirstValues) {
    const Tween sequence = Tween::Sequence(object)
                               .Append(MoveTo(4).OnStart(Note('a')))
                               .Join(Tween::Scale(object, 2, 2).OnComplete(Note('b')))
                               .AppendInterval(1)
                               .AppendCallback(Note('c'))
                               .Append(MoveTo(8))
                               .OnComplete(Note('d'));
    // Completing a sequence runs the callbacks of its steps too, in the order of their times.
    Tween::CompleteAll(object);
    EXPECT_EQ(notes, "abcd");
    EXPECT_EQ(X(), 8);
    RunFrames();

    // A frame has passed since completion, so this restarts a tween that had already ended.
    sequence.Restart();
    EXPECT_EQ(X(), 0);
    // The joined scale lasts until 2, the interval until 3, and the last move is then half way
    // from 4 to 8. The sequence's own 'd' is still due at 4.
    RunSeconds(3.5);
    EXPECT_NEAR(X(), 6, 1e-3f);
    EXPECT_EQ(notes, "abcdabc");
}

TEST_F(TweenTest, APathIsWalkedAtConstantSpeedFacingAhead) {
    Tween::Path(object, {{{0.2f, 0, 0}, {1.8f, 0, 0}, {2, 0, 0}}, {{4, 0, 0}, {9, 0, 0}, {10, 0, 0}}}, 1, 0.01f)
        .Ease(Ease::Linear);
    // The points are unevenly spaced, so speed would vary without a correction for length. Ten
    // units in one second make one unit per tenth.
    for (int tenth = 1; tenth <= 10; ++tenth) {
        RunSeconds(0.1);
        EXPECT_NEAR(X(), float(tenth), 0.05f);
        EXPECT_NEAR(object->EulerAngles().y, 90, 0.1f);
    }
}

TEST_F(TweenTest, ASpinPassesHalfATurnAndAJumpPeaksHalfWay) {
    Tween::Spin(object, {0, 400, 0}, 1).Ease(Ease::Linear);
    Tween::Jump(object, {4, 0, 0}, 3, 1);
    RunSeconds(0.5);
    // Turning the shortest way would treat 400 degrees as 40 and show 20 here.
    EXPECT_NEAR(object->EulerAngles().y, 200, 0.1f);
    EXPECT_NEAR(object->Position().y, 3, 1e-3f);
}

struct Waiter : Component {
    Routine Follow(Tween tween) {
        co_await tween;
        // Reached however the tween ends, be it by completion or by an exception.
        done = true;
    }
    bool done = false;
};

TEST_F(TweenTest, AThrowingTweenIsLoggedOnceAndFreesItsWaiter) {
    const auto waiter = object->AddComponent<Waiter>();
    waiter->StartRoutine(waiter->Follow(MoveTo(1).Delay(1).OnUpdate([] { throw std::runtime_error("broken"); })));
    RunSeconds(0.5);
    // The delay is still running, so the throwing callback has not been called yet.
    EXPECT_FALSE(waiter->done);
    RunSeconds(1);
    EXPECT_TRUE(waiter->done);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Mover")));
}

} // namespace
