/*
 * Sprays a wedge in front of the wielder or drone and acts on each zombie found there. Every shot
 * passes through ShootAux, which keeps the stream of particles and sound going and sweeps the
 * wedge once; ActionOnZombie decides between burning and freezing. The stream outlasts the single
 * shot and runs until StopAttacking. OnCreate must come before ApplyLevelStats, since it picks the
 * formula that is read there.
 */
#include "combat/weapons/flame_thrower.h"

#include "combat/strike_cone.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/ragdoll.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/time/pause_manager.h"
#include "core/util/application_helper.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "world/drones/drone.h"

REGISTER_COMPONENT(FlameThrower);
REGISTER_COMPONENT(FreezeThrower);

namespace {

constexpr float kAfterRunSeconds = 0.3f;
constexpr float kConeHalfHeight = 10;
// Start speeds, for each metre of range, at which the visible flame dies out just there.
constexpr float kSlowestFlame = 12.0f / 8;
constexpr float kFastestFlame = 14.0f / 8;

} // namespace

bool FlameThrower::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!HasTargets(zombiesInRange, amount)) {
        StopAttacking();
        return false;
    }
    ShootAux(baseDamage, false);
    return true;
}

bool FlameThrower::ShootNPC(const ZombiePtr& /*target*/, float baseDamage) {
    // Every NPC shot refills this timer, and OnUpdate ends the stream once 0.3 s pass without one.
    // Shoot does not set it; the player's stream ends when targets run out, or on a pause or the
    // owner's death.
    m_cooldownBeforeStop = kAfterRunSeconds;
    ShootAux(baseDamage, true);
    return true;
}

void FlameThrower::ApplyLevelStats(int level) {
    WeaponBase::ApplyLevelStats(level);
    // Set after the base call, so that this range is the one that stands. The flames are matched
    // to it: a range of 8 gives start speeds from 12 to 14.
    ShootRange = AtLevel(Shortcuts::GameParameters().*m_upgradeFormula, level).EvaluateFloat();
    for (const Ref<ParticleSystem>& flame : {m_flameFX, m_flameGoldFX}) {
        if (flame)
            flame->SetStartSpeed(ShootRange * kSlowestFlame, ShootRange * kFastestFlame);
    }
}

void FlameThrower::StopAttacking() {
    // Cleared even when nothing is firing, so no old countdown can cut off a later stream.
    m_cooldownBeforeStop = 0;
    if (!std::exchange(m_isAttacking, false))
        return;
    m_currentFlameFX->Stop();
    if (!ApplicationHelper::IsQuitting())
        m_loopSound.Stop();
}

void FlameThrower::MakeGolden() {
    WeaponBase::MakeGolden();
    // Without a golden flame the ordinary one stays in use.
    UseFlame(m_flameGoldFX ? m_flameGoldFX : m_flameFX);
}

void FlameThrower::MakeNotGolden() {
    WeaponBase::MakeNotGolden();
    UseFlame(m_flameFX);
}

void FlameThrower::Describe(Fields& fields) {
    WeaponBase::Describe(fields);
    fields.Required("m_angleRange", m_angleRange);
    fields.Required("m_flameFX", m_flameFX);
    fields.Optional("m_flameGoldFX", m_flameGoldFX);
    fields.Required("m_detectionLayer", m_detectionLayer);
    fields.Optional("m_fireLoopSound", m_fireLoopSound);
    fields.Optional("m_fireLoopSoundNPC", m_fireLoopSoundNPC);
    fields.Optional("m_startingFlameFX", m_startingFlameFX);
}

void FlameThrower::SetupUpgradeFormula() {
    m_upgradeFormula = &GameParameterList::FlameThrowerRangeFormula;
}

void FlameThrower::ShootAux(float baseDamage, bool sound3D) {
    StartStream(sound3D);
    SweepCone(WeaponWielder->GetPosition(), WeaponWielder->GetRotation(), baseDamage);
}

void FlameThrower::ActionOnZombie(float baseDamage, ZombieInfo& zombieInfo) {
    // The flame has no travel time, so the damage is announced and landed in the same call.
    zombieInfo.ShotLaunched(m_damageFactor * baseDamage);
    zombieInfo.Hit(Owner);
    if (zombieInfo.WillDie())
        ZombieDeath(zombieInfo);
}

