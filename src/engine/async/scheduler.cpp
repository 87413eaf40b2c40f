/*
 * Runs coroutines on the main thread, each wrapped in a strand that remembers what its innermost
 * coroutine waits for. Start runs a strand up to its first wait; later passes poll the waits and
 * resume strands whose wait is over, while a strand that waits for a task is resumed when that
 * task finishes. Worker threads hand their outcome back through the posted queue, so waiters go on
 * in the main thread.
 */
#include "engine/async/scheduler.h"

#include "engine/base/clock.h"
#include "engine/base/time.h"
#include "engine/scene/lifecycle.h"

#include <list>
#include <mutex>
#include <thread>

namespace {

/// Sums of frame times fall a hair short of a round deadline.
constexpr double kDeadlineSlack = 1e-6;

struct Worker {
    std::function<void()> work;
    std::shared_ptr<detail::TaskOutcome> outcome;
    std::exception_ptr error;
    std::thread thread;
};

// The posted queue, under its mutex, and the shutdown flag are shared between threads; the rest
// has no lock and belongs to the main thread.
struct State {
    std::vector<std::shared_ptr<Strand>> strands;
    std::uint64_t waitSerial = 0;
    std::list<Worker> workers;
    std::atomic<bool> shuttingDown;
    std::mutex postedMutex;
    std::vector<std::function<void()>> posted;
};

State& Shared() {
    static auto* state = new State;
    return *state;
}

const std::thread::id kMainThread = std::this_thread::get_id();

/// Waits that have no pass of their own are all polled after the per-frame hooks.
Wait::Kind PassOf(Wait::Kind kind) {
    // No pass runs for Signal, so a strand in such a wait sleeps until TaskOutcome::Finish resumes
    // it.
    const bool ownPass =
        kind == Wait::Kind::Signal || kind == Wait::Kind::EndOfFrame || kind == Wait::Kind::PhysicsStep;
    return ownPass ? kind : Wait::Kind::Frames;
}

// Serial and count are read first, so waits and strands begun during the pass are left for a later
// one: with waitSerial at 7, a wait begun now gets 7 and is skipped. Indexes, unlike iterators,
// survive a push_back that moves the list.
void RunPass(Wait::Kind pass) {
    auto& strands = Shared().strands;
    const std::uint64_t serial = Shared().waitSerial;
    for (std::size_t i = 0, count = strands.size(); i < count; ++i)
        strands[i]->Poll(pass, serial);
    std::erase_if(strands, [](const auto& strand) { return !strand->IsAlive(); });
}

/// Under the lock also at closing, since threads other than the workers may still be posting.
std::vector<std::function<void()>> TakePosted() {
    const std::lock_guard lock(Shared().postedMutex);
    return std::exchange(Shared().posted, {});
}

void Join(Worker& worker) {
    if (worker.thread.joinable())
        worker.thread.join();
}

} // namespace

Strand::Strand(Routine routine, Component& host) : m_host(host) {
    // Takes the frame from the routine, whose destructor would otherwise destroy it. An empty
    // routine leaves m_root null, so the strand is never alive.
    if (const auto frame = std::exchange(routine.m_frame, nullptr)) {
        frame.promise().strand = this;
        m_error = &frame.promise().error;
        m_root = m_waiter = frame;
    }
}

Strand::Strand(std::coroutine_handle<> task, std::shared_ptr<detail::TaskOutcome> outcome,
               const std::exception_ptr& error)
    : m_root(task), m_waiter(task), m_error(&error), m_outcome(std::move(outcome)) {}

Strand::~Strand() {
    DestroyFrames();
}

void Strand::Suspend(std::coroutine_handle<> waiter, Wait wait) {
    m_waiter = waiter;
    m_wait = std::move(wait);
    m_waitFrame = Time::Frame();
    m_waitSerial = Shared().waitSerial++;
    if (m_wait.kind == Wait::Kind::Seconds)
        m_deadline = Clock::ScaledNow() + m_wait.amount - kDeadlineSlack;
    else if (m_wait.kind == Wait::Kind::RealSeconds)
        m_deadline = Time::RealNow() + m_wait.amount - kDeadlineSlack;
}

