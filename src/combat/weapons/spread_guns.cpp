/*
 * Fires bullets at an angle off the line to the target. SpreadGun's Shoot and ShootNPC handle
 * targets and sound, and each gun's ShootAux chooses the angles: a fan for the shotgun, a random
 * one for the uzi and a sweep for the minigun. The minigun also keeps a charging timer, which its
 * OnUpdate turns into fire rate, spread and drum speed, so its shots depend on how long it has
 * been firing.
 */
#include "combat/weapons/spread_guns.h"

#include "core/camera/camera_shake.h"
#include "core/components/rotate.h"
#include "core/parameters/game_parameter_list.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "world/modes/infinite_mode.h"

REGISTER_COMPONENT(Shotgun);
REGISTER_COMPONENT(Uzi);
REGISTER_COMPONENT(Minigun);

namespace {

constexpr float kFullDrumSpeed = -1500; ///< Degrees a second.

} // namespace

bool SpreadGun::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!HasTargets(zombiesInRange, amount))
        return false;
    for (const ZombiePtr& target : FirstTargets(zombiesInRange, amount))
        ShootAux(*target, baseDamage);
    Audio::Play(m_shootSound);
    return true;
}

bool SpreadGun::ShootNPC(const ZombiePtr& target, float baseDamage) {
    ShootAux(*target, baseDamage);
    Audio::PlayAt(m_shootSoundNPC, Position());
    return true;
}

bool Shotgun::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!SpreadGun::Shoot(zombiesInRange, amount, baseDamage))
        return false;
    // Shaken here and not in ShootAux, so that shots through ShootNPC leave the camera still.
    m_shakeProfile->AddTrauma(1);
    return true;
}

void Shotgun::ApplyLevelStats(int level) {
    Gun::ApplyLevelStats(level);
    // Goes through the same method that reports the count to callers, so the number told and the
    // number fired agree.
    m_bulletsPerShot = GetProjectilesForLevel(level);
    m_angleRange = AtLevel(Shortcuts::GameParameters().ShotgunShootAngleFormula, level).EvaluateFloat();
}

int Shotgun::GetProjectilesForLevel(int level) const {
    return AtLevel(Shortcuts::GameParameters().ShotgunBulletsPerShotFormula, level).EvaluateInt();
}

void Shotgun::Describe(Fields& fields) {
    Gun::Describe(fields);
    fields.Required("m_shakeProfile", m_shakeProfile);
}

void Shotgun::ShootAux(const ZombieInfo& target, float baseDamage) {
    ShowShot();
    for (int i = 0; i < m_bulletsPerShot; ++i) {
        // Spaces the bullets evenly from the left edge: 4 bullets over 40 degrees start at -20,
        // -10, 0 and 10. The random factor then scales each angle, so -20 lands between -16 and
        // -24 while 0 stays put.
        const float even =
            -m_angleRange / 2 + static_cast<float>(i) * m_angleRange / static_cast<float>(m_bulletsPerShot);
        FireAtAngle(target, even * Random::Range(0.8f, 1.2f), baseDamage);
    }
    EjectCase();
}

void Uzi::ApplyLevelStats(int level) {
    Gun::ApplyLevelStats(level);
    m_angleRange = AtLevel(Shortcuts::GameParameters().UziSpreadAngleFormula, level).EvaluateFloat();
    // An infinite run has its own fire rate, which a uzi taken up again in mid-run must not lose.
    if (!InfiniteMode::IsRunning())
        m_fireRateFactor = AtLevel(Shortcuts::GameParameters().UziFireRateFactorFormula, level).EvaluateFloat();
}

void Uzi::ShootAux(const ZombieInfo& target, float baseDamage) {
    ShowShot();
    // The range is the full spread, so 30 degrees give up to 15 on either side.
    FireAtAngle(target, Random::Range(-m_angleRange / 2, m_angleRange / 2), baseDamage);
    EjectCase();
}

