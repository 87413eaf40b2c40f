#pragma once

/// Moments in the zombies' clips (`animations/zombies/common`), in seconds. Change both together.
namespace AttackTiming {

inline constexpr float kCrossFade = 0.2f;
inline constexpr float kFirstBlow = 1.05f;
inline constexpr float kBlowInterval = 2.633f;
inline constexpr float kSpitWindUp = 1;
inline constexpr float kSpitRecovery = 0.3f;
inline constexpr float kBreathWindUp = 0.7f;
inline constexpr float kBreathRecovery = 1.3f;
// These two are shares of the butcher's swing.
inline constexpr float kSmashShare = 0.5f;
inline constexpr float kGiveUpShare = 0.8f;

} // namespace AttackTiming
