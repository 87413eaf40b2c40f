#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Calls made later. The wait is a routine of `host`, so the action is dropped when the host's object is deactivated or
/// destroyed first, and may therefore capture it. No wait of time ends before the next frame.
namespace BehaviourExt {

RoutineHandle InvokeAfter(const Ref<Component>& host, float time, std::function<void()> action);
RoutineHandle InvokeAfterRealtime(const Ref<Component>& host, float time, std::function<void()> action);
RoutineHandle InvokeNextFrame(const Ref<Component>& host, std::function<void()> action);
RoutineHandle InvokeEndOfFrame(const Ref<Component>& host, std::function<void()> action);

} // namespace BehaviourExt

} // namespace QuillLib
