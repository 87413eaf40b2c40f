/*
 * Runs a beam that is redrawn every frame but hurts only once per shot. Shoot and ShootNPC go
 * through Fire, which marks a hit as owed; OnUpdate then casts the ray, lets Burn land that hit
 * and has ShowBeam draw the result. The charge timer grows while the beam is on and shrinks while
 * it is off, and it sets damage, width, colour and pitch. Lack of targets, the owner's death, a
 * pause and disabling all end in StopAttacking.
 */
#include "combat/weapons/continuous_laser_weapon.h"

#include "combat/layer_helper.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/ragdoll.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/time/pause_manager.h"
#include "core/util/application_helper.h"
#include "core/util/color_util.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "engine/render/laser_beam.h"
#include "engine/render/line_renderer.h"

REGISTER_COMPONENT(ContinuousLaserWeapon);

namespace {

constexpr float kRayHeight = 1;
constexpr float kLeastDamageShare = 0.3f;
constexpr float kLeastWidth = 0.2f;
constexpr float kRagdollImpulse = 10;

} // namespace

bool ContinuousLaserWeapon::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!HasTargets(zombiesInRange, amount)) {
        StopAttacking();
        return false;
    }
    Fire(baseDamage);
    return true;
}

bool ContinuousLaserWeapon::ShootNPC(const ZombiePtr& /*target*/, float baseDamage) {
    Fire(baseDamage);
    return true;
}

void ContinuousLaserWeapon::ApplyLevelStats(int level) {
    WeaponBase::ApplyLevelStats(level);
    m_chargingTime = AtLevel(Shortcuts::GameParameters().LasergunChargeDurationFormula, level).EvaluateFloat();
}

void ContinuousLaserWeapon::StopAttacking() {
    // Makes repeated calls harmless to the sound and beam, which matters because several events
    // can end the same attack.
    if (!std::exchange(m_isAttacking, false))
        return;
    if (!ApplicationHelper::IsQuitting())
        m_loopSound.Stop();
    // A hit still owed is dropped with the beam.
    m_needShoot = false;
    m_laser->SetFiring(false);
}

void ContinuousLaserWeapon::MakeGolden() {
    WeaponBase::MakeGolden();
    // Only the pointer changes; the new colour shows when ShowBeam next evaluates it.
    m_currentLaserGradient = &m_chargingGoldColor;
}

void ContinuousLaserWeapon::MakeNotGolden() {
    WeaponBase::MakeNotGolden();
    m_currentLaserGradient = &m_chargingColor;
}

void ContinuousLaserWeapon::Describe(Fields& fields) {
    WeaponBase::Describe(fields);
    fields.Required("m_laser", m_laser);
    fields.Optional("m_isAirborne", m_isAirborne);
    fields.Optional("m_laserSoundLoop", m_laserSoundLoop);
    fields.Required("m_laserLayerMask", m_laserLayerMask);
    fields.Required("m_chargingCurve", m_chargingCurve);
    fields.Optional("m_chargingSoundPitchCurve", m_chargingSoundPitchCurve);
    fields.Required("m_chargingColor", m_chargingColor);
    fields.Optional("m_chargingGoldColor", m_chargingGoldColor);
    fields.Optional("m_laserFXToColor", m_laserFXToColor);
}

void ContinuousLaserWeapon::OnCreate() {
    // Taken before ShowBeam first writes the line's width. Each frame scales this stored value, so
    // the factors do not pile up.
    m_baseWidth = m_laser->Line().width;
    for (const Ref<ParticleSystem>& effect : m_laserFXToColor)
        std::ranges::copy(effect->GetComponentsInChildren<ParticleSystem>(Inactive::Include),
                          std::back_inserter(m_tintedSystems));
    Shortcuts::Get<PauseManager>()->OnPauseChanged.Add(this, &ContinuousLaserWeapon::OnPause);
}

