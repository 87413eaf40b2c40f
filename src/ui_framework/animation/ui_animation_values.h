#pragma once

#include "core/util/easing.h"
#include "engine/math/color.h"

#include <vector>

class Fields;
class Reader;
template <class T>
struct Codec;

inline namespace QuillLib {

/// An end of a from-to animation. In data: a vector, `{"relative": vector}`, or the record.
struct Vector3Relative {
    Vec3 Vector3;
    bool Relative = false;

    Vec3 GetValueAdded(Vec3 saved) const { return Relative ? Vector3 + saved : Vector3; }
    Vec3 GetValueScaled(Vec3 saved) const { return Relative ? Vector3 * saved : Vector3; }
    void Describe(Fields& fields);
};

struct ColorRelative {
    enum class ColorBlend { REPLACE, ADD, MULTIPLY };

    ::Color Color;
    ColorBlend BlendMode = ColorBlend::REPLACE;

    ::Color GetValue(::Color saved) const;
    void Describe(Fields& fields);
};

/// A shake that swings out to the punch and back past the start, ever weaker and slower, and ends at the start.
class PunchPath {
public:
    float Elasticity = 1; ///< How far it swings back past the start, from 0 to 1.
    float Vibrato = 2;    ///< The number of swings.

    static Vec4 ClampMagnitude(Vec4 vector, float maximum) { return Math::ClampLength(vector, maximum); }

protected:
    void Describe(Fields& fields);
    void Build(Vec4 saved, Vec4 punch);
    Vec4 At(EasingType easing, float t) const;

private:
    std::vector<Vec4> m_stops; ///< The saved value, then where each swing ends.
};

struct Vector3Punch : PunchPath {
    Vec3 Punch;

    void InitPunch(Vec3 saved) { Build({saved, 0}, {Punch, 0}); }
    Vec3 GetValue(EasingType easing, float t) const { return At(easing, t); }
    void Describe(Fields& fields);
};

enum class PunchMode { ADD, TO };

struct ColorPunch : PunchPath {
    Color Punch{0.1f, 0.1f, 0.1f, 0};
    QuillLib::PunchMode PunchMode = QuillLib::PunchMode::ADD;

    void InitPunch(Color saved);
    Color GetValue(EasingType easing, float t) const;
    void Describe(Fields& fields);
};

} // namespace QuillLib

template <>
struct Codec<Vector3Relative> {
    static void Read(Vector3Relative& value, const Reader& reader);
};
