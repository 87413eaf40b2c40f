#pragma once

#include "engine/assets/asset.h"
#include "engine/audio/sound_name.h"
#include "engine/math/curve.h"

class Model;

/// What a particle looks like, unless it is an icon or a model. All but the cube are flat.
enum class ParticleLook {
    Dot, ///< A soft glow.
    Disc,
    Ring,
    Spark,
    Star,
    Streak,
    Puff,
    Flame,
    Splat,
    Square,
    Arc,
    Bolt,
    Rays,
    Beam,
    Crack,
    Target,
    Arrow,
    Cube,
};

enum class ParticleFacing {
    Camera,
    Velocity, ///< Faces the camera with its top pointing the way that it flies.
    Floor,
    Upright, ///< Stands on its position and turns only about the vertical.
};

/// Where particles start and which way they fly.
enum class EmitterShape {
    Ball,  ///< Within `radius`, outward.
    Dome,  ///< The upper half of that.
    Ring,  ///< On a level circle of `radius`, outward.
    Fan,   ///< On a circle in the XY plane, outward, within `spread` of straight up (all round when it is 0).
    Cone,  ///< Within `radius`, along `direction` give or take `spread`.
    Box,   ///< Within `box`, likewise.
    Frame, ///< On the edge of `box` in the XY plane, outward.
};

/// Authored as one number or as `[min, max]`.
struct FloatRange {
    float min = 0;
    float max = 0;
};

/// Values evenly spaced over a particle's life, joined by straight lines.
struct LifeCurve {
    std::vector<float> values;

    float At(float age, float whenEmpty) const;
};

/// Particles take one of these at random. Authored as one colour or as a list.
struct ColorChoice {
    std::vector<Color> colors;
};

/// One kind of particle of an effect; docs/effects.md explains each field. Lengths are in the object's units, so that
/// its scale scales the whole effect; times are in seconds and angles in degrees.
struct ParticleEmitter {
    int burst = 0;
    int cycles = 1;
    float at = 0;
    float interval = 0.1f;
    float rate = 0;
    float perMetre = 0;
    int max = 48;

    EmitterShape from = EmitterShape::Ball;
    Vec3 offset{0};
    float radius = 0;
    Vec3 box{0};
    Vec3 direction{0, 1, 0};
    float spread = 0;
    bool grounded = false;

    FloatRange life{1, 1};
    FloatRange speed;
    FloatRange size{1, 1};
    FloatRange rotation;
    FloatRange spin;

    float gravity = 0;
    float drag = 0;
    float speedLimit = Math::kInfinity;
    float sway = 0;
    std::optional<float> bounce;
    bool dieOnHit = false;

    ParticleLook look = ParticleLook::Dot;
    std::string icon;
    Ref<Model> model;
    ParticleFacing facing = ParticleFacing::Camera;
    float aspect = 1;
    float stretch = 0;
    float flutter = 0;
    float glow = 0;
    ColorChoice color;
    Gradient ramp;
    LifeCurve grow;
    LifeCurve fade;
    LifeCurve erode;

    char32_t iconCode = 0; ///< Decoded from `icon` at load.

    bool IsSolid() const { return look == ParticleLook::Cube || model; }
    void Describe(Fields& fields);
};

/// A file of `assets/particles/`: emitters that play together, drawn in their order.
class ParticleEffect : public Asset {
public:
    static constexpr std::string_view kFolder = "particles";

    std::vector<ParticleEmitter> emitters;
    float duration = 0; ///< How long `rate` and `perMetre` last; in a loop, the time between rounds of bursts.
    float prewarm = 0;  ///< Seconds that its rates seem to have run already when it starts.
    bool loop = false;
    bool local = false;    ///< Whether live particles move with the object.
    bool unscaled = false; ///< Whether it runs on unscaled time.
    Color color;           ///< Of the emitters that have none of their own.
    SoundName sound;       ///< Heard flat, whenever it is played.

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
};