void FlameThrower::StartStream(bool sound3D) {
    // A running stream is left as it is, so the opening sound and the particle restart happen once
    // per attack, not once per shot.
    if (std::exchange(m_isAttacking, true))
        return;
    if (sound3D) {
        Audio::PlayAt(m_shootSoundNPC, Position());
        // The NPC's loop is tied to the weapon object, while the player's is played without a
        // position.
        m_loopSound = Audio::PlayOn(m_fireLoopSoundNPC, WeaponObject());
    } else {
        Audio::Play(m_shootSound);
        m_loopSound = Audio::Play(m_fireLoopSound);
    }
    // Clears particles left from the last burst before the new one begins.
    m_currentFlameFX->Stop(ParticleStop::StopEmittingAndClear);
    m_currentFlameFX->Play();
}

void FlameThrower::SweepCone(Vec3 origin, const Quat& rotation, float baseDamage) {
    const StrikeCone cone{origin, rotation, ShootRange, m_angleRange};
    for (const Ref<Collider>& collider : cone.Overlap(m_coneColliders, kConeHalfHeight, m_detectionLayer)) {
        const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->Find(*collider);
        // The box also takes in corners outside the wedge, and colliders that merely reach into
        // it. The zombie's own position decides: with an angle of 60 degrees it must lie less than
        // 30 to either side, and within range.
        if (zombie && cone.Covers(zombie->Position(), ShootRange))
            ActionOnZombie(baseDamage, *zombie);
    }
}

void FlameThrower::OnCreate() {
    m_currentFlameFX = m_flameFX;
    SetupUpgradeFormula();
    Shortcuts::Get<PauseManager>()->OnPauseChanged.Add(this, &FlameThrower::OnPause);
}

void FlameThrower::OnStart() {
    ListenToOwnerDeath({this, &FlameThrower::StopAttacking});
}

void FlameThrower::OnUpdate() {
    // Zero or less means that no NPC countdown is running, so a stream started by Shoot is not
    // stopped here.
    if (m_cooldownBeforeStop <= 0)
        return;
    m_cooldownBeforeStop -= Time::Delta();
    if (m_cooldownBeforeStop <= 0)
        StopAttacking();
}

void FlameThrower::OnPause(bool paused) {
    if (paused)
        StopAttacking();
}

// Swaps the flame in mid-attack without touching the sound: the old one stops emitting and the new
// one starts at once. When idle, only the choice changes.
void FlameThrower::UseFlame(const Ref<ParticleSystem>& flame) {
    m_currentFlameFX->Stop();
    m_currentFlameFX = flame;
    if (m_isAttacking)
        flame->Play();
}

void FlameThrower::ZombieDeath(const ZombieInfo& zombie) {
    Ragdoll::Spawn(zombie, Ragdoll::RagdollMaterial::FIRE);
}

void FreezeThrower::ApplyDroneLevelStats(int level) {
    m_freezePercentage =
        FormulaOf(Shortcuts::GameParameters().*m_upgradeFormula).Set("drone_level", level).EvaluateFloat();
}

void FreezeThrower::Describe(Fields& fields) {
    FlameThrower::Describe(fields);
    fields.Optional("m_isDroneWeapon", m_isDroneWeapon);
}

// Called from OnCreate in place of the base version, so the pointer never holds the flame's range
// formula here.
void FreezeThrower::SetupUpgradeFormula() {
    m_upgradeFormula = &GameParameterList::DroneFreezePercentageUpgradeFormula;
}

void FreezeThrower::ShootAux(float baseDamage, bool sound3D) {
    if (!m_isDroneWeapon)
        return FlameThrower::ShootAux(baseDamage, sound3D);
    // On a drone the sound is always positional, whatever the caller asked for, and the wedge
    // starts at the drone and follows its rotation instead of the wielder's.
    StartStream(true);
    const Object& drone = Shortcuts::Get<Drone>()->Owner();
    SweepCone(drone.Position(), drone.Rotation(), baseDamage);
}

// Neither announces nor lands a hit. The percentage is set, not added, so further sweeps pass the
// same value again.
void FreezeThrower::ActionOnZombie(float /*baseDamage*/, ZombieInfo& zombieInfo) {
    zombieInfo.SetFreezePercentage(m_freezePercentage);
}
