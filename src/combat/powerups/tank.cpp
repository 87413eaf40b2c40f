/*
 * Runs the tank ride: a countdown, a turret that follows the player's target, rockets fired at a
 * fixed rate, and a trigger zone that crushes zombies. Init starts the landing effects, the engine
 * sound and the duration bar; OnUpdate then drains the timer and ends the ride through the player
 * controller. The target also comes from that controller, so turret and rockets agree on it. The
 * kill zone works apart from this loop, on physics contacts, and names the tank as the killer.
 */
#include "combat/powerups/tank.h"

#include "combat/h_math_utils.h"
#include "combat/layer_helper.h"
#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "combat/projectiles/bullet_provider.h"
#include "combat/projectiles/rocket_bullet.h"
#include "combat/weapons/recoil.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/ragdoll.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_shake.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/pause_manager.h"
#include "core/util/application_helper.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "ui_framework/widgets/health_bar.h"

REGISTER_COMPONENT(Tank);
REGISTER_COMPONENT(TankKillZone);

namespace {

constexpr float kRocketHeight = 1.5f;
constexpr float kCrushingSpeed = 0.01f;
constexpr float kSlowDownPerZombie = 0.1f;
constexpr float kCrushImpulse = 10;

bool IsInGame() {
    return Shortcuts::GameStateManager().State() == EGameState::INGAME;
}

// Height is dropped before normalizing, so a target above or below does not tilt the turret or the
// rocket.
Vec3 FlatDirection(Vec3 from, Vec3 to) {
    return HMathUtils::FastNormalized(Math::Flat(to - from));
}

} // namespace

void Tank::Describe(Fields& fields) {
    fields.Required("m_rotationTurret", m_rotationTurret);
    fields.Required("m_shootRange", m_shootRange);
    fields.Required("m_fireRate", m_fireRate);
    fields.Optional("m_turretRotationSpeed", m_turretRotationSpeed);
    fields.Required("m_bulletProvider", m_bulletProvider);
    fields.Required("m_bulletSpawn", m_bulletSpawn);
    fields.Required("m_rocketExplosionRadius", m_rocketExplosionRadius);
    fields.Required("m_baseZombieHealthDamageMultiplier", m_baseZombieHealthDamageMultiplier);
    fields.Required("m_fallImpactFX", m_fallImpactFX);
    fields.Required("m_muzzleFlashFX", m_muzzleFlashFX);
    fields.Optional("m_shootSound", m_shootSound);
    fields.Optional("m_tankFallSound", m_tankFallSound);
    fields.Optional("m_tankEngineSound", m_tankEngineSound);
    fields.Required("m_tankPossibleColorsPool", m_tankPossibleColorsPool);
    fields.Required("m_renderersAffectedByColorChange", m_renderersAffectedByColorChange);
}

void Tank::OnCreate() {
    m_equippedTimer = Shortcuts::GameParameters().TankEquippedDuration;
    m_playerController = Shortcuts::Get<PlayerController>();
    // Turns a rate into a pause: 4 shots a second give 0.25 seconds between shots.
    m_delayBetweenShoot = 1 / m_fireRate;
    // Picked once, outside the loop, so that all the parts get the same colour.
    const Color paint = m_tankPossibleColorsPool.PickRandom();
    for (const Ref<Renderer>& renderer : m_renderersAffectedByColorChange)
        renderer->SetColor(paint);
}

void Tank::Init(bool showHealthBar) {
    // The check for an existing bar keeps a second call from attaching another one.
    if (!m_durationBar && showHealthBar && Shortcuts::GameParameters().DisplayPlayerHealthBar)
        m_durationBar = HealthBar::AttachTo(this, Shortcuts::Get<MasterPoolReference>()->TankHealthBar);
    m_fallImpactFX->Play();
    Audio::Play(m_tankFallSound);
    m_engine = Audio::Play(m_tankEngineSound);
    Shortcuts::Get<PauseManager>()->OnPauseChanged.Add(this, &Tank::OnPauseChanged);
    m_hasEnteredIngame = IsInGame();
}

void Tank::OnPauseChanged(bool paused) {
    // Stopping first in both cases means that resuming cannot leave two engine sounds running. An
    // inactive tank stays silent after the pause.
    m_engine.Stop();
    if (!paused && Owner().IsActive())
        m_engine = Audio::Play(m_tankEngineSound);
}

void Tank::OnDestroy() {
    // The pools may already be gone when the scene is torn down, and the bar exists only if Init
    // attached one.
    if (const Ref<MasterPoolReference> pools = Shortcuts::Get<MasterPoolReference>(); pools && m_durationBar)
        m_durationBar->ReturnToPool(pools->TankHealthBar);
    if (!ApplicationHelper::IsQuitting())
        m_engine.Stop();
}

