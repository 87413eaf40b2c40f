/*
 * Flies an acid ball along a curve to a marked spot and leaves there a puddle that burns the
 * player at intervals. Both objects come from pools, so Setup must reset whatever the last use
 * left behind before they run again. The ball holds its instigator until it lands, since the
 * attack damage is read then and handed to the puddle. After that the puddle runs on its own
 * timers and returns itself to its pool.
 */
#include "combat/zombies/acid.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"

REGISTER_COMPONENT(AcidBall);
REGISTER_COMPONENT(AcidPuddle);

namespace {

constexpr float kArcHeight = 4; ///< Of the control point; the ball rises half as far.
constexpr float kShortestFlight = 0.5f;
constexpr float kLingerSeconds = 0.3f;
constexpr float kAboveFloor = 0.01f;
constexpr float kFirstBurnDelay = 0.05f;
constexpr float kBurnInterval = 1;
constexpr float kPuddleEffectSeconds = 10;
constexpr float kBubblingShare = 0.9f;

} // namespace

void AcidBall::Describe(Fields& fields) {
    fields.Required("m_targetIcon", m_targetIcon);
    fields.Required("m_visual", m_visual);
    fields.Optional("m_splashSound", m_splashSound);
}

void AcidBall::Setup(const ZombiePtr& instigator, Vec3 start, Vec3 end) {
    m_instigator = instigator;
    m_start = start;
    m_end = end;
    m_bezier = (start + end) / 2.0f + Math::kUp * kArcHeight;
    m_reachedTarget = false;
    m_lifeTime = 0;
    // The flight lasts as long as the distance needs at the set speed, but at least half a second:
    // at speed 10, 20 metres take 2 seconds and 3 metres take 0.5, not 0.3.
    m_arrivalTime =
        std::max(kShortestFlight, glm::distance(start, end) / Shortcuts::GameParameters().SpitterProjectileSpeed);
    m_visual->SetActive(true);
    m_targetIcon->SetPosition(end + Math::kUp * kAboveFloor);
    // Without a parent the icon stays on the landing spot while the ball moves.
    m_targetIcon->SetParent(nullptr);
}

void AcidBall::OnUpdate() {
    m_lifeTime += Time::Delta();
    if (!m_reachedTarget) {
        const float t = m_lifeTime / m_arrivalTime;
        // A quadratic Bezier curve: at t = 0.5 the weights are 0.25, 0.5 and 0.25. The last update
        // may take t past 1, but Land hides the visual in the same call.
        Owner().SetPosition((1 - t) * (1 - t) * m_start + 2 * t * (1 - t) * m_bezier + t * t * m_end);
        if (m_lifeTime >= m_arrivalTime || Shortcuts::GameStateManager().State() == EGameState::LOBBY)
            Land();
    } else if (m_lifeTime > m_arrivalTime + kLingerSeconds) {
        // A pooled ball must not keep the zombie's record alive, and its icon has to go back to
        // the pool with it.
        m_instigator = nullptr;
        m_targetIcon->SetParent(Owner());
        MasterPool::ReturnObject(Shortcuts::Get<MasterPoolReference>()->AcidBall, this);
    }
}

void AcidBall::Land() {
    // The random height, within a centimetre, keeps overlapping puddles from lying in exactly the
    // same plane, where they would flicker.
    const Vec3 position = m_end + Math::kUp * (kAboveFloor * Random::Value());
    const Quat flat = Math::Euler(-90, Random::Range(0.0f, 360.0f), 0);
    MasterPool::SpawnObject<AcidPuddle>(Shortcuts::Get<MasterPoolReference>()->AcidPuddle, position, flat)
        ->Setup(m_instigator->AttackDamage);
    Audio::PlayAt(m_splashSound, m_end);
    m_visual->SetActive(false);
    m_reachedTarget = true;
}

void AcidPuddle::Describe(Fields& fields) {
    fields.Required("m_puddleFX", m_puddleFX);
    fields.Optional("m_childParticles", m_childParticles);
}

void AcidPuddle::OnCreate() {
    // Registered once for the pooled object's life, so DryUp is also called on puddles that lie
    // idle in the pool.
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &AcidPuddle::DryUp});
}

void AcidPuddle::Setup(float instigatorAttackDamage) {
    m_attackDamage = instigatorAttackDamage;
    m_damageCooldown = kFirstBurnDelay;
    m_lifespan = Shortcuts::GameParameters().SpitterPuddleLifeSpan;
    // Fits the ten-second effect to the lifespan: 5 seconds play it at speed 2. A lifespan of zero
    // takes speed 1 and avoids the division.
    m_puddleFX->SetSimulationSpeed(m_lifespan > 0 ? kPuddleEffectSeconds / m_lifespan : 1);
    m_puddleFX->Play();
    // The bubbles stop before the puddle goes: with a lifespan of 5 seconds, after 4.5.
    StartRoutine(Bubble(m_lifespan * kBubblingShare));
}

Routine AcidPuddle::Bubble(float seconds) {
    for (const auto& particles : m_childParticles)
        particles->Play();
    co_await Seconds(seconds);
    for (const auto& particles : m_childParticles)
        particles->Stop();
}

void AcidPuddle::OnUpdate() {
    m_lifespan -= Time::Delta();
    m_damageCooldown -= Time::Delta();
    if (m_lifespan <= 0)
        DryUp();
}

void AcidPuddle::DryUp() {
    // Both the timer and the state event lead here; the check keeps an inactive puddle from being
    // returned a second time.
    if (Owner().IsActiveSelf())
        MasterPool::ReturnObject(Shortcuts::Get<MasterPoolReference>()->AcidPuddle, this);
}

void AcidPuddle::OnTriggerStay(Collider& other) {
    // The cooldown runs down even while nobody is in the puddle, so a player who steps in late is
    // burnt at once.
    if (m_damageCooldown >= 0 || other.Layer() != ZombieInfo::PLAYER_LAYER)
        return;
    const Ref<PlayerController> player = other.GetComponent<PlayerController>();
    if (player && Shortcuts::GameStateManager().State() == EGameState::INGAME) {
        m_damageCooldown = kBurnInterval;
        player->TakeDamage(EZombieType::SPITTER, m_attackDamage, 0);
    }
}
