#pragma once

#include "engine/base/ref.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

class Component;
class Strand;

/// What a routine or task is waiting for. Make one with the functions below and `co_await` it.
struct Wait {
    enum class Kind { Signal, Seconds, RealSeconds, Frames, EndOfFrame, PhysicsStep, Condition };

    Kind kind = Kind::Signal;
    double amount = 0;
    std::function<bool()> condition = nullptr;

    bool await_ready() const { return kind == Kind::Condition && condition(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiter) {
        Suspend(*waiter.promise().strand, waiter);
    }
    void await_resume() const {}

private:
    void Suspend(Strand& strand, std::coroutine_handle<> waiter);
};

/// Waits of time last at least until the next frame, even for 0 seconds.
[[nodiscard]] inline Wait Seconds(double scaledSeconds) {
    return {Wait::Kind::Seconds, scaledSeconds};
}
[[nodiscard]] inline Wait RealSeconds(double seconds) {
    return {Wait::Kind::RealSeconds, seconds};
}
[[nodiscard]] inline Wait Frames(int count) {
    return {Wait::Kind::Frames, static_cast<double>(count)};
}
[[nodiscard]] inline Wait NextFrame() {
    return Frames(1);
}
[[nodiscard]] inline Wait EndOfFrame() {
    return {Wait::Kind::EndOfFrame};
}
[[nodiscard]] inline Wait NextPhysicsStep() {
    return {Wait::Kind::PhysicsStep};
}
/// Does not wait when the condition holds already; otherwise tests it once a frame.
[[nodiscard]] inline Wait Until(std::function<bool()> condition) {
    return {Wait::Kind::Condition, 0, std::move(condition)};
}
[[nodiscard]] inline Wait While(std::function<bool()> condition) {
    return Until([condition = std::move(condition)] { return !condition(); });
}

/// A coroutine that a component hosts. Write it as a member function with by-value parameters, and either start it
/// with `StartRoutine(Strike())` or run it inside another with `co_await Strike()`.
class [[nodiscard]] Routine {
public:
    struct promise_type {
        struct ReturnToCaller : std::suspend_always {
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) const noexcept {
                return self.promise().caller;
            }
        };

        Strand* strand = nullptr;
        std::coroutine_handle<> caller = std::noop_coroutine();
        std::exception_ptr error;

        promise_type() = default;

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() const noexcept { return {}; }
        ReturnToCaller final_suspend() const noexcept { return {}; }
        void return_void() const {}
        void unhandled_exception() { error = std::current_exception(); }
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : m_frame(std::exchange(other.m_frame, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_frame, other.m_frame);
        return *this;
    }
    ~Routine() {
        if (m_frame)
            m_frame.destroy();
    }

    bool await_ready() const { return !m_frame; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> caller) {
        m_frame.promise().strand = caller.promise().strand;
        m_frame.promise().caller = caller;
        return m_frame;
    }
    void await_resume() const {
        if (m_frame && m_frame.promise().error)
            std::rethrow_exception(m_frame.promise().error);
    }

private:
    friend class Strand;

    explicit Routine(std::coroutine_handle<promise_type> frame) : m_frame(frame) {}

    std::coroutine_handle<promise_type> m_frame;
};

/// A started routine. It tests true while the routine runs; `co_await` it to wait for its end.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<Strand> strand) : m_strand(std::move(strand)) {}

    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    /// A routine that stops itself goes on to its next wait and ends there.
    void Stop() const;

    Wait operator co_await() const {
        return Until([handle = *this] { return !handle.IsRunning(); });
    }

private:
    std::weak_ptr<Strand> m_strand;
};