// One call may run several coroutines, since a finished routine passes control straight to its
// caller. A strand that is already running is left alone, because only a suspended coroutine can
// be resumed.
void Strand::Resume() {
    if (!IsAlive() || m_running)
        return;
    m_running = true;
    m_wait = {};
    m_waiter.resume();
    m_running = false;
    // The error is copied because End destroys the frame that holds it.
    if (m_root.done())
        End(std::exception_ptr(*m_error));
    else if (m_stopped)
        DestroyFrames();
}

// A coroutine cannot be destroyed while it runs, so a strand that stops itself is only marked
// here; Resume or Poll destroys the frames once control is back.
void Strand::Stop() {
    m_stopped = true;
    if (!m_running)
        DestroyFrames();
}

void Strand::Poll(Wait::Kind pass, std::uint64_t passSerial) {
    if (!IsAlive() || PassOf(m_wait.kind) != pass || m_waitSerial >= passSerial)
        return;
    // A condition may stop this very strand, and must not be destroyed while it runs.
    bool over = false;
    std::exception_ptr error;
    m_running = true;
    try {
        over = IsWaitOver();
    } catch (...) {
        error = std::current_exception();
    }
    m_running = false;
    if (error)
        End(error);
    else if (m_stopped)
        DestroyFrames();
    else if (over)
        Resume();
}

bool Strand::IsWaitOver() const {
    const std::int64_t frames = Time::Frame() - m_waitFrame;
    switch (m_wait.kind) {
    case Wait::Kind::Seconds:
        return frames > 0 && !(Clock::ScaledNow() < m_deadline);
    case Wait::Kind::RealSeconds:
        return frames > 0 && !(Time::RealNow() < m_deadline);
    case Wait::Kind::Frames:
        // Frames(1) begun in frame 10 is over in frame 11, while Frames(0) is over at the next
        // pass, even in the same frame.
        return static_cast<double>(frames) >= m_wait.amount;
    case Wait::Kind::Condition:
        return m_wait.condition();
    default:
        return true;
    }
}

// The frames go before the outcome is finished, so a task's locals are gone when its waiters go
// on. A routine has no outcome, so its error is logged.
void Strand::End(const std::exception_ptr& error) {
    DestroyFrames();
    if (const auto outcome = std::move(m_outcome))
        outcome->Finish(error);
    else if (error)
        Log::Exception(m_host ? Lifecycle::Describe(*m_host) : "A routine", error);
}

void Strand::DestroyFrames() {
    m_wait = {};
    // A called routine is owned by an object in its caller's frame, so destroying the root
    // destroys the whole chain. Clearing m_root first lets destructors that run here see the
    // strand as ended.
    if (const auto root = std::exchange(m_root, nullptr))
        root.destroy();
}

void Wait::Suspend(Strand& strand, std::coroutine_handle<> waiter) {
    strand.Suspend(waiter, std::move(*this));
}

bool RoutineHandle::IsRunning() const {
    const auto strand = m_strand.lock();
    return strand && strand->IsAlive();
}

void RoutineHandle::Stop() const {
    if (const auto strand = m_strand.lock())
        strand->Stop();
}

bool CancellationToken::IsCancelled() const {
    return (m_flag && *m_flag) || Shared().shuttingDown;
}

bool CancellationToken::Sleep(double seconds) const {
    const auto start = std::chrono::steady_clock::now();
    while (!IsCancelled() && std::chrono::steady_clock::now() - start < std::chrono::duration<double>(seconds))
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    return !IsCancelled();
}

bool MainThread::IsCurrent() {
    return std::this_thread::get_id() == kMainThread;
}

void MainThread::Post(std::function<void()> work) {
    const std::lock_guard lock(Shared().postedMutex);
    Shared().posted.push_back(std::move(work));
}

