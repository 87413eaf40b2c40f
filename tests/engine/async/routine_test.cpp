/*
 * Checks routines, which run on a component, and tasks, which carry results between coroutines and
 * worker threads. The tests start coroutines on a shared host, run frames and read its step
 * counter to see how far they got. The later ones restart the engine while work is still pending,
 * to check that closing cancels, joins and releases it.
 */
#include "engine/async/task.h"
#include "engine/base/time.h"
#include "support/engine_test.h"

#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Host : public Component {
public:
    Routine Count(Wait wait) {
        // The wait stands in the loop's increment, so the first step is taken at once and the
        // others after a wait.
        for (;; co_await Wait(wait))
            ++steps;
    }
    Routine StopItself() {
        co_await NextFrame();
        handle.Stop();
        // Still runs, since stopping takes effect at the next wait and does not cut into running
        // code.
        ++steps;
        co_await NextFrame();
        ++steps;
    }
    Routine Fail() {
        co_await NextFrame();
        throw std::runtime_error("broken");
    }
    Routine CallFail() {
        co_await Fail();
        ++steps;
    }
    // The awaited value is evaluated before steps is read, so changes made during the wait are not
    // lost.
    Routine AddResult(Task<int> task) { steps += co_await task; }

    int steps = 0;
    RoutineHandle handle;
};

class RoutineTest : public EngineTest {
protected:
    Ref<Host> host = Object::Create("Host")->AddComponent<Host>();
};

Task<> HoldLitter() {
    const struct Litter {
        // Lives in the coroutine's frame. The wait below never ends, so this runs when the frame
        // is destroyed.
        ~Litter() { Object::Create("Litter"); }
    } litter;
    co_await Until([] { return false; });
}

Task<int> Doubled(Task<int> task) {
    co_return 2 * co_await task;
}

} // namespace

TEST_F(RoutineTest, RunsAtOnceAndThenByItsWait) {
    // A second is 60 frames or 50 physics steps. At half speed, a wait of 0.25 seconds fits in
    // twice.
    const struct {
        Wait wait;
        float timeScale;
        int stepsInASecond;
    } cases[] = {{NextFrame(), 0, 60},  {EndOfFrame(), 0, 60}, {Seconds(0.25), 1, 4},     {Seconds(0.25), 0.5f, 2},
                 {Seconds(0.25), 0, 0}, {Seconds(0), 1, 60},   {RealSeconds(0.25), 0, 4}, {NextPhysicsStep(), 1, 50}};
    for (const auto& [wait, timeScale, stepsInASecond] : cases) {
        Time::SetScale(timeScale);
        host->steps = 0;
        const RoutineHandle routine = host->StartRoutine(host->Count(wait));
        EXPECT_EQ(host->steps, 1);
        RunSeconds(1);
        EXPECT_EQ(host->steps, 1 + stepsInASecond);
        // Otherwise this routine would go on counting into the next case.
        routine.Stop();
    }
}

TEST_F(RoutineTest, DiesWithItsObjectButNotWhenItsHostIsDisabled) {
    const RoutineHandle routine = host->StartRoutine(host->Count(NextFrame()));
    host->SetEnabled(false);
    RunFrames();
    host->Owner().SetActive(false);
    EXPECT_FALSE(host->StartRoutine(host->Count(NextFrame())));
    host->Owner().SetActive(true);
    RunFrames(3);
    // One step at the start and one in the frame while disabled. The refused routine took none,
    // and reactivating the object revived nothing.
    EXPECT_EQ(host->steps, 2);
    EXPECT_FALSE(routine);
}

TEST_F(RoutineTest, MayStopItself) {
    host->handle = host->StartRoutine(host->StopItself());
    RunFrames(5);
    EXPECT_EQ(host->steps, 1);
}

TEST_F(RoutineTest, AnExceptionEndsItsCallersAndIsLogged) {
    host->StartRoutine(host->CallFail());
    RunFrames(2);
    EXPECT_EQ(host->steps, 0);
    EXPECT_THAT(TakeErrors(), ElementsAre("Host (Host): broken"));
}

TEST_F(RoutineTest, AWorkersResultArrivesOnTheMainThreadWhilePaused) {
    Time::SetScale(0);
    // The worker returns 0 if it finds itself on the main thread, so 42 proves that it ran
    // elsewhere.
    const Task<int> task = Doubled(RunOnWorker([] { return MainThread::IsCurrent() ? 0 : 21; }));
    host->StartRoutine(host->AddResult(task));
    // The result is delivered in a frame, even if the worker has already finished.
    EXPECT_EQ(host->steps, 0);
    RunFrames();
    EXPECT_EQ(host->steps, 42);

    host->StartRoutine(host->AddResult(task));
    EXPECT_EQ(host->steps, 84) << "a finished task is no wait";
}

TEST_F(RoutineTest, ATaskDoesNotResumeAStoppedRoutine) {
    const TaskSource<int> source;
    host->StartRoutine(host->AddResult(source.GetTask())).Stop();
    source.SetResult(1);
    EXPECT_EQ(host->steps, 0);
}

TEST_F(RoutineTest, OnlyAFailureThatNobodyAskedForIsLogged) {
    CancellationSource cancellation;
    const Task<> delay = Delay(100, cancellation.Token());
    cancellation.Cancel();
    // The returned task is dropped, so nobody can ask for this failure and it goes to the log. The
    // cancelled delay is asked for below and is not logged.
    RunOnWorker([] { throw std::runtime_error("broken"); });
    RunFrames();
    EXPECT_THROW(delay.Result(), Cancelled);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken")));
}

TEST_F(RoutineTest, ShuttingDownCancelsAndJoinsWorkers) {
    bool slept = true;
    RunOnWorker([&slept] { slept = CancellationToken().Sleep(1000); });
    // Must wait for the worker, which writes to a local variable of this test. The cancelled sleep
    // returns false.
    RestartEngine();
    EXPECT_FALSE(slept);
}

TEST_F(RoutineTest, WhatATaskHoldsMayAddObjectsWhenTheEngineCloses) {
    HoldLitter();
    RestartEngine();
    // The object made by the destructor during closing must not turn up in the new engine.
    EXPECT_FALSE(Scenes::Find("Litter"));
}

TEST_F(RoutineTest, AThreadMayGoOnPostingWhileTheEngineCloses) {
    // As a log's worker does, which ends only with the engine's systems.
    const auto shared = std::make_shared<int>();
    std::jthread poster([shared](const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            MainThread::Post([shared] {});
            std::this_thread::yield();
        }
    });
    for (int i = 0; i < 200; ++i)
        RestartEngine();
    // Assigning an empty thread asks the old one to stop and joins it, which also frees its copy
    // of the pointer.
    poster = {};
    RunFrames();
    // One owner left means that every posted function was released, whether it ran or was dropped.
    EXPECT_EQ(shared.use_count(), 1);
}
