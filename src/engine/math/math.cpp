/*
 * Supplies the smoothing, wrapping, integer conversion and rotation helpers that are too long for
 * the header. They keep no state; a spring's velocity lives with its caller. The SmoothDamp
 * overloads share one template, the integer conversions all end in TruncateToInt, and the angle
 * helpers rest on Repeat. Angles come in and go out in degrees and are radians only inside.
 */
#include "engine/math/math.h"

namespace {

template <class V>
V DampVector(V current, V target, V& velocity, float smoothTime, float delta, float maxSpeed) {
    // A velocity that is not finite would spoil every later step, since it is carried from call to
    // call.
    if (!std::isfinite(Math::SqrLength(velocity)))
        velocity = V(0);
    // The negated comparison also catches a NaN delta.
    if (!std::isfinite(Math::SqrLength(target)) || !(delta > 0) || !std::isfinite(delta))
        return current;
    if (!std::isfinite(Math::SqrLength(current)))
        return target;

    smoothTime = smoothTime > 1e-4f ? smoothTime : 1e-4f;
    const float omega = 2 / smoothTime;
    const float decay = std::exp(-omega * delta);
    // Limits speed by pretending that the target is nearer: with a maxSpeed of 10 and a smoothTime
    // of 0.5, the spring never sees more than 5 units of offset. An infinite maxSpeed leaves the
    // offset alone.
    const V offset = Math::ClampLength(current - target, maxSpeed * smoothTime);
    // This is the exact solution of the spring over the step, so without clamping two half steps
    // land where one whole step does.
    const V drift = (velocity + omega * offset) * delta;
    const V next = current - offset + (offset + drift) * decay;
    velocity = (velocity - omega * drift) * decay;
    // Positive once the step has passed the target: going from 0 to 1, a next of 1.2 gives 1 *
    // 0.2. It then stops dead on the target.
    if (glm::dot(target - current, next - target) > 0) {
        velocity = V(0);
        return target;
    }
    return next;
}

/// Some direction at a right angle to the unit vector `v`.
Vec3 Perpendicular(Vec3 v) {
    // A nearly vertical vector is crossed with another axis, because its product with up would be
    // close to zero.
    return glm::normalize(glm::cross(v, std::abs(v.y) < 0.9f ? Math::kUp : Math::kRight));
}

} // namespace

namespace Math {

float SmoothStep(float from, float to, float t) {
    t = Clamp01(t);
    return from + (to - from) * t * t * (3 - 2 * t);
}

bool Approximately(float a, float b) {
    // The floor makes two zeros equal, as their relative tolerance is 0 and the comparison is
    // strict.
    return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), std::numeric_limits<float>::min());
}

int TruncateToInt(double value) {
    using Limits = std::numeric_limits<int>;
    // NaN needs its own test, since it would slip through the clamp into an undefined cast.
    return std::isnan(value) ? 0 : static_cast<int>(Clamp<double>(value, Limits::min(), Limits::max()));
}

int RoundToInt(double value) {
    return TruncateToInt(std::nearbyint(value));
}

int FloorToInt(double value) {
    return TruncateToInt(std::floor(value));
}

int CeilToInt(double value) {
    return TruncateToInt(std::ceil(value));
}

float Repeat(float value, float length) {
    // Rounding down wraps negatives upward: -30 in 360 gives 330. A tiny negative can round to the
    // length itself, and a zero length gives NaN; the next line turns both into 0.
    const float wrapped = value - std::floor(value / length) * length;
    return wrapped > 0 && wrapped < length ? wrapped : 0;
}

float PingPong(float value, float length) {
    return length - std::abs(Repeat(value, length * 2) - length);
}

float DeltaAngle(float from, float to) {
    const float turn = Repeat(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}

float LerpAngle(float from, float to, float t) {
    return from + DeltaAngle(from, to) * Clamp01(t);
}

float MoveTowards(float current, float target, float maxStep) {
    return std::abs(target - current) <= maxStep ? target : current + Sign(target - current) * maxStep;
}

Vec3 MoveTowards(Vec3 current, Vec3 target, float maxStep) {
    const float distance = glm::length(target - current);
    // The separate test for zero avoids dividing by it when maxStep is negative.
    return distance == 0 || distance <= maxStep ? target : current + (target - current) / distance * maxStep;
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta, float maxSpeed) {
    return DampVector(current, target, velocity, smoothTime, delta, maxSpeed);
}

Vec2 SmoothDamp(Vec2 current, Vec2 target, Vec2& velocity, float smoothTime, float delta, float maxSpeed) {
    return DampVector(current, target, velocity, smoothTime, delta, maxSpeed);
}

Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float delta, float maxSpeed) {
    return DampVector(current, target, velocity, smoothTime, delta, maxSpeed);
}

