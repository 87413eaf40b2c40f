/*
 * Runs the thrown and falling powerups: air strike, meteor, mine and stun grenade. Setup has to be
 * called after creation, since it takes the parameters and starts the flight. The air strike and
 * the meteor are routines built on Fall and share Smite and ShowImpact, while the mine and the
 * grenade fly by Throw and act on landing or later. Each one destroys its own object when it is
 * done.
 */
#include "combat/powerups/powerup_effects.h"

#include "combat/effects/return_to_pool.h"
#include "combat/player/player_controller.h"
#include "combat/projectiles/curved_path.h"
#include "combat/projectiles/explosion.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_shake.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigidbody.h"
#include "engine/platform/haptics.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(AirStrike);
REGISTER_COMPONENT(MeteorShower);
REGISTER_COMPONENT(Mine);
REGISTER_COMPONENT(StunGrenade);

namespace {

constexpr float kHeightVariation = 0.5f;
constexpr float kTrailDelay = 0.05f; ///< Or the jump to the start would leave a trail too.
constexpr float kStrikeWarningSeconds = 1;
constexpr float kCraterSeconds = 2;
constexpr float kMeteorLingerSeconds = 2.5f;
constexpr float kDetectionSeconds = 0.2f;

MasterPoolReference& Pools() {
    return *Shortcuts::Get<MasterPoolReference>();
}

/// From the middle of a zone of that radius to where something falls.
Vec3 Scatter(float strikeRadius) {
    // The direction is brought to length 1, so a hit lands exactly a third of the radius from the
    // middle, never on it: a radius of 6 gives 2 units.
    const Vec2 direction = Math::Normalized(Random::InsideUnitCircle());
    return Vec3(direction.x, 0, direction.y) * strikeRadius / 3.0f;
}

} // namespace

void PowerupEffect::Describe(Fields& fields) {
    fields.Optional("m_easeType", m_easeType);
    fields.Optional("m_throwSound", m_throwSound);
    fields.Required("m_zombieLayerMask", m_zombieLayerMask);
    fields.Required("m_shakeProfile", m_shakeProfile);
}

Tween PowerupEffect::Throw(Vec3 targetPoint, float pathDuration, float projectileHeight) {
    Audio::PlayAt(m_throwSound, Position());
    // The top of the arc varies by half a unit either way, so a height of 3 gives 2.5 to 3.5. The
    // tween is returned so that the caller can attach what happens on landing.
    const float apex = Random::Range(projectileHeight - kHeightVariation, projectileHeight + kHeightVariation);
    return FlyCurvedPath(Owner(), targetPoint, apex, pathDuration).Ease(m_easeType);
}

Routine PowerupEffect::Fall(Vec3 from, Vec3 to, float seconds, SoundName sound, Ref<ParticleSystem> trails) {
    Owner().SetPositionAndRotation(from, Math::LookRotation(to - from));
    Audio::PlayAt(sound, from);
    const Tween flight = Tween::Position(Owner(), to, seconds).Ease(m_easeType);
    co_await Seconds(kTrailDelay);
    trails->Play();
    // The flight has been running during the trail delay, so the fall takes the given seconds in
    // total and the trails stop on arrival.
    co_await flight;
    trails->Stop();
}

void PowerupEffect::Smite(const Explosion& explosion, float damage) {
    explosion.ForEachZombie([&](ZombieInfo& zombie) {
        // Each zombie takes the larger of a third of its full health and the given damage. With a
        // damage of 60, one with 300 health loses 100 and one with 90 loses 60, so strong zombies
        // feel it too.
        explosion.HitZombie(zombie, Shortcuts::Get<PlayerController>(), std::max(zombie.MaxHealth / 3, damage));
    });
}

void PowerupEffect::ShowImpact(const Explosion& explosion, float effectScale, const SoundName& sound) const {
    explosion.ShowScaled(Pools().StrikeExplosionFX, effectScale);
    Audio::PlayAt(sound, explosion.centre);
    Haptics::Play(HapticPreset::Selection);
    m_shakeProfile->AddTrauma(1);
}

void AirStrike::Describe(Fields& fields) {
    PowerupEffect::Describe(fields);
    fields.Optional("m_explosionSound", m_explosionSound);
    fields.Optional("m_missileSound", m_missileSound);
    fields.Optional("m_airStrikeStartSound", m_airStrikeStartSound);
    fields.Required("m_GroundTargetFX", m_GroundTargetFX);
    fields.Required("m_missile", m_missile);
    fields.Required("m_missileTrails", m_missileTrails);
    fields.Required("m_damageOutput", m_damageOutput);
}

