#pragma once

#include "engine/async/routine.h"

#include <atomic>
#include <optional>
#include <stdexcept>
#include <variant>
#include <vector>

/// Thrown out of a cancelled wait. A task that ends with it logs nothing.
struct Cancelled : std::runtime_error {
    Cancelled() : std::runtime_error("The operation was cancelled") {}
};

/// Tells a task or a worker that its result is no longer wanted. Any thread may read it.
class CancellationToken {
public:
    /// Also true once the engine is shutting down.
    bool IsCancelled() const;
    void ThrowIfCancelled() const {
        if (IsCancelled())
            throw Cancelled();
    }
    /// For workers: blocks for that much wall time; returns false, early, when cancelled.
    bool Sleep(double seconds) const;

private:
    friend class CancellationSource;

    std::shared_ptr<const std::atomic<bool>> m_flag;
};

class CancellationSource {
public:
    void Cancel() { *m_flag = true; }
    CancellationToken Token() const {
        CancellationToken token;
        token.m_flag = m_flag;
        return token;
    }

private:
    std::shared_ptr<std::atomic<bool>> m_flag = std::make_shared<std::atomic<bool>>(false);
};

namespace MainThread {

bool IsCurrent();
/// Runs `work` on the main thread at the start of the next frame. Any thread may call this.
void Post(std::function<void()> work);

} // namespace MainThread

namespace detail {

/// What a task's handles share with whatever will finish it. A failure that nobody asked about is logged at the end.
class TaskOutcome {
public:
    ~TaskOutcome();

    bool IsDone() const { return m_done; }
    void Finish(std::exception_ptr error);
    void RethrowFailure();
    void AddWaiter(Strand& strand, std::coroutine_handle<> waiter);

private:
    bool m_done = false;
    bool m_observed = false;
    std::exception_ptr m_error;
    std::vector<std::weak_ptr<Strand>> m_waiters;
};

template <class T>
struct TaskState : TaskOutcome {
    std::optional<std::conditional_t<std::is_void_v<T>, std::monostate, T>> value;
};

/// Gives a task's coroutine to the scheduler and runs it up to its first wait.
void LaunchTask(std::coroutine_handle<> frame, Strand*& strand, std::shared_ptr<TaskOutcome> outcome,
                const std::exception_ptr& error);
void LaunchWorker(std::function<void()> work, std::shared_ptr<TaskOutcome> outcome);

template <class T>
struct TaskResult {
    std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
    void return_value(T value) { state->value = std::move(value); }
};
template <>
struct TaskResult<void> {
    std::shared_ptr<TaskState<void>> state = std::make_shared<TaskState<void>>();
    void return_void() const {}
};

} // namespace detail

/// A coroutine without a host, and a copyable handle to its result. It starts when called, runs on the main thread
/// whether or not the handle is kept, and can wait for everything that a routine can. Routines can wait for tasks.
template <class T = void>
class Task {
public:
    struct promise_type : detail::TaskResult<T> {
        struct Launch : std::suspend_always {
            void await_suspend(std::coroutine_handle<promise_type> self) const {
                detail::LaunchTask(self, self.promise().strand, self.promise().state, self.promise().error);
            }
        };

        Strand* strand = nullptr;
        std::exception_ptr error;

        promise_type() = default;

        Task get_return_object() { return Task(this->state); }
        Launch initial_suspend() const noexcept { return {}; }
        std::suspend_always final_suspend() const noexcept { return {}; }
        void unhandled_exception() { error = std::current_exception(); }
    };

    /// No task at all: `IsValid` is false.
    Task() = default;
    explicit Task(std::shared_ptr<detail::TaskState<T>> state) : m_state(std::move(state)) {}

    bool IsValid() const { return m_state != nullptr; }
    bool IsDone() const { return m_state && m_state->IsDone(); }
    /// The result of a finished task; throws what the task threw.
    T Result() const {
        if (!IsDone())
            throw std::logic_error("The task has not finished");
        m_state->RethrowFailure();
        if constexpr (!std::is_void_v<T>) {
            if (const std::optional<T>& value = m_state->value)
                return *value;
            throw std::logic_error("The task ended without a result");
        }
    }

    bool await_ready() const { return !m_state || m_state->IsDone(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiter) const {
        m_state->AddWaiter(*waiter.promise().strand, waiter);
    }
    T await_resume() const { return Result(); }

private:
    std::shared_ptr<detail::TaskState<T>> m_state;
};

/// A task that is finished by hand, on the main thread. Only the first result counts.
template <class T = void>
class TaskSource {
public:
    Task<T> GetTask() const { return Task<T>(m_state); }
    bool IsDone() const { return m_state->IsDone(); }

    template <class... Value>
    void SetResult(Value&&... value) const {
        if (const auto state = m_state; !state->IsDone()) {
            state->value.emplace(std::forward<Value>(value)...);
            state->Finish(nullptr);
        }
    }
    void SetException(const std::exception_ptr& error) const {
        if (const auto state = m_state; !state->IsDone())
            state->Finish(error);
    }
    void Cancel() const { SetException(std::make_exception_ptr(Cancelled())); }

private:
    std::shared_ptr<detail::TaskState<T>> m_state = std::make_shared<detail::TaskState<T>>();
};

/// Waits in real seconds; throws `Cancelled` on the frame after the token is cancelled.
Task<> Delay(double seconds, CancellationToken token = {});

/// Runs `work` on a thread of its own; the task finishes on the main thread. Long work polls a `CancellationToken`,
/// since the engine joins its workers at quit.
template <class Work>
auto RunOnWorker(Work work) {
    using Result = std::invoke_result_t<Work&>;
    auto state = std::make_shared<detail::TaskState<Result>>();
    detail::LaunchWorker(
        [work = std::move(work), result = state.get()]() mutable {
            if constexpr (std::is_void_v<Result>) {
                work();
                result->value.emplace();
            } else {
                result->value = work();
            }
        },
        state);
    return Task<Result>(std::move(state));
}
