#include "engine/particles/particle_system.h"

#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/particles/particle_painter.h"
#include "engine/render/material.h"
#include "engine/scene/engine.h"

REGISTER_COMPONENT(ParticleSystem);
REGISTER_SHORTHAND("particles", ParticleSystem, "effect");
REGISTER_SHORTHAND("autoplay", ParticleSystem, "autoplay");

/// Runs the systems that have something to do, in the order that they woke.
class ParticleUpdater : public EngineSystem {
public:
    void Add(ParticleSystem& system) { m_awake.emplace_back(system); }

private:
    void Run(FrameStage stage) override {
        if (stage == FrameStage::Animation) {
            ForEach(&ParticleSystem::MoveParticles);
        } else if (stage == FrameStage::Effects) {
            ForEach(&ParticleSystem::EmitDue);
            std::erase_if(m_awake, [](const Ref<ParticleSystem>& system) {
                if (system)
                    system->m_awake = system->m_owesStop;
                return !system || !system->m_awake;
            });
        }
    }

    /// By index, because a listener may wake more systems.
    void ForEach(void (ParticleSystem::*step)()) {
        for (size_t i = 0; i < m_awake.size(); ++i) {
            ParticleSystem* system = m_awake[i].Get();
            try {
                if (system)
                    (system->*step)();
            } catch (...) {
                Log::Exception(system->Owner().Path());
            }
        }
    }

    std::vector<Ref<ParticleSystem>> m_awake;
};

void ParticleSystem::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields.Required("effect", m_effect);
    fields.Optional("autoplay", m_autoplay);
    fields.Optional("unscaled", m_unscaled);
    fields.Optional("speed", m_simulationSpeed);
    fields.Operation("Play", this, &ParticleSystem::Play);
    fields.Operation("Stop", this, &ParticleSystem::Stop);
    fields.Operation("Clear", this, &ParticleSystem::Clear);
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (m_autoplay)
        PlayAlone();
}

void ParticleSystem::OnDisable() {
    StopAlone(ParticleStop::StopEmittingAndClear);
    m_owesStop = false;
    Renderer::OnDisable();
}

Ref<Material> ParticleSystem::DefaultMaterial(int /*slot*/) const {
    return Engine::System<ParticlePainter>().SharedMaterial();
}

namespace {

/// On the object and its active descendants. Guns come here with every shot, so no list is made.
template <class Action>
void ForEachSystem(const Object& object, const Action& action) {
    for (const auto& component : object.Components()) {
        if (auto* system = dynamic_cast<ParticleSystem*>(component.get()))
            action(*system);
    }
    for (const Object* child : object.ChildSpan()) {
        if (child->IsActiveSelf())
            ForEachSystem(*child, action);
    }
}

} // namespace

void ParticleSystem::Play() {
    ForEachSystem(Owner(), [](ParticleSystem& system) { system.PlayAlone(); });
}

void ParticleSystem::Stop(ParticleStop mode) {
    ForEachSystem(Owner(), [mode](ParticleSystem& system) { system.StopAlone(mode); });
}

void ParticleSystem::Clear() {
    ForEachSystem(Owner(), [](ParticleSystem& system) { system.ClearAlone(); });
}

void ParticleSystem::PlayAlone() {
    if (!IsActiveAndEnabled() || (m_emitting && m_effect->loop))
        return;
    m_emitting = true;
    m_time = 0;
    m_lastPosition.reset();
    RestartRound();
    Prewarm();
    Wake();
    Audio::Play(m_effect->sound);
}

void ParticleSystem::StopAlone(ParticleStop mode) {
    m_emitting = false;
    if (mode == ParticleStop::StopEmittingAndClear)
        ClearAlone();
}

void ParticleSystem::ClearAlone() {
    for (ParticleStream& stream : m_streams)
        stream.particles.clear();
}

void ParticleSystem::Wake() {
    m_owesStop = true;
    if (!std::exchange(m_awake, true))
        Engine::System<ParticleUpdater>().Add(*this);
}

bool ParticleSystem::Emit(const EmitOptions& options) {
    Particle* particle = IsActiveAndEnabled() ? Main().Spawn(CurrentOrigin(), StartColor()) : nullptr;
    if (!particle)
        return false;
    particle->position = particle->anchor = options.position.value_or(particle->position);
    particle->axis = options.normal.value_or(particle->axis);
    particle->rotation = options.rotation.value_or(particle->rotation);
    particle->color = options.color.value_or(particle->color);
    particle->payload = options.payload;
    Wake();
    return true;
}