void AirStrike::Setup(Vec3 targetPoint, float pathDuration, float projectileHeight) {
    m_initialTarget = targetPoint;
    m_initialDuration = pathDuration;
    m_initialHeight = projectileHeight;
    StartRoutine(StrikeRoutine());
}

Routine AirStrike::StrikeRoutine() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    m_totalStrikes = parameters.TotalStrikes;
    m_strikeRadius = parameters.StrikeZoneRadius;
    m_explosionRadius = parameters.StrikeExplosionRadius;
    m_explosionVFXRadius = m_explosionRadius * 0.5f;
    // This scales the field itself, so the routine may run only once per object. A second Setup
    // would multiply the damage again.
    m_damageOutput *= parameters.StrikeDamageMultiplier;
    const Vec3 sky = m_initialTarget + Math::kUp * m_initialHeight;

    const Ref<ParticleSystem> groundTarget = Instantiate(m_GroundTargetFX, m_initialTarget);
    groundTarget->Owner().SetLocalScale(m_strikeRadius);
    Audio::Play(m_airStrikeStartSound);
    // The missile stays hidden during the warning, while the marker on the ground shows the zone
    // at the size of its radius.
    m_missile->SetActive(false);
    co_await Seconds(kStrikeWarningSeconds);
    m_missile->SetActive(true);

    // One missile object serves all strikes, as Fall puts it back in the sky each time. The count
    // is checked after the hit, so at least one missile falls even if the total is zero.
    do {
        co_await Fall(sky, m_initialTarget + Scatter(m_strikeRadius), m_initialDuration, m_missileSound,
                      m_missileTrails);
        Log::Info("Target Reached");
        const Explosion explosion(Position(), m_explosionRadius * 0.5f, m_zombieLayerMask);
        // Once the player is dead, the remaining missiles still fall and explode, but hurt no
        // zombie.
        if (!Shortcuts::Get<PlayerController>()->IsDead())
            Smite(explosion, m_damageOutput);
        ShowImpact(explosion, m_explosionVFXRadius, m_explosionSound);
    } while (++m_currentStrikes < m_totalStrikes);
    groundTarget->Owner().Destroy();
    Owner().Destroy();
}

void MeteorShower::Describe(Fields& fields) {
    PowerupEffect::Describe(fields);
    fields.Optional("m_strikeRadius", m_strikeRadius);
    fields.Optional("m_explosionRadius", m_explosionRadius);
    fields.Optional("m_meteorImpactSound", m_meteorImpactSound);
    fields.Optional("m_meteorSound", m_meteorSound);
    fields.Optional("m_showerStartSound", m_showerStartSound);
    fields.Required("m_mesh", m_mesh);
    fields.Required("m_meteorTrails", m_meteorTrails);
    fields.Required("m_damageOutput", m_damageOutput);
}

void MeteorShower::Setup(const Ref<Object>& playerTransform, float pathDuration) {
    m_initialTarget = playerTransform;
    // Everything about the path grows with the radius: 10 with a path duration of 2 gives a fall
    // of 2 seconds from a height of 20, starting 15 to the side.
    m_initialDuration = m_strikeRadius / 10 * pathDuration;
    m_initialHeight = m_strikeRadius * 2;
    m_offset = m_strikeRadius * 1.5f;
    StartRoutine(MeteorRoutine());
}

Routine MeteorShower::MeteorRoutine() {
    Audio::Play(m_showerStartSound);
    // The position is read once, so the meteor does not follow a player who moves on.
    const Vec3 centre = m_initialTarget->Position();
    const Vec3 scatter = Scatter(m_strikeRadius);
    // The start shares its z with the landing point, so the meteor comes in slanting along x only.
    const Vec3 sky = centre + Vec3(m_offset, m_initialHeight, scatter.z);
    co_await Fall(sky, centre + scatter, m_initialDuration, m_meteorSound, m_meteorTrails);

    // The template is kept because the pool needs it to take the crater back.
    const Ref<Object> craterTemplate = Pools().ButcherGroundSmashEffect;
    const Ref<ParticleSystem> crater = PlayPooledEffect(craterTemplate, Position());
    const Explosion explosion(Position(), m_explosionRadius * 0.5f, m_zombieLayerMask);
    Smite(explosion, m_damageOutput);
    ShowImpact(explosion, m_explosionRadius * 0.25f, m_meteorImpactSound);
    // Only the mesh disappears at once. The object has to outlive the crater's 2 seconds, as its
    // routine returns the crater to the pool, and so it stays for 2.5.
    m_mesh->SetEnabled(false);
    Owner().DestroyAfter(kMeteorLingerSeconds);
    co_await Seconds(kCraterSeconds);
    MasterPool::ReturnObject(craterTemplate, crater);
}

