#pragma once

/// The shapes a tween's progress can take: linear, then ten families of in, out and in-out.
/// Easing tables elsewhere are indexed in this order.
enum class Ease {
    // clang-format off
    Linear,
    InQuad,    OutQuad,    InOutQuad,
    InCubic,   OutCubic,   InOutCubic,
    InQuart,   OutQuart,   InOutQuart,
    InQuint,   OutQuint,   InOutQuint,
    InSine,    OutSine,    InOutSine,
    InExpo,    OutExpo,    InOutExpo,
    InCirc,    OutCirc,    InOutCirc,
    InElastic, OutElastic, InOutElastic,
    InBack,    OutBack,    InOutBack,
    InBounce,  OutBounce,  InOutBounce,
    // clang-format on
};

inline constexpr int kEaseCount = static_cast<int>(Ease::InOutBounce) + 1;

/// The eased progress at `t`, which is not clamped. Elastic and back overshoot, and in-out elastic misses its ends by
/// 0.0005. Throws std::out_of_range for a value that is not an Ease.
float EvaluateEase(Ease ease, float t);
