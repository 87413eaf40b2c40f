#include "engine/scene/component.h"

#include "engine/async/scheduler.h"
#include "engine/scene/lifecycle.h"

Component::~Component() {
    StopAllRoutines();
}

void Component::SetEnabled(bool enabled) {
    if (std::exchange(m_enabled, enabled) != enabled && m_created)
        Lifecycle::Get().Refresh(*this);
}

void Component::DestroyComponent() {
    Lifecycle::Get().Destroy(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!m_owner->IsActive() || m_destroyed)
        return {};
    const auto strand = std::make_shared<Strand>(std::move(routine), *this);
    std::erase_if(m_routines, [](const RoutineHandle& handle) { return !handle.IsRunning(); });
    m_routines.emplace_back(strand);
    Scheduler::Start(strand);
    return RoutineHandle(strand);
}

void Component::StopAllRoutines() {
    while (!m_routines.empty()) {
        const RoutineHandle routine = std::move(m_routines.back());
        m_routines.pop_back();
        routine.Stop();
    }
}

// Reaching one of these shows that the class has no such hook, so the component leaves that hook's list for good.

void Component::OnPhysicsStep() {
    m_unusedHooks |= 1 << Lifecycle::kPhysicsStep;
    Lifecycle::Get().Leave(*this, Lifecycle::kPhysicsStep);
}

void Component::OnUpdate() {
    m_unusedHooks |= 1 << Lifecycle::kUpdate;
    Lifecycle::Get().Leave(*this, Lifecycle::kUpdate);
}

void Component::OnLateUpdate() {
    m_unusedHooks |= 1 << Lifecycle::kLateUpdate;
    Lifecycle::Get().Leave(*this, Lifecycle::kLateUpdate);
}