void Mine::Describe(Fields& fields) {
    PowerupEffect::Describe(fields);
    fields.Required("m_meshCollider", m_meshCollider);
    fields.Required("m_groundLayerMask", m_groundLayerMask);
    fields.Optional("m_explosionSound", m_explosionSound);
    fields.Optional("m_armSound", m_armSound);
    fields.Required("m_damageFactor", m_damageFactor);
}

void Mine::OnCreate() {
    m_rigidBody = GetComponent<Rigidbody>();
    // Mines still lying around when the lobby opens go off for show, without hurting anyone.
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &Mine::FakeExplode});
}

void Mine::Setup(Vec3 targetPoint, float pathDuration, const Ref<IZombieKiller>& owner, float projectileHeight) {
    m_explosionRadius = Shortcuts::GameParameters().MineExplosionRadius;
    m_zombieDetectionRadius = Shortcuts::GameParameters().MineTriggerRadius;
    m_owner = owner;
    const bool isFirstLevel = Shortcuts::LevelManager().CurrentLevelIndex() == 0;
    // Outside the first level the damage follows the crowd's base health: 100 with a factor of 2
    // gives 200.
    m_damage = isFirstLevel ? 0 : Shortcuts::Get<CrowdController>()->BaseZombieHealth() * m_damageFactor;
    // The end of the throw only straightens the mine. Touching the ground is what arms it, in
    // OnContactBegin.
    Throw(targetPoint, pathDuration, projectileHeight).OnComplete([this] { LieFlat(); });
}

void Mine::LieFlat() {
    Owner().SetPositionAndRotation(Math::Flat(Position()), Quat());
}

void Mine::OnContactBegin(const Contact& contact) {
    // Being kinematic doubles as the mark of an armed mine, so later contacts are ignored and only
    // one detection routine starts.
    if (!m_groundLayerMask.Contains(contact.other->Layer()) || m_rigidBody->IsKinematic())
        return;
    m_rigidBody->SetKinematic(true);
    LieFlat();
    m_meshCollider->SetEnabled(false);
    Audio::PlayAt(m_armSound, Position());
    StartRoutine(DetectionRoutine());
}

Routine Mine::DetectionRoutine() {
    // Looks before it waits, so a zombie already in range sets the mine off at once. The wait is
    // in real time, which slowed game time does not stretch.
    while (Physics::OverlapSphere(Position(), m_zombieDetectionRadius, m_zombieDetectionColliders, m_zombieLayerMask) ==
           0)
        co_await RealSeconds(kDetectionSeconds);
    // The trigger and the blast have separate radii, so zombies beyond the one that stepped close
    // can be hit too. The damage comes first, because FakeExplode destroys the mine.
    Explosion(Position(), m_explosionRadius, m_zombieLayerMask).HitZombies(m_owner, m_damage, 0);
    FakeExplode();
}

// Shows, sounds and shakes like a real blast but deals no damage, which lets both the detection
// and the entry to the lobby end in it.
void Mine::FakeExplode() {
    const Explosion explosion(Position(), m_explosionRadius, m_zombieLayerMask);
    explosion.Show(Pools().RocketExplosionFX, m_explosionRadius);
    Audio::PlayAt(m_explosionSound, explosion.centre);
    explosion.Rumble(m_shakeProfile);
    Owner().Destroy();
}

void StunGrenade::Describe(Fields& fields) {
    PowerupEffect::Describe(fields);
    fields.Optional("m_explosionSound", m_explosionSound);
}

void StunGrenade::Setup(Vec3 targetPoint, float pathDuration, float projectileHeight) {
    m_stunDuration = Shortcuts::GameParameters().StunDuration;
    m_explosionRadius = Shortcuts::GameParameters().StunExplosionRadius;
    Throw(targetPoint, pathDuration, projectileHeight).OnComplete([this] { Explode(); });
}

void StunGrenade::Explode() {
    Log::Info("Target Reached");
    const Explosion explosion(Position(), m_explosionRadius, m_zombieLayerMask);
    // The blast sets a stun time on the zombies in its radius and deals no damage here.
    explosion.ForEachZombie([this](ZombieInfo& zombie) { zombie.SetStunDuration(m_stunDuration); });
    explosion.Show(Pools().StunExplosionFX, m_explosionRadius);
    Audio::PlayAt(m_explosionSound, explosion.centre);
    explosion.Rumble(m_shakeProfile);
    Owner().Destroy();
}
