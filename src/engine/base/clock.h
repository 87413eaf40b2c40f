#pragma once

#include "engine/base/date_time.h"

/// The engine's side of `Time` and `DateTime`: what moves them.
namespace Clock {

void Reset(std::optional<DateTime> virtualStart);
void BeginFrame(double seconds);
/// Enters the next physics step, if scaled time has reached it.
bool BeginPhysicsStep();
void EndPhysicsStep();
/// `Time::Now` at full precision, for deadlines.
double ScaledNow();

} // namespace Clock