bool Minigun::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!HasTargets(zombiesInRange, amount)) {
        StopAttacking();
        return false;
    }
    if (!m_isAttacking)
        StartBurst();
    // All the bullets go to the first zombie, unlike in the other spread guns, which give one
    // zombie one shot.
    for (int i = 0; i < amount; ++i)
        ShootAux(*zombiesInRange.front(), baseDamage);
    Audio::Play(m_shootSound);
    return true;
}

void Minigun::ApplyLevelStats(int level) {
    Gun::ApplyLevelStats(level);
    m_chargingTime = AtLevel(Shortcuts::GameParameters().MinigunChargeDurationFormula, level).EvaluateFloat();
    // Kept apart as the full rate, because OnUpdate overwrites m_fireRateFactor each frame with
    // the share that the charge allows.
    m_targetFireRate = m_fireRateFactor;
}

void Minigun::UpgradeFireRate() {
    Gun::UpgradeFireRate();
    m_targetFireRate = m_fireRateFactor;
}

void Minigun::Describe(Fields& fields) {
    Gun::Describe(fields);
    fields.Optional("m_maxAngleRange", m_maxAngleRange);
    fields.Required("m_chargingDispersion", m_chargingDispersion);
    fields.Required("m_chargingFireRate", m_chargingFireRate);
    fields.Optional("m_pingPongDispersionSpeed", m_pingPongDispersionSpeed);
    fields.Required("m_drumRotate", m_drumRotate);
}

void Minigun::OnCreate() {
    Gun::OnCreate();
    // Gives OnUpdate a full rate to scale even if no level is ever applied.
    m_targetFireRate = m_fireRateFactor;
    Shortcuts::Get<PauseManager>()->OnPauseChanged.Add(this, &Minigun::OnPause);
}

void Minigun::OnStart() {
    ListenToOwnerDeath({this, &Minigun::StopAttacking});
}

// Charges up to m_chargingTime while attacking and cools at its own pace otherwise. Rate and
// spread are computed anew from their full values each frame, so the scaling does not pile up. A
// charge of 0.5 turns the drum at -750 degrees a second.
void Minigun::OnUpdate() {
    if (m_isAttacking)
        m_currentChargingTimer = std::min(m_currentChargingTimer + Time::Delta(), m_chargingTime);
    else
        m_currentChargingTimer -= Time::Delta() * Shortcuts::GameParameters().MinigunCoolingMultiplier.Value();
    const float charge = ChargeFraction(m_currentChargingTimer, m_chargingTime);
    m_fireRateFactor = m_chargingFireRate.Evaluate(charge) * m_targetFireRate;
    m_angleRange = m_maxAngleRange * m_chargingDispersion.Evaluate(charge);
    m_drumRotate->SetSpeed(charge * kFullDrumSpeed);
}

void Minigun::OnPause(bool paused) {
    if (paused)
        StopAttacking();
}

void Minigun::StartBurst() {
    Audio::Play(m_shootSound);
    m_isAttacking = true;
    m_dispersionAngle = 0;
    m_bulletsShot = 0;
    // Cooling has no floor, so after a long rest the timer may stand at, say, -3. Raising it to 0
    // spares the burst from first making up that debt, while heat left from a recent burst is
    // kept.
    m_currentChargingTimer = std::max(m_currentChargingTimer, 0.0f);
}

void Minigun::ShootAux(const ZombieInfo& target, float baseDamage) {
    ShowShot();
    // The sine swings the aim smoothly from side to side: a range of 20 keeps it within 10 degrees
    // of the target.
    FireAtAngle(target, m_angleRange * 0.5f * std::sin(m_dispersionAngle), baseDamage);
    m_dispersionAngle += m_pingPongDispersionSpeed;
    // The sine of an infinite angle is not a number and would spoil the bullet's direction, so the
    // sweep starts over instead.
    if (!std::isfinite(m_dispersionAngle))
        m_dispersionAngle = 0;
    // Two shots in three drop a case: the first and second of a burst do, the third does not.
    if (++m_bulletsShot % 3 != 0)
        EjectCase();
}
