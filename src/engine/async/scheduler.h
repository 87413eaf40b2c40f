#pragma once

#include "engine/async/task.h"

/// One running routine or task, with the routines that it has called into.
class Strand : public std::enable_shared_from_this<Strand> {
public:
    Strand(Routine routine, Component& host);
    Strand(std::coroutine_handle<> task, std::shared_ptr<detail::TaskOutcome> outcome, const std::exception_ptr& error);
    Strand(const Strand&) = delete;
    Strand& operator=(const Strand&) = delete;
    ~Strand();

    bool IsAlive() const { return m_root && !m_stopped; }
    void Suspend(std::coroutine_handle<> waiter, Wait wait);
    void Resume();
    void Stop();
    /// Resumes if the wait belongs to `pass`, began before `passSerial` and is over.
    void Poll(Wait::Kind pass, std::uint64_t passSerial);

private:
    bool IsWaitOver() const;
    void End(const std::exception_ptr& error);
    void DestroyFrames();

    std::coroutine_handle<> m_root;
    std::coroutine_handle<> m_waiter; ///< The innermost coroutine.
    const std::exception_ptr* m_error = nullptr;
    Ref<Component> m_host;
    std::shared_ptr<detail::TaskOutcome> m_outcome;

    Wait m_wait;
    double m_deadline = 0;
    std::int64_t m_waitFrame = 0;
    std::uint64_t m_waitSerial = 0;
    bool m_running = false;
    bool m_stopped = false;
};

/// Resumes routines and tasks, and looks after workers and posted work. For the engine's own use.
namespace Scheduler {

void Open();
/// Cancels and joins the workers.
void StopWorkers();
/// Ends every routine and task.
void StopStrands();
/// Drops whatever is left, posted work included.
void Close();

void Start(const std::shared_ptr<Strand>& strand);
void WaitForWorkers();
void RunPosted();
void ResumeAfterPhysicsStep();
void ResumeFrame();
void ResumeEndOfFrame();

} // namespace Scheduler
