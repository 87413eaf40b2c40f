#include "engine/particles/particle_stream.h"

#include "engine/math/random.h"
#include "engine/scene/engine.h"

namespace {

constexpr float kGroundClearance = 0.06f; ///< Keeps flat particles clear of floor tiles and paths.
constexpr float kLongestTrailStep = 6;    ///< Metres. A longer move in one frame is a teleport and leaves no trail.
constexpr float kBounceFriction = 0.6f;
constexpr float kSwayRate = 4; ///< Radians a second.

/// Particles have their own generator, so that what is seen never changes what happens.
struct ParticleChance : EngineSystem {
    RandomGenerator random;
};

struct Launch {
    Vec3 position;
    Vec3 direction;
};

Vec3 WithinCone(Vec3 axis, float degrees, RandomGenerator& random) {
    const float height = random.Range(std::cos(degrees * Math::kDegToRad), 1.0f);
    const float width = std::sqrt(std::max(0.0f, 1 - height * height));
    const float turn = random.Range(0.0f, 2 * Math::kPi);
    return Math::FromToRotation(Math::kUp, axis) * Vec3(width * std::cos(turn), height, width * std::sin(turn));
}

Launch OnFrame(Vec3 box, RandomGenerator& random) {
    const float side = Math::Sign(random.Range(-1.0f, 1.0f));
    const float along = random.Range(-0.5f, 0.5f);
    if (random.Range(0.0f, box.x + box.y) < box.x)
        return {box * Vec3(along, 0.5f * side, 0), {0, side, 0}};
    return {box * Vec3(0.5f * side, along, 0), {side, 0, 0}};
}

/// `turn`, from 0 to 1, says how far round a ring or fan to start.
Launch PickLaunch(const ParticleEmitter& emitter, float turn, RandomGenerator& random) {
    switch (emitter.from) {
    case EmitterShape::Ball:
    case EmitterShape::Dome: {
        const Vec3 outward = WithinCone(Math::kUp, emitter.from == EmitterShape::Ball ? 180 : 90, random);
        return {outward * emitter.radius * std::sqrt(random.Value()), outward};
    }
    case EmitterShape::Ring: {
        const Vec3 outward = Math::AngleAxis(360 * turn, Math::kUp) * Math::kForward;
        return {outward * emitter.radius, outward};
    }
    case EmitterShape::Fan: {
        const float spread = emitter.spread > 0 ? emitter.spread : 180;
        const Vec3 outward = Math::AngleAxis(spread * (2 * turn - 1), Math::kForward) * Math::kUp;
        return {outward * emitter.radius, outward};
    }
    case EmitterShape::Cone:
        return {random.InsideUnitSphere() * emitter.radius, WithinCone(emitter.direction, emitter.spread, random)};
    case EmitterShape::Box:
        return {emitter.box * (Vec3{random.Value(), random.Value(), random.Value()} - 0.5f),
                WithinCone(emitter.direction, emitter.spread, random)};
    case EmitterShape::Frame:
        return OnFrame(emitter.box, random);
    }
    return {};
}

Color PickColor(const ParticleEmitter& emitter, Color tint, RandomGenerator& random) {
    const std::vector<Color>& colors = emitter.color.colors;
    return colors.empty() ? tint : colors[random.Range(0, static_cast<int>(colors.size()))];
}

void Collide(Particle& particle, const ParticleEmitter& emitter, float bounce, const ParticleStream::Plane& plane,
             std::vector<ParticleCollision>& collisions) {
    constexpr float kRestingSpeed = 1; ///< Slower than this, a particle is lying there and not striking.
    const float height = glm::dot(particle.position - plane.point, plane.normal);
    const float approach = -glm::dot(particle.velocity, plane.normal);
    const float radius = 0.5f * particle.size;
    if (height >= radius || approach <= 0)
        return;
    if (emitter.dieOnHit || approach > kRestingSpeed)
        collisions.push_back({particle.position - plane.normal * height, plane.normal});
    particle.position += plane.normal * (radius - height);
    particle.velocity =
        (particle.velocity + plane.normal * approach) * kBounceFriction + plane.normal * approach * bounce;
    particle.spin *= kBounceFriction;
    if (emitter.dieOnHit)
        particle.remainingLifetime = 0;
}

} // namespace

