#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <limits>

// Space is left-handed: +X right, +Y up, +Z away from the camera. Angles are in degrees. Vectors start as zero, and
// rotations and matrices as the identity.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

/// An axis-aligned rectangle; y grows upward.
struct Rect {
    Vec2 min;
    Vec2 max;

    Vec2 Size() const { return max - min; }
    Vec2 Centre() const { return (min + max) * 0.5f; }
    float Width() const { return max.x - min.x; }
    float Height() const { return max.y - min.y; }
    bool Contains(Vec2 point) const {
        return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
    }
    /// Rectangles that only share an edge do not overlap.
    bool Overlaps(const Rect& other) const {
        return min.x < other.max.x && other.min.x < max.x && min.y < other.max.y && other.min.y < max.y;
    }
    bool operator==(const Rect&) const = default;
};

/// An axis-aligned box.
struct Bounds {
    Vec3 min;
    Vec3 max;

    Vec3 Size() const { return max - min; }
    Vec3 Centre() const { return (min + max) * 0.5f; }
    bool Contains(Vec3 point) const { return glm::clamp(point, min, max) == point; }
    void Include(Vec3 point) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
};

struct Ray {
    Vec3 origin;
    Vec3 direction;

    Vec3 At(float distance) const { return origin + direction * distance; }
};

namespace Math {

inline constexpr float kPi = 3.14159265358979323846f;
inline constexpr float kDegToRad = kPi / 180;
inline constexpr float kRadToDeg = 180 / kPi;
inline constexpr float kInfinity = std::numeric_limits<float>::infinity();

inline const Vec3 kRight{1, 0, 0};
inline const Vec3 kUp{0, 1, 0};
inline const Vec3 kForward{0, 0, 1};

/// Unlike `std::clamp`, accepts a reversed range (the lower limit is tested first).
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> min, std::type_identity_t<T> max) {
    return value < min ? min : (value > max ? max : value);
}
constexpr float Clamp01(float value) {
    return Clamp(value, 0, 1);
}

template <class T>
T LerpUnclamped(const T& a, const T& b, float t) {
    return a + (b - a) * t;
}
template <class T>
    requires std::is_class_v<T>
T Lerp(const T& a, const T& b, float t) {
    return LerpUnclamped(a, b, Clamp01(t));
}
inline float Lerp(float a, float b, float t) {
    return a + (b - a) * Clamp01(t);
}
/// Where `value` lies from `a` to `b`, from 0 to 1; 0 when they are equal.
inline float InverseLerp(float a, float b, float value) {
    return a == b ? 0 : Clamp01((value - a) / (b - a));
}
float SmoothStep(float from, float to, float t);
/// -1 or 1; zero counts as positive.
inline float Sign(float value) {
    return value < 0 ? -1.0f : 1.0f;
}
bool Approximately(float a, float b);

/// Conversions to integer saturate, and take NaN to 0. Rounding takes ties to the even neighbour.
int TruncateToInt(double value);
int RoundToInt(double value);
int FloorToInt(double value);
int CeilToInt(double value);

/// Wraps into [0, length).
float Repeat(float value, float length);
float PingPong(float value, float length);
/// The shortest turn from one angle to another, in (-180, 180].
float DeltaAngle(float from, float to);
float LerpAngle(float from, float to, float t);

float MoveTowards(float current, float target, float maxStep);
Vec3 MoveTowards(Vec3 current, Vec3 target, float maxStep);
/// A critically damped spring that never overshoots; `velocity` is its state between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta,
                 float maxSpeed = kInfinity);
Vec2 SmoothDamp(Vec2 current, Vec2 target, Vec2& velocity, float smoothTime, float delta, float maxSpeed = kInfinity);
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float delta, float maxSpeed = kInfinity);

template <class V>
float SqrLength(const V& vector) {
    return glm::dot(vector, vector);
}
/// Zero for a vector too short to have a direction.
template <class V>
V Normalized(const V& vector) {
    const float length = glm::length(vector);
    return length > 1e-5f && std::isfinite(length) ? vector / length : V(0);
}
template <class V>
V ClampLength(const V& vector, float maxLength) {
    return SqrLength(vector) > maxLength * maxLength ? Normalized(vector) * maxLength : vector;
}
/// The vector's shadow on the floor.
inline Vec3 Flat(Vec3 vector) {
    return {vector.x, 0, vector.z};
}
inline Vec3 WithY(Vec3 vector, float y) {
    return {vector.x, y, vector.z};
}
bool IsFinite(Vec3 vector);
float Angle(Vec3 from, Vec3 to);
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);

/// Turns about Z, then X, then Y. A positive Y turns +Z toward +X; a positive X tips +Z down.
Quat Euler(Vec3 degrees);
inline Quat Euler(float x, float y, float z) {
    return Euler({x, y, z});
}
/// Each angle is in [0, 360).
Vec3 EulerAngles(const Quat& rotation);
Quat AngleAxis(float degrees, Vec3 axis);
/// The identity when `forward` has no direction.
Quat LookRotation(Vec3 forward, Vec3 up = kUp);
Quat FromToRotation(Vec3 from, Vec3 to);
/// Both take the short way round, with `t` clamped.
Quat Slerp(const Quat& a, const Quat& b, float t);
Quat Lerp(const Quat& a, const Quat& b, float t);
float Angle(const Quat& a, const Quat& b);

Mat4 Compose(Vec3 position, const Quat& rotation, Vec3 scale);

} // namespace Math
