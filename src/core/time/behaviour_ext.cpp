/*
 * Each delayed call becomes a one-shot routine started on the host. The four entry points differ
 * only in the wait they hand to the shared coroutine.
 */
#include "core/time/behaviour_ext.h"

namespace {

// Both parameters are taken by value so that they live in the coroutine's frame. References could
// dangle, since the caller returns before the wait ends.
Routine CallAfter(Wait wait, std::function<void()> action) {
    co_await wait;
    action();
}

} // namespace

RoutineHandle BehaviourExt::InvokeAfter(const Ref<Component>& host, float time, std::function<void()> action) {
    return host->StartRoutine(CallAfter(Seconds(time), std::move(action)));
}

RoutineHandle BehaviourExt::InvokeAfterRealtime(const Ref<Component>& host, float time, std::function<void()> action) {
    return host->StartRoutine(CallAfter(RealSeconds(time), std::move(action)));
}

RoutineHandle BehaviourExt::InvokeNextFrame(const Ref<Component>& host, std::function<void()> action) {
    return host->StartRoutine(CallAfter(NextFrame(), std::move(action)));
}

RoutineHandle BehaviourExt::InvokeEndOfFrame(const Ref<Component>& host, std::function<void()> action) {
    return host->StartRoutine(CallAfter(EndOfFrame(), std::move(action)));
}
