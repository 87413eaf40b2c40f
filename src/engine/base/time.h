#pragma once

#include <cstdint>

/// The game's clocks, in seconds. They move only when the engine runs a frame, so a test can drive them.
namespace Time {

inline constexpr float kPhysicsStep = 0.02f;

/// The scaled length of this frame; `kPhysicsStep` inside a physics step. A very long frame is cut short.
float Delta();
/// The true length of this frame, however long.
float UnscaledDelta();
/// Scaled time since start-up.
float Now();
float UnscaledNow();
/// Wall time since start-up. On the virtual clock it equals unscaled time. Any thread may read it.
double RealNow();
std::int64_t Frame();

float Scale();
/// Takes effect with the next frame. Negative values and NaN count as 0.
void SetScale(float scale);

/// How far scaled time has moved past the last physics step, from 0 to 1 of a step.
float PhysicsBlend();

} // namespace Time