void ContinuousLaserWeapon::OnUpdate() {
    if (!m_isAttacking) {
        // Cooling may take the timer below zero, and Fire lifts it back to 0. A short break keeps
        // some charge: 1.5 s of it, cooled at twice the speed for 0.5 s, leaves 0.5 s.
        m_currentChargingTimer -= Time::Delta() * Shortcuts::GameParameters().LasergunCoolingMultiplier.Value();
        return;
    }
    // Read before this frame's time is added, so a cold beam starts from a timer of 0.
    const float charge = ChargeFraction(m_currentChargingTimer, m_chargingTime);
    m_currentChargingTimer = std::min(m_currentChargingTimer + Time::Delta(), m_chargingTime);

    // The ray that decides the hit starts at a fixed height above the wielder's position, not at
    // the muzzle.
    const Ray ray{Math::WithY(WeaponWielder->GetPosition(), kRayHeight),
                  Math::Normalized(WeaponWielder->GetRotation() * Math::kForward)};
    const std::optional<CastHit> hit = CastBeam(ray);
    // A hit stays owed while the beam meets a wall or nothing, and lands on the first zombie it
    // meets later. It is a flag, so several shots in the meantime still owe just one.
    if (hit && m_needShoot && LayerHelper::IsZombieLayer(hit->collider->Layer())) {
        if (const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->Find(*hit->collider))
            Burn(zombie, charge);
    }
    ShowBeam(ray, hit, charge);
}

std::optional<CastHit> ContinuousLaserWeapon::CastBeam(const Ray& ray) const {
    return Physics::Raycast(ray.origin, ray.direction, ShootRange, m_laserLayerMask);
}

void ContinuousLaserWeapon::Burn(const ZombiePtr& zombie, float charge) {
    // Cleared before the check, so a dead zombie uses up the hit too.
    m_needShoot = false;
    if (zombie->IsDead())
        return;
    // The share never falls below 0.3: with 50 damage and a factor of 1, a charge of 0.1 deals 15
    // and one of 0.8 deals 40.
    zombie->ShotLaunched(std::max(charge, kLeastDamageShare) * m_baseDamage * m_damageFactor);
    zombie->Hit(Owner);
    if (zombie->IsDead())
        ZombieDeath(*zombie);
}

void ContinuousLaserWeapon::ZombieDeath(const ZombieInfo& zombie) const {
    Ragdoll::Spawn(zombie, Ragdoll::RagdollMaterial::LASER)->ApplyImpulse(WeaponObject().Forward() * kRagdollImpulse);
}

void ContinuousLaserWeapon::UpdateLaserColor(Color color) {
    m_laser->Line().SetStartColor(color);
    m_laser->Line().SetEndColor(color);
    for (const Ref<ParticleSystem>& system : m_tintedSystems)
        UpdateParticleSystemColor(color, *system);
}

void ContinuousLaserWeapon::UpdateParticleSystemColor(Color color, ParticleSystem& system) {
    ColorHSV tint = ColorUtil::ToHSV(system.StartColor());
    // Only the hue is replaced, so each effect keeps its own saturation and brightness.
    tint.h = ColorUtil::ToHSV(color).h;
    system.SetStartColor(tint.ToRGB());
}

void ContinuousLaserWeapon::OnStart() {
    ListenToOwnerDeath({this, &ContinuousLaserWeapon::StopAttacking});
}

void ContinuousLaserWeapon::OnPause(bool paused) {
    if (paused)
        StopAttacking();
}

void ContinuousLaserWeapon::Fire(float baseDamage) {
    // The sounds and the beam start on the first shot only. Later shots just renew the damage and
    // the owed hit.
    if (!std::exchange(m_isAttacking, true)) {
        Audio::Play(m_shootSound);
        m_loopSound = Audio::Play(m_laserSoundLoop);
        m_currentChargingTimer = std::max(m_currentChargingTimer, 0.0f);
        m_laser->SetFiring(true);
    }
    m_baseDamage = baseDamage;
    m_needShoot = true;
}

void ContinuousLaserWeapon::ShowBeam(const Ray& ray, const std::optional<CastHit>& hit, float charge) {
    const Vec3 end = hit ? hit->point : ray.origin + ray.direction * ShootRange;
    // An airborne beam is turned from the muzzle to the end point; otherwise it stays parallel to
    // the ray.
    m_laser->Owner().SetForward(m_isAirborne ? end - m_laser->Position() : ray.direction);
    m_laser->SetHit(hit ? std::optional(hit->point) : std::nullopt);
    m_laser->Redraw();
    const float strength = m_chargingCurve.Evaluate(charge);
    // A curve value of 16 gives 2^(12/12) = 2, twice the normal pitch.
    m_loopSound.SetPitch(std::exp2((m_chargingSoundPitchCurve.Evaluate(charge) - 4) / 12));
    UpdateLaserColor(m_currentLaserGradient->Evaluate(strength));
    // The beam stays visible without charge: a strength of 0 gives 0.2 of the base width, and 1
    // gives 1.2.
    m_laser->Line().width = m_baseWidth * (strength + kLeastWidth);
}
