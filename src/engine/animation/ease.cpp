/*
 * Maps a tween's progress to an eased value through a table of plain functions indexed by Ease.
 * Some curves are written out, and the templates Mirror and InOut derive others from them, relying
 * on a base curve that runs from 0 at 0 to 1 at 1.
 */
#include "engine/animation/ease.h"

#include <array>
#include <cmath>
#include <numbers>

namespace {

constexpr float kHalfTurn = std::numbers::pi_v<float>;
constexpr float kOvershoot = 1.70158f;
constexpr float kInOutOvershoot = 2.5949095f;
constexpr float kElasticPeriod = 0.4f;

using EaseFunction = float (*)(float);

float Linear(float t) {
    return t;
}

template <int Exponent>
float InPower(float t) {
    float result = t;
    for (int i = 1; i < Exponent; ++i)
        result *= t;
    return result;
}

float OutQuad(float t) {
    return t * (2 - t);
}
float InSine(float t) {
    return 1 - std::cos(t * kHalfTurn / 2);
}
float OutSine(float t) {
    return std::sin(t * kHalfTurn / 2);
}
float InOutSine(float t) {
    return (1 - std::cos(kHalfTurn * t)) / 2;
}
float InExpo(float t) {
    // Without the test the curve would start at 2^-10, about 0.001, instead of 0.
    return t == 0 ? 0 : std::exp2(10 * (t - 1));
}
float InCirc(float t) {
    return 1 - std::sqrt(1 - t * t);
}

float ElasticWave(float t) {
    return std::sin((t - kElasticPeriod / 4) * 2 * kHalfTurn / kElasticPeriod);
}
float InElastic(float t) {
    return t == 0 || t == 1 ? t : -std::exp2(10 * (t - 1)) * ElasticWave(t - 1);
}
float OutElastic(float t) {
    return t == 0 || t == 1 ? t : std::exp2(-10 * t) * ElasticWave(t) + 1;
}

// The halves meet at 0.5, where the wave is -1 and `swing` is -0.5: the left gives 0.5 and the
// right -0.5 + 1.
float InOutElastic(float t) {
    const float fromMiddle = 2 * t - 1;
    const float swing = 0.5f * std::exp2(-10 * std::abs(fromMiddle)) * ElasticWave(fromMiddle);
    return fromMiddle < 0 ? -swing : swing + 1;
}

// Dips below 0 before it rises: at 0.5 it is about -0.088.
float InBack(float t) {
    return t * t * ((kOvershoot + 1) * t - kOvershoot);
}
float InFarBack(float t) {
    return t * t * ((kInOutOvershoot + 1) * t - kInOutOvershoot);
}

float OutBounce(float t) {
    // A parabola with its low point at middle / 2.75. At t = 1 / 2.75 the first arc has reached 1
    // and the second gives 0.25 + 0.75, so they join.
    const auto arc = [t](float middle, float lowest) {
        const float offset = t - middle / 2.75f;
        return 7.5625f * offset * offset + lowest;
    };
    if (t < 1 / 2.75f)
        return arc(0, 0);
    if (t < 2 / 2.75f)
        return arc(1.5f, 0.75f);
    return t < 2.5f / 2.75f ? arc(2.25f, 0.9375f) : arc(2.625f, 0.984375f);
}

/// Turns an in curve into its out curve, and the other way round.
template <EaseFunction Function>
float Mirror(float t) {
    return 1 - Function(1 - t);
}

template <EaseFunction In>
float InOut(float t) {
    // Each half is the in curve at half size, the second one turned around: with InPower<2>, 0.75
    // gives 1 - 0.25 / 2 = 0.875.
    return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}

// Must keep the order of Ease, as the enum value is the index. An enumerator inserted without a
// function would shift the later curves and leave a null entry at the end.
constexpr std::array<EaseFunction, kEaseCount> kFunctions = {
    // clang-format off
    Linear,
    InPower<2>,        OutQuad,            InOut<InPower<2>>,
    InPower<3>,        Mirror<InPower<3>>, InOut<InPower<3>>,
    InPower<4>,        Mirror<InPower<4>>, InOut<InPower<4>>,
    InPower<5>,        Mirror<InPower<5>>, InOut<InPower<5>>,
    InSine,            OutSine,            InOutSine,
    InExpo,            Mirror<InExpo>,     InOut<InExpo>,
    InCirc,            Mirror<InCirc>,     InOut<InCirc>,
    InElastic,         OutElastic,         InOutElastic,
    InBack,            Mirror<InBack>,     InOut<InFarBack>,
    Mirror<OutBounce>, OutBounce,          InOut<Mirror<OutBounce>>,
    // clang-format on
};

} // namespace

float EvaluateEase(Ease ease, float t) {
    return kFunctions.at(static_cast<std::size_t>(ease))(t);
}