// Testing the token after the wait lets cancellation win even when the time is up too. Delay(0)
// has a deadline just behind the present, so it does not wait.
Task<> Delay(double seconds, CancellationToken token) {
    const double deadline = Time::RealNow() + seconds - kDeadlineSlack;
    co_await Until([deadline, token] { return token.IsCancelled() || !(Time::RealNow() < deadline); });
    token.ThrowIfCancelled();
}

namespace detail {

TaskOutcome::~TaskOutcome() {
    if (!m_error || m_observed)
        return;
    try {
        std::rethrow_exception(m_error);
    } catch (const Cancelled&) {
        // Whoever cancelled it wanted no result.
    } catch (...) {
        Log::Exception("A task");
    }
}

void TaskOutcome::Finish(std::exception_ptr error) {
    // Set before the waiters resume, because they call Result, which throws for an unfinished
    // task.
    m_done = true;
    m_error = std::move(error);
    for (const auto& waiter : std::exchange(m_waiters, {})) {
        if (const auto strand = waiter.lock())
            strand->Resume();
    }
}

void TaskOutcome::RethrowFailure() {
    m_observed = true;
    if (m_error)
        std::rethrow_exception(m_error);
}

void TaskOutcome::AddWaiter(Strand& strand, std::coroutine_handle<> waiter) {
    strand.Suspend(waiter, {});
    m_waiters.push_back(strand.weak_from_this());
}

void LaunchTask(std::coroutine_handle<> frame, Strand*& strand, std::shared_ptr<TaskOutcome> outcome,
                const std::exception_ptr& error) {
    const auto launched = std::make_shared<Strand>(frame, std::move(outcome), error);
    // Set before Start, because the first co_await reads it from the promise. A task that never
    // waits ends inside Start and its frame is destroyed there, so nothing here may touch the
    // frame afterwards.
    strand = launched.get();
    Scheduler::Start(launched);
}

void LaunchWorker(std::function<void()> work, std::shared_ptr<TaskOutcome> outcome) {
    auto& workers = Shared().workers;
    const auto worker = workers.insert(workers.end(), Worker{std::move(work), std::move(outcome), nullptr, {}});
    worker->thread = std::thread([worker] {
        try {
            worker->work();
        } catch (...) {
            worker->error = std::current_exception();
        }
        MainThread::Post([worker] {
            Join(*worker);
            const Worker finished = std::move(*worker);
            Shared().workers.erase(worker);
            finished.outcome->Finish(finished.error);
        });
    });
}

} // namespace detail

namespace Scheduler {

void Open() {
    Shared().shuttingDown = false;
}

void StopWorkers() {
    Shared().shuttingDown = true;
    WaitForWorkers();
}

void StopStrands() {
    // Repeats because destructors in the stopped frames may start new strands.
    while (!Shared().strands.empty()) {
        for (const auto& strand : std::exchange(Shared().strands, {}))
            strand->Stop();
    }
}

// Workers are joined before their entries go, since destroying a joinable thread terminates the
// program, and before the posted queue is emptied, so that their last posts are dropped too.
void Close() {
    State& state = Shared();
    StopStrands();
    StopWorkers();
    state.workers.clear();
    TakePosted();
    state.shuttingDown = false;
}

void Start(const std::shared_ptr<Strand>& strand) {
    Shared().strands.push_back(strand);
    strand->Resume();
}

void WaitForWorkers() {
    for (Worker& worker : Shared().workers)
        Join(worker);
}

void RunPosted() {
    // The batch is taken out first, so work can post more without a deadlock; that runs at the
    // next call.
    for (const auto& work : TakePosted())
        Log::Guard("Posted work", work);
}

void ResumeAfterPhysicsStep() {
    RunPass(Wait::Kind::PhysicsStep);
}

void ResumeFrame() {
    RunPass(Wait::Kind::Frames);
}

void ResumeEndOfFrame() {
    RunPass(Wait::Kind::EndOfFrame);
}

} // namespace Scheduler
