#pragma once

#include "engine/animation/ease.h"

#include <array>
#include <utility>

inline namespace QuillLib {

/// The easing curves as authored data names them, in the order of the engine's `Ease`.
enum class EasingType {
    // clang-format off
    LINEAR,
    QUAD_IN,    QUAD_OUT,    QUAD_INOUT,
    CUBIC_IN,   CUBIC_OUT,   CUBIC_INOUT,
    QUARTIC_IN, QUARTIC_OUT, QUARTIC_INOUT,
    QUINTIC_IN, QUINTIC_OUT, QUINTIC_INOUT,
    SIN_IN,     SIN_OUT,     SIN_INOUT,
    EXP_IN,     EXP_OUT,     EXP_INOUT,
    CIRC_IN,    CIRC_OUT,    CIRC_INOUT,
    ELASTIC_IN, ELASTIC_OUT, ELASITC_INOUT,
    BACK_IN,    BACK_OUT,    BACK_INOUT,
    BOUNCE_IN,  BOUNCE_OUT,  BOUNCE_INOUT,
    // clang-format on
};
static_assert(static_cast<int>(EasingType::BOUNCE_INOUT) + 1 == kEaseCount);

namespace Easing {

/// The same curve for a tween.
constexpr ::Ease ToEase(EasingType type) {
    return static_cast<::Ease>(type);
}

/// Both throw `std::out_of_range` for a value that is no `EasingType`.
inline float EaseUnclamped(EasingType type, float t) {
    return EvaluateEase(ToEase(type), t);
}
inline float Ease(EasingType type, float t) {
    return EaseUnclamped(type, t < 0 ? 0 : (t > 1 ? 1 : t));
}

} // namespace Easing

/// The curves as plain functions, by family.
namespace EasingFunctions {

template <int Index>
float At(float t) {
    return Easing::EaseUnclamped(static_cast<EasingType>(Index), t);
}

template <EasingType First>
struct Family {
    static constexpr auto In = At<static_cast<int>(First)>;
    static constexpr auto Out = At<static_cast<int>(First) + 1>;
    static constexpr auto InOut = At<static_cast<int>(First) + 2>;
};

inline constexpr auto Linear = At<0>;
using Quadratic = Family<EasingType::QUAD_IN>;
using Cubic = Family<EasingType::CUBIC_IN>;
using Quartic = Family<EasingType::QUARTIC_IN>;
using Quintic = Family<EasingType::QUINTIC_IN>;
using Sinusoidal = Family<EasingType::SIN_IN>;
using Exponential = Family<EasingType::EXP_IN>;
using Circular = Family<EasingType::CIRC_IN>;
using Elastic = Family<EasingType::ELASTIC_IN>;
using Back = Family<EasingType::BACK_IN>;
using Bounce = Family<EasingType::BOUNCE_IN>;

} // namespace EasingFunctions

namespace EasingTypeHelper {

/// Indexed by `EasingType`.
inline constexpr auto DELEGATES = []<int... Index>(std::integer_sequence<int, Index...>) {
    return std::array{&EasingFunctions::At<Index>...};
}(std::make_integer_sequence<int, kEaseCount>());

} // namespace EasingTypeHelper

} // namespace QuillLib
