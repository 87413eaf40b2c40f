#include "economy/upgrades/money_fx.h"

#include "core/save/save_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"

REGISTER_COMPONENT(MoneyFXAnchor);
REGISTER_COMPONENT(MoneyFX, 1);

namespace {

/// A coin's top speed is `kReferenceSpeed` for each `kReferenceDistance` between the player and the anchor.
constexpr float kReferenceDistance = 0.3601307f;
constexpr float kReferenceSpeed = 5;
constexpr float kLandedDistanceSquared = 0.0001f;
constexpr float kLingerSeconds = 0.01f;

} // namespace

void MoneyFXAnchor::Describe(Fields& fields) {
    fields.Optional("m_radius", m_radius);
}

void MoneyFX::Describe(Fields& fields) {
    fields.Optional("m_system", m_system);
    fields.Optional("m_easingType", m_easingType);
    fields.Optional("m_startLifetime", m_startLifetime);
    fields.Optional("m_endLifetime", m_endLifetime);
}

void MoneyFX::OnCreate() {
    if (!m_system)
        m_system = GetComponent<ParticleSystem>();
    // Like every effect, it leaves the game's own chances alone.
    RandomGenerator random;
    for (Vec3& offset : m_randomOffsets)
        offset = random.InsideUnitSphere();
    SaveManager::Instance().OnBeforeSave.Add(this, &MoneyFX::SettleAll);
}

void MoneyFX::ConnectTo(const Ref<MoneyFXAnchor>& anchor, Delegate<unsigned> onTargetReached) {
    if (anchor != m_anchorToReach)
        SettleAll();
    m_anchorToReach = anchor;
    m_onTargetReached = std::move(onTargetReached);
    if (!m_system->IsPlaying())
        m_system->Play();
}

void MoneyFX::Emit(unsigned value) {
    EmitOptions coin;
    coin.payload = value;
    m_system->Emit(coin);
    m_currentSpawnedValue += static_cast<int>(value);
}

void MoneyFX::StopFX() {
    m_system->Stop();
}

void MoneyFX::OnLateUpdate() {
    if (!m_anchorToReach)
        return;
    HandleParticleChange(m_system->ParticleCount());
    if (Time::Scale() <= 0)
        return;

    // Reporting can open a room or save the game, so it waits until the particles have been walked.
    m_landed.clear();
    const int carried = Steer();
    for (const int amount : m_landed)
        Report(amount);
    // What is left over belonged to coins that died on the way, or found the emitter full.
    Report(m_currentSpawnedValue - carried);
}

int MoneyFX::Steer() {
    const Vec3 anchor = m_anchorToReach->Position();
    m_speedFactor = glm::distance(Position(), anchor) / kReferenceDistance * kReferenceSpeed;

    int carried = 0;
    std::size_t index = 0;
    for (Particle& coin : m_system->Particles()) {
        const Vec3 offset = m_randomOffsets[index++ % m_randomOffsets.size()] * m_anchorToReach->Radius();
        const Vec3 target = m_system->ToParticleSpace(anchor + offset);
        const Vec3 gap = target - coin.position;
        const float progress = Math::InverseLerp(m_startLifetime, m_endLifetime, coin.Age());
        const float step = Easing::Ease(m_easingType, progress) * m_speedFactor * Time::Delta();
        coin.position = Math::MoveTowards(coin.position, target, step);

        if (coin.payload != 0 && glm::dot(gap, gap) <= kLandedDistanceSquared) {
            coin.remainingLifetime = kLingerSeconds;
            m_landed.push_back(static_cast<int>(std::exchange(coin.payload, 0)));
        }
        carried += static_cast<int>(coin.payload);
    }
    return carried;
}

void MoneyFX::Report(int amount) {
    // A listener that saved the game has had the rest reported already.
    amount = std::min(amount, m_currentSpawnedValue);
    if (amount <= 0)
        return;
    m_currentSpawnedValue -= amount;
    m_onTargetReached(static_cast<unsigned>(amount));
}

void MoneyFX::SettleAll() {
    if (m_currentSpawnedValue <= 0)
        return;
    for (Particle& coin : m_system->Particles())
        coin.payload = 0;
    Report(m_currentSpawnedValue);
}