int ParticleSystem::ParticleCount() const {
    size_t count = 0;
    for (const ParticleStream& stream : m_streams)
        count += stream.particles.size();
    return static_cast<int>(count);
}

Vec3 ParticleSystem::ToParticleSpace(Vec3 world) const {
    return m_effect->local ? Owner().InverseTransformPoint(world) : world;
}

void ParticleSystem::SetStartSpeed(float min, float max) {
    const FloatRange authored = MainSettings().speed;
    const float factor = authored.min + authored.max != 0 ? (min + max) / (authored.min + authored.max) : 1;
    for (ParticleStream& stream : Streams())
        stream.speed = {stream.emitter->speed.min * factor, stream.emitter->speed.max * factor};
    Main().speed = {min, max};
}

void ParticleSystem::MoveParticles() {
    const float seconds = FrameSeconds();
    if (seconds <= 0)
        return;
    static const ParticleStream::Plane kFloor;
    std::vector<ParticleStream::Plane> planes;
    for (const Ref<Object>& plane : m_planes) {
        if (plane)
            planes.push_back({plane->Position(), plane->Up()});
    }
    const ParticleStream::Origin origin = CurrentOrigin();
    m_collisions.clear();
    for (ParticleStream& stream : m_streams)
        stream.Step(seconds, origin, planes.empty() ? std::span(&kFloor, 1) : planes, m_collisions);
    if (!m_collisions.empty())
        OnCollision(m_collisions);
}

void ParticleSystem::EmitDue() {
    if (m_emitting) {
        const ParticleEffect& effect = *m_effect;
        const ParticleStream::Origin origin = CurrentOrigin();
        const float seconds = FrameSeconds();
        const Color tint = StartColor();
        for (ParticleStream& stream : m_streams) {
            stream.EmitBursts(m_time, origin, tint);
            if (effect.loop || m_time < effect.duration)
                stream.EmitFlow(seconds, m_lastPosition.value_or(origin.position), origin, tint);
        }
        m_lastPosition = origin.position;
        m_time += seconds;
        if (!effect.loop) {
            m_emitting = m_time < effect.duration || std::ranges::any_of(m_streams, &ParticleStream::HasBurstsLeft);
        } else if (effect.duration > 0 && m_time >= effect.duration) {
            m_time = Math::Repeat(m_time, effect.duration);
            RestartRound();
        }
    }
    if (!IsPlaying() && std::exchange(m_owesStop, false))
        OnStopped();
}

void ParticleSystem::RestartRound() {
    for (ParticleStream& stream : Streams())
        stream.cyclesDone = 0;
}

void ParticleSystem::Prewarm() {
    constexpr float kStep = 0.1f;
    for (float time = 0; time < m_effect->prewarm; time += kStep) {
        const ParticleStream::Origin origin = CurrentOrigin();
        for (ParticleStream& stream : m_streams) {
            stream.EmitFlow(kStep, origin.position, origin, StartColor());
            stream.Step(kStep, origin, {}, m_collisions);
        }
    }
}

std::vector<ParticleStream>& ParticleSystem::Streams() {
    if (m_streams.empty()) {
        for (const ParticleEmitter& emitter : m_effect->emitters)
            m_streams.emplace_back(emitter);
    }
    return m_streams;
}

ParticleStream::Origin ParticleSystem::CurrentOrigin() const {
    if (m_effect->local)
        return {};
    return {Position(), Owner().Rotation(), std::abs(Owner().WorldScale().x)};
}

Mat4 ParticleSystem::ParticlesToWorld() const {
    Mat4 matrix = m_effect->local ? Owner().WorldMatrix() : Mat4(1);
    if (m_effect->local && m_mirrored)
        matrix[0] = -matrix[0];
    return matrix;
}

float ParticleSystem::FrameSeconds() const {
    return (m_unscaled.value_or(m_effect->unscaled) ? Time::UnscaledDelta() : Time::Delta()) * m_simulationSpeed;
}

DrawBounds ParticleSystem::WorldBounds() const {
    Vec3 min(Math::kInfinity), max(-Math::kInfinity);
    for (const ParticleStream& stream : m_streams) {
        for (const Particle& particle : stream.particles) {
            const float reach = particle.size * std::max(stream.emitter->aspect, 1.0f);
            min = glm::min(min, particle.position - reach);
            max = glm::max(max, particle.position + reach);
        }
    }
    return min.x > max.x ? DrawBounds{Position()} : DrawBounds::Between(min, max).Transformed(ParticlesToWorld());
}

void ParticleSystem::Draw(DrawContext& context) {
    Engine::System<ParticlePainter>().Paint(context, *GetMaterial(), m_streams, ParticlesToWorld());
}
