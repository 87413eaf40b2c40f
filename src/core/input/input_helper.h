#pragma once

#include "engine/math/math.h"

inline namespace QuillLib {

/// Questions about one finger, counted in the order that the fingers came down. All are false without such a finger.
namespace InputHelper {

bool IsTouchDown(int touchIndex);
bool IsTouchDownNoUI(int touchIndex);
/// A cancelled touch does not count.
bool IsTouchUp(int touchIndex);
bool IsTouch(int touchIndex);
bool IsTouchNoUI(int touchIndex);
/// Pixels; zero without such a finger.
Vec2 GetTouchPosition(int touchIndex);

} // namespace InputHelper

} // namespace QuillLib
