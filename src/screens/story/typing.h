#pragma once

#include "engine/async/routine.h"
#include "engine/base/ref.h"

class Text;

/// Reveals a text letter by letter, by `Time::Now` or `Time::UnscaledNow`. The lines are laid out whole from the start,
/// so no word jumps as it grows.
Routine TypeOut(Ref<Text> text, float lettersPerSecond, float (*clock)());