bool IsFinite(Vec3 vector) {
    return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}

float Angle(Vec3 from, Vec3 to) {
    from = Normalized(from);
    to = Normalized(to);
    if (from == Vec3(0) || to == Vec3(0))
        return 0;
    // Unlike an arc cosine, this stays accurate near 0 and 180 degrees.
    return std::atan2(glm::length(glm::cross(from, to)), glm::dot(from, to)) * kRadToDeg;
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
    return Angle(from, to) * Sign(glm::dot(axis, glm::cross(from, to)));
}

Quat Euler(Vec3 degrees) {
    const Vec3 radians = degrees * kDegToRad;
    return glm::angleAxis(radians.y, kUp) * glm::angleAxis(radians.x, kRight) * glm::angleAxis(radians.z, kForward);
}

Vec3 EulerAngles(const Quat& rotation) {
    const glm::mat3 axes = glm::mat3_cast(rotation);
    const float level = std::hypot(axes[2].x, axes[2].z);
    // Undoes the order of turns in Euler, so the two must change together. X comes out within 90
    // degrees of level, so Euler(100, 0, 0) reads back as about (80, 180, 180), the same rotation.
    Vec3 radians{std::atan2(-axes[2].y, level), std::atan2(axes[2].x, axes[2].z), std::atan2(axes[0].y, axes[1].y)};
    if (level < 1e-4f) // Straight up or down, the turns about Y and Z are one.
        radians = {radians.x, std::atan2(-axes[0].z, axes[0].x), 0};
    const Vec3 degrees = radians * kRadToDeg;
    const auto wrap = [](float angle) { return std::abs(angle) < 1e-4f ? 0 : Repeat(angle, 360); };
    return {wrap(degrees.x), wrap(degrees.y), wrap(degrees.z)};
}

Quat AngleAxis(float degrees, Vec3 axis) {
    axis = Normalized(axis);
    return axis == Vec3(0) ? Quat() : glm::angleAxis(degrees * kDegToRad, axis);
}

Quat LookRotation(Vec3 forward, Vec3 up) {
    forward = Normalized(forward);
    if (forward == Vec3(0))
        return {};
    const Vec3 right = Normalized(glm::cross(up, forward));
    if (right == Vec3(0))
        return FromToRotation(kForward, forward);
    return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

Quat FromToRotation(Vec3 from, Vec3 to) {
    from = Normalized(from);
    to = Normalized(to);
    const float cosine = glm::dot(from, to);
    if (cosine < -0.99999f)
        return AngleAxis(180, glm::cross(from, Perpendicular(from)));
    // Normalising this gives the half-angle quaternion without trigonometry. For opposite vectors
    // both parts vanish, hence the half turn above.
    return glm::normalize(Quat(1 + cosine, glm::cross(from, to)));
}

Quat Slerp(const Quat& a, const Quat& b, float t) {
    return glm::normalize(glm::slerp(a, b, Clamp01(t)));
}

Quat Lerp(const Quat& a, const Quat& b, float t) {
    t = Clamp01(t);
    // A quaternion and its negative are the same rotation, so the sign is flipped to blend the
    // nearer one.
    return glm::normalize(a * (1 - t) + b * (glm::dot(a, b) < 0 ? -t : t));
}

float Angle(const Quat& a, const Quat& b) {
    const float cosine = std::abs(glm::dot(a, b));
    return cosine > 0.999999f ? 0 : std::acos(cosine) * 2 * kRadToDeg;
}

Mat4 Compose(Vec3 position, const Quat& rotation, Vec3 scale) {
    const glm::mat3 axes = glm::mat3_cast(rotation);
    return {Vec4(axes[0] * scale.x, 0), Vec4(axes[1] * scale.y, 0), Vec4(axes[2] * scale.z, 0), Vec4(position, 1)};
}

} // namespace Math
