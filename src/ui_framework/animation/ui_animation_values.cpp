/*
 * Computes the values that animations move between: ends that may be relative to a saved value,
 * and punches that swing around it. A punch is first built as a list of stops and then read by
 * time; building again replaces the list. Vectors and colours both pass through Vec4, so they
 * share one path.
 */
#include "ui_framework/animation/ui_animation_values.h"

#include "engine/assets/fields.h"

namespace {

constexpr int kMaxSwings = 1000;

} // namespace

inline namespace QuillLib {

void Vector3Relative::Describe(Fields& fields) {
    fields.Optional("Vector3", Vector3);
    fields.Optional("Relative", Relative);
}

Color ColorRelative::GetValue(::Color saved) const {
    if (BlendMode == ColorBlend::REPLACE)
        return Color;
    return BlendMode == ColorBlend::ADD ? saved + Color : saved * Color;
}

void ColorRelative::Describe(Fields& fields) {
    fields.Optional("Color", Color);
    fields.Optional("BlendMode", BlendMode);
}

void PunchPath::Describe(Fields& fields) {
    fields.Optional("Elasticity", Elasticity);
    fields.Optional("Vibrato", Vibrato);
}

void PunchPath::Build(Vec4 saved, Vec4 punch) {
    Elasticity = Math::Clamp01(Elasticity);
    // A Vibrato of 3.9 gives 3 swings. Below 2, or when not finite, it gives 2, the least that can
    // go out and come back.
    const int swings = std::isfinite(Vibrato) ? Math::Clamp(Math::TruncateToInt(Vibrato), 2, kMaxSwings) : 2;
    const float fullStrength = glm::length(punch);
    m_stops.assign(1, saved);
    for (int i = 0; i < swings - 1; ++i) {
        // A punch of length 8 with 4 swings and an Elasticity of 0.5 ends its swings at +8, -3 (6
        // halved), +4 and finally the saved value.
        const float strength = fullStrength * (1 - static_cast<float>(i) / static_cast<float>(swings));
        m_stops.push_back(i % 2 == 0 ? saved + ClampMagnitude(punch, strength)
                                     : saved - ClampMagnitude(punch, strength * Elasticity));
    }
    m_stops.push_back(saved);
}

Vec4 PunchPath::At(EasingType easing, float t) const {
    // The first swing lasts one share of the time, the second two, and so on.
    const std::size_t swings = m_stops.size() - 1;
    // With 4 swings there are 10 shares. At t = 0.5, 5 have passed: the first two swings take 1
    // and 2, and the 2 left over are two thirds of the third.
    float shares = t * (static_cast<float>(swings * (swings + 1)) / 2);
    for (std::size_t swing = 1; t < 1 && swing <= swings; ++swing) {
        const auto length = static_cast<float>(swing);
        if (shares <= length)
            return glm::mix(m_stops[swing - 1], m_stops[swing], Easing::EaseUnclamped(easing, shares / length));
        shares -= length;
    }
    // Reached from t = 1 on, so a punch ends exactly on the saved value.
    return m_stops.back();
}

void Vector3Punch::Describe(Fields& fields) {
    PunchPath::Describe(fields);
    fields.Optional("Punch", Punch);
}

void ColorPunch::InitPunch(Color saved) {
    // With TO, Punch is the colour to reach, so the difference is what swings: saved 0.2 and Punch
    // 0.7 give 0.5, and the first swing ends at 0.7.
    Build(saved.ToVec4(), (PunchMode == QuillLib::PunchMode::TO ? Punch - saved : Punch).ToVec4());
}

Color ColorPunch::GetValue(EasingType easing, float t) const {
    const Vec4 value = At(easing, t);
    return {value.r, value.g, value.b, value.a};
}

void ColorPunch::Describe(Fields& fields) {
    PunchPath::Describe(fields);
    fields.Optional("Punch", Punch);
    fields.Optional("PunchMode", PunchMode);
}

} // namespace QuillLib

// A bare vector is absolute. The lower-case key "relative" marks the short form and is tried
// before the record, whose own field is "Relative".
void Codec<Vector3Relative>::Read(Vector3Relative& value, const Reader& reader) {
    if (!reader.IsObject())
        value = {reader.As<Vec3>(), false};
    else if (reader.Has("relative"))
        value = {reader.Member("relative").As<Vec3>(), true};
    else
        RecordCodec<Vector3Relative>::Read(value, reader);
}
