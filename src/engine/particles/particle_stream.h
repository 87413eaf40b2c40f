#pragma once

#include "engine/particles/particle.h"
#include "engine/particles/particle_effect.h"

#include <span>

/// One emitter of a playing effect: its live particles, its place in the schedule, and the settings that code changed.
struct ParticleStream {
    /// Where the effect is, in the space that it is simulated in.
    struct Origin {
        Vec3 position{0};
        Quat rotation{1, 0, 0, 0};
        float scale = 1;
    };
    struct Plane {
        Vec3 point{0};
        Vec3 normal{0, 1, 0};
    };

    explicit ParticleStream(const ParticleEmitter& settings);

    /// Null when it is full. `tint` is for an emitter without a colour of its own.
    Particle* Spawn(const Origin& origin, Color tint);
    /// Spawns the bursts that are due at `time` into the round.
    void EmitBursts(float time, const Origin& origin, Color tint);
    /// Spawns what the rates yield over a frame in which the origin came from `previous`.
    void EmitFlow(float seconds, Vec3 previous, const Origin& origin, Color tint);
    bool HasBurstsLeft() const { return burst > 0 && cyclesDone < cycles; }
    /// Ages and moves the particles, and appends their hits to `collisions`.
    void Step(float seconds, const Origin& origin, std::span<const Plane> planes,
              std::vector<ParticleCollision>& collisions);

    const ParticleEmitter* emitter;
    std::vector<Particle> particles; ///< Oldest first.
    int burst;
    int cycles;
    FloatRange speed;
    float speedLimit;
    int cyclesDone = 0;
    float turn = 0; ///< How far round a ring or fan the last particle started, from 0 to 1.
    float owed = 0; ///< The fraction of a particle that the rates have built up.
};