ParticleStream::ParticleStream(const ParticleEmitter& settings)
    : emitter(&settings), burst(settings.burst), cycles(settings.cycles), speed(settings.speed),
      speedLimit(settings.speedLimit) {}

Particle* ParticleStream::Spawn(const Origin& origin, Color tint) {
    if (std::ssize(particles) >= emitter->max)
        return nullptr;
    RandomGenerator& random = Engine::System<ParticleChance>().random;
    const auto pick = [&random](FloatRange range) { return random.Range(range.min, range.max); };
    // Steps of about the golden angle fill a circle evenly, where chance would leave clumps and gaps.
    turn = Math::Repeat(turn + random.Range(0.61f, 0.626f), 1);
    const Launch launch = PickLaunch(*emitter, turn, random);

    Particle& particle = particles.emplace_back();
    particle.position = origin.position + origin.rotation * (emitter->offset + launch.position) * origin.scale;
    if (emitter->grounded)
        particle.position.y = kGroundClearance;
    particle.anchor = particle.position;
    particle.velocity = origin.rotation * launch.direction * pick(speed) * origin.scale;
    particle.lifetime = particle.remainingLifetime = pick(emitter->life);
    particle.size = pick(emitter->size) * origin.scale;
    particle.rotation = pick(emitter->rotation);
    particle.spin = pick(emitter->spin);
    if (emitter->IsSolid())
        particle.axis = random.OnUnitSphere();
    particle.color = PickColor(*emitter, tint, random);
    particle.variation = random.Value();
    return &particle;
}

void ParticleStream::EmitBursts(float time, const Origin& origin, Color tint) {
    for (; HasBurstsLeft() && emitter->at + emitter->interval * static_cast<float>(cyclesDone) <= time; ++cyclesDone) {
        for (int i = 0; i < std::min(burst, emitter->max); ++i)
            Spawn(origin, tint);
    }
}

void ParticleStream::EmitFlow(float seconds, Vec3 previous, const Origin& origin, Color tint) {
    if (glm::distance(previous, origin.position) > kLongestTrailStep)
        previous = origin.position;
    const float moved = glm::distance(previous, origin.position) / std::max(origin.scale, 0.01f);
    owed = std::min(owed + emitter->rate * seconds + emitter->perMetre * moved, static_cast<float>(emitter->max));
    const int count = Math::FloorToInt(owed);
    owed -= static_cast<float>(count);
    // Spread along the way, so that a fast rocket leaves a line and not a row of clumps.
    Origin along = origin;
    for (int i = 1; i <= count; ++i) {
        along.position = Math::Lerp(previous, origin.position, static_cast<float>(i) / static_cast<float>(count));
        Spawn(along, tint);
    }
}

void ParticleStream::Step(float seconds, const Origin& origin, std::span<const Plane> planes,
                          std::vector<ParticleCollision>& collisions) {
    if (particles.empty())
        return;
    const float kept = std::exp(-emitter->drag * seconds);
    const float fall = emitter->gravity * origin.scale * seconds;
    const float sway = emitter->sway * origin.scale * seconds;
    for (Particle& particle : particles) {
        particle.remainingLifetime -= seconds;
        particle.velocity.y -= fall;
        if (sway != 0)
            particle.velocity.x += sway * std::sin(particle.remainingLifetime * kSwayRate + particle.variation * 100);
        particle.velocity = Math::ClampLength(particle.velocity * kept, speedLimit);
        particle.position += particle.velocity * seconds;
        particle.rotation += particle.spin * seconds;
        if (const std::optional<float>& bounce = emitter->bounce) {
            for (const Plane& plane : planes)
                Collide(particle, *emitter, *bounce, plane, collisions);
        }
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.remainingLifetime <= 0; });
}
