#pragma once

#include "engine/particles/particle_stream.h"
#include "engine/render/renderer.h"

enum class ParticleStop {
    StopEmitting, ///< Live particles go on to their end.
    StopEmittingAndClear,
};

/// What `ParticleSystem::Emit` sets instead of the emitter's own choice.
struct EmitOptions {
    std::optional<Vec3> position; ///< In the system's space.
    std::optional<Vec3> normal;   ///< Of the surface that a floor-facing particle lies on.
    std::optional<float> rotation;
    std::optional<Color> color;
    std::uint32_t payload = 0;
};

/// Plays a `ParticleEffect` at its object, in the world or inside a canvas. In data: `"particles": "blasts/explosion"`,
/// with `"autoplay": true` if it should play whenever it is enabled. Deactivating it stops and clears it, silently.
///
/// Particles move before the late hooks and are drawn as those leave them; the effect's own emission follows the late
/// hooks. A system that is not playing costs nothing. Whatever speaks of one emitter means the effect's first.
class ParticleSystem : public Renderer {
public:
    /// Raised once the last particle has gone after emission ended, never from inside a call.
    Event<> OnStopped;
    /// The hits of one frame, from emitters that have `bounce`.
    Event<std::span<const ParticleCollision>> OnCollision;

    const Ref<ParticleEffect>& Effect() const { return m_effect; }

    /// These three also reach the active systems below this object. `Play` starts the effect over and keeps the live
    /// particles; it leaves a loop alone that is already emitting.
    void Play();
    void Stop(ParticleStop mode = ParticleStop::StopEmitting);
    void Clear();
    bool IsEmitting() const { return m_emitting; }
    /// Whether it is emitting or has live particles.
    bool IsPlaying() const { return m_emitting || ParticleCount() > 0; }

    /// Adds one particle now, playing or not. False when the system is inactive or the emitter is full.
    bool Emit(const EmitOptions& options = {});
    /// The emitter's live particles, oldest first, to read or change in place. Emitting invalidates the span.
    std::span<Particle> Particles() { return Main().particles; }
    /// Of all emitters.
    int ParticleCount() const;
    /// Converts a world position into the space that `Particles` are in.
    Vec3 ToParticleSpace(Vec3 world) const;

    /// For new particles of the emitters that have no colour of their own.
    Color StartColor() const { return GetColor(); }
    void SetStartColor(Color color) { SetColor(color); }
    /// The longest that the emitter gives.
    float StartLifetime() const { return MainSettings().life.max; }
    /// The other emitters' speeds change in proportion.
    void SetStartSpeed(float min, float max);
    void SetSpeedLimit(float limit) { Main().speedLimit = limit; }
    int BurstCycles() { return Main().cycles; }
    float BurstInterval() const { return MainSettings().interval; }
    void SetBurstCycles(int cycles) { Main().cycles = cycles; }
    void SetBurstCount(int particlesPerCycle) { Main().burst = particlesPerCycle; }
    void SetSimulationSpeed(float speed) { m_simulationSpeed = speed; }
    void SetUnscaledTime(bool unscaled) { m_unscaled = unscaled; }
    /// Flips a local effect from left to right, for a backhand slash.
    void SetMirrored(bool mirrored) { m_mirrored = mirrored; }
    /// The plane through the object, facing its up. Without any, particles bounce on y = 0.
    void AddCollisionPlane(const Ref<Object>& plane) { m_planes.push_back(plane); }

    bool IsBlank() const override { return ParticleCount() == 0; }
    DrawBounds WorldBounds() const override;
    void Draw(DrawContext& context) override;

private:
    friend class ParticleUpdater;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    Ref<Material> DefaultMaterial(int slot) const override;
    Color DefaultColor() const override { return m_effect->color; }

    void PlayAlone();
    void StopAlone(ParticleStop mode);
    void ClearAlone();
    void Wake();
    void MoveParticles();
    void EmitDue();
    void RestartRound();
    void Prewarm();

    std::vector<ParticleStream>& Streams();
    ParticleStream& Main() { return Streams().front(); }
    const ParticleEmitter& MainSettings() const { return m_effect->emitters.front(); }
    ParticleStream::Origin CurrentOrigin() const;
    Mat4 ParticlesToWorld() const;
    float FrameSeconds() const;

    Ref<ParticleEffect> m_effect;
    bool m_autoplay = false;
    std::optional<bool> m_unscaled;
    float m_simulationSpeed = 1;
    bool m_mirrored = false;

    std::vector<ParticleStream> m_streams;
    std::vector<Ref<Object>> m_planes;
    std::vector<ParticleCollision> m_collisions;
    std::optional<Vec3> m_lastPosition;
    float m_time = 0; ///< Into the effect, or into the round of a loop.
    bool m_emitting = false;
    bool m_awake = false; ///< Whether the updater has it on its list.
    bool m_owesStop = false;
};