void Tank::OnUpdate() {
    // The flag latches: once the game has been seen in INGAME, the countdown goes on even if the
    // state changes. The update that sets the flag does not yet take any time off.
    if (m_hasEnteredIngame)
        m_equippedTimer -= Time::Delta();
    else
        m_hasEnteredIngame = IsInGame();
    if (m_equippedTimer < 0)
        return m_playerController->DisableTank();

    // Tick comes first so that it runs in each update that gets this far, target or not. The
    // second test guards Shoot, which uses the target without checking it.
    if (m_shootTimer.Tick() && m_playerController->CurrentInfo())
        Shoot();
    TurnTurret();
}

// Without a target the turret swings back to the hull's forward direction. Each frame covers a
// share of the remaining angle: at speed 10 and a frame of 0.02 seconds that is a fifth, so the
// turn slows as it closes in.
void Tank::TurnTurret() {
    const ZombiePtr& target = m_playerController->CurrentInfo();
    const Vec3 direction = target ? FlatDirection(m_playerController->CurrentPosition(), target->Position())
                                  : Math::Flat(Owner().Forward());
    m_rotationTurret->SetRotation(Math::Slerp(m_rotationTurret->Rotation(), Math::LookRotation(direction),
                                              Time::Delta() * m_turretRotationSpeed));
}

// Needs a current target. The direction is worked out afresh from the muzzle, so the rocket heads
// for the zombie even while the turret is still turning. Damage scales with the crowd's base
// health: 100 with a multiplier of 1.5 gives 150.
void Tank::Shoot() {
    m_shootTimer.Restart(m_delayBetweenShoot);
    const Vec3 muzzle = Math::WithY(m_bulletSpawn->Position(), kRocketHeight);
    const Vec3 direction = FlatDirection(muzzle, m_playerController->CurrentInfo()->Position());
    const BulletInfo info{.Owner = this,
                          .Damage = Shortcuts::Get<CrowdController>()->BaseZombieHealth() *
                                    m_baseZombieHealthDamageMultiplier};
    m_bulletProvider->ProvideBullet(muzzle, Math::LookRotation(direction))
        .As<RocketBullet>()
        ->Setup(direction, info, m_rocketExplosionRadius);
    Audio::Play(m_shootSound);
    m_muzzleFlashFX->Play();
    if (const Ref<Recoil> recoil = m_rotationTurret->GetComponentInChildren<Recoil>())
        recoil->Kick();
}

// With 5 seconds left of 20 this gives 0.25. The clamp covers a timer that has dipped below zero,
// and a duration of zero gives 0 instead of a division by zero.
float Tank::GetHealthPercent() const {
    const float duration = Shortcuts::GameParameters().TankEquippedDuration;
    return duration > 0 ? Math::Clamp01(m_equippedTimer / duration) : 0;
}

Vec3 Tank::GetHealthBarPosition() const {
    return m_playerController->GetHealthBarPosition() + Math::kUp;
}

void TankKillZone::Describe(Fields& fields) {
    fields.Required("m_tank", m_tank);
    fields.Required("m_cameraShakeProfile", m_cameraShakeProfile);
    fields.Required("m_impactFX", m_impactFX);
}

void TankKillZone::OnTriggerEnter(Collider& other) {
    PlayerMovement& movement = *Shortcuts::Get<PlayerController>()->PlayerMovement();
    if (movement.Speed() <= kCrushingSpeed || !LayerHelper::IsZombieLayer(other.Layer()))
        return;
    // The speed is taken off before the lookup, so a body on a zombie layer slows the tank even if
    // it is dead or unknown to the crowd.
    movement.SlowDown(kSlowDownPerZombie);
    const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->Find(other);
    if (!zombie || zombie->IsDead())
        return;
    m_impactFX->Play();
    m_cameraShakeProfile->AddTrauma(1);
    // The amount goes in here and the killer in Hit. The largest float is no less than any finite
    // health, so armour of plain hit points makes no difference.
    zombie->ShotLaunched(std::numeric_limits<float>::max());
    zombie->Hit(m_tank);
    ZombieDeath(*zombie);
}

void TankKillZone::OnTriggerStay(Collider& other) {
    // Those that walked up to a standing tank are run over when it sets off.
    if (Shortcuts::Get<CrowdController>()->Find(other))
        OnTriggerEnter(other);
}

// Throws the body the way the zone faces, not away from the point of contact.
void TankKillZone::ZombieDeath(const ZombieInfo& zombie) const {
    Ragdoll::Spawn(zombie)->ApplyImpulse(Owner().Forward() * kCrushImpulse);
}
