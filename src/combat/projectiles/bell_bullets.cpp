/*
 * Flies lobbed projectiles along an arc and sets off their blast at the end. Setup starts the
 * flight, whose completion calls OnTargetReached, and that leads to the Explode of the actual
 * class. The plain charge goes back to its pool as it explodes. A banana with hits left stays out,
 * hidden, while a routine launches smaller siblings through the same Setup, and returns only after
 * the last of them.
 */
#include "combat/projectiles/bell_bullets.h"

#include "combat/projectiles/curved_path.h"
#include "combat/projectiles/explosion.h"
#include "combat/weapons/weapon_level_visual_handler.h"
#include "core/camera/camera_shake.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/math/random.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(BellExplosiveBullet);
REGISTER_COMPONENT(BananaBullet);

namespace {

constexpr float kHeightVariation = 0.5f;
constexpr float kTinyScale = 0.7f;
constexpr float kTinyVolume = 0.4f;
constexpr float kTinyFlightSeconds = 0.2f;
constexpr float kTinyHeight = 1;
constexpr float kTinyInterval = 0.15f;

} // namespace

void BellTrajectoryBullet::Setup(const BulletInfo& info, Vec3 targetPoint, float pathDuration, float projectileHeight) {
    m_bulletInfo = info;
    m_pathDuration = pathDuration;
    // The apex varies from throw to throw: a height of 3 gives anything from 2.5 to 3.5.
    const float apex = Random::Range(projectileHeight - kHeightVariation, projectileHeight + kHeightVariation);
    // The flight is kept so that OnDisable can kill it; otherwise its callback could set off a
    // bullet that is already back in the pool.
    m_flight = FlyCurvedPath(Owner(), targetPoint, apex, m_pathDuration).Ease(m_easeType);
    m_flight.OnComplete([this] { OnTargetReached(); });
}

void BellTrajectoryBullet::Describe(Fields& fields) {
    fields.Optional("m_easeType", m_easeType);
}

void BellExplosiveBullet::Setup(WeaponType weaponType, const BulletInfo& info, Vec3 targetPoint, float pathDuration,
                                float explosionRadius, float explosionVFXRadius, float projectileHeight) {
    // The target's own height is replaced, so the charge lands at ground level whatever point the
    // caller aimed at.
    Setup(info, Math::WithY(targetPoint, kGroundHeight), pathDuration, projectileHeight);
    m_explosionRadius = explosionRadius;
    m_explosionVFXRadius = explosionVFXRadius;
    m_weaponType = weaponType;
}

void BellExplosiveBullet::Explode() {
    // Built before ReturnBullet, while the bullet is still at its landing point; sound and effects
    // then use the explosion's centre.
    Explosion explosion(Position(), m_explosionRadius, m_zombieLayerMask);
    explosion.isDynamite = m_weaponType == WeaponType::DYNAMITE;
    ReturnBullet();
    explosion.HitZombies(m_bulletInfo.Owner, m_bulletInfo.Damage, m_bulletInfo.KnockbackForce);
    explosion.Show(Shortcuts::Get<MasterPoolReference>()->RocketExplosionFX, m_explosionVFXRadius);
    Audio::PlayAt(m_explosionSound, explosion.centre);
    explosion.Rumble(m_shakeProfile);
}

void BellExplosiveBullet::Describe(Fields& fields) {
    BellTrajectoryBullet::Describe(fields);
    fields.Required("m_zombieLayerMask", m_zombieLayerMask);
    fields.Optional("m_explosionSound", m_explosionSound);
    fields.Optional("m_shakeProfile", m_shakeProfile);
}

// Must be called on each reuse, before the banana explodes: it sets the renderer that Explode
// hides, and shows it again after an earlier blast. The scale is taken from the stored base, not
// the current one, or a reused tiny banana would shrink from 0.7 to 0.49.
void BananaBullet::SetIsMainBanana(bool isMainBanana) {
    m_isMainBanana = isMainBanana;
    // The weapon may have reached another tier while this one lay in the pool.
    m_renderer = m_visualHandler->GetCurrentWeaponTransform()->GetComponent<Renderer>();
    m_renderer->SetEnabled(true);
    Owner().SetLocalScale(isMainBanana ? m_baseScale : m_baseScale * kTinyScale);
}

void BananaBullet::Explode() {
    const Explosion explosion(Position(), m_explosionRadius, m_zombieLayerMask);
    explosion.HitZombies(m_bulletInfo.Owner, m_bulletInfo.Damage, m_bulletInfo.KnockbackForce);
    explosion.Show(Shortcuts::Get<MasterPoolReference>()->BananaExplosionFX, m_explosionVFXRadius);
    if (m_isMainBanana)
        Audio::PlayAt(m_mainExplosionSound, explosion.centre);
    else
        Audio::PlayAt(m_explosionSound, explosion.centre, kTinyVolume);
    // Only the picture goes away here, because the object must stay active to run the scattering
    // routine.
    m_renderer->SetEnabled(false);
    if (m_bulletInfo.Hits > 0)
        StartRoutine(SpawnTinyBananas());
    else
        ReturnBullet();
}

void BananaBullet::Describe(Fields& fields) {
    BellExplosiveBullet::Describe(fields);
    fields.Optional("m_tinyBananaDamageFactor", m_tinyBananaDamageFactor);
    fields.Optional("m_tinyBananaExplosionRadiusFactor", m_tinyBananaExplosionRadiusFactor);
    fields.Optional("m_mainExplosionSound", m_mainExplosionSound);
    fields.Required("m_visualHandler", m_visualHandler);
}

void BananaBullet::OnCreate() {
    m_baseScale = Owner().LocalScale();
}

// Spreads the tiny bananas evenly around the blast, with a random turn for the whole ring and up
// to 10 degrees of play for each. Four hits and an offset of 30 aim at about 30, 120, 210 and 300
// degrees. Explode starts this only with more than zero hits, which keeps the division valid.
Routine BananaBullet::SpawnTinyBananas() {
    const Vec3 centre = Position();
    const float angleStep = 360.0f / static_cast<float>(m_bulletInfo.Hits);
    const float angleOffset = Random::Value() * 360;
    const float radius = m_explosionRadius * m_tinyBananaExplosionRadiusFactor;
    // Hits is left out on purpose of the copy: the big banana's count is not handed on to the tiny
    // ones.
    const BulletInfo info{.Owner = m_bulletInfo.Owner,
                          .Damage = m_bulletInfo.Damage * m_tinyBananaDamageFactor,
                          .KnockbackForce = m_bulletInfo.KnockbackForce};
    for (int i = 0; i < m_bulletInfo.Hits; ++i) {
        const auto tiny = ProvideSibling(m_bulletProvider, centre, Owner().Rotation()).As<BananaBullet>();
        const float angle = angleStep * static_cast<float>(i) + angleOffset + Random::Range(-10.0f, 10.0f);
        const Vec3 landing = centre + Math::AngleAxis(angle, Math::kUp) * Math::kForward * Random::Range(1.5f, 3.0f);
        tiny->Setup(WeaponType::BANANA, info, landing, kTinyFlightSeconds, radius, radius, kTinyHeight);
        tiny->SetIsMainBanana(false);
        // Launches are staggered, so with four hits the big banana goes back to the pool about 0.6
        // seconds after its blast.
        co_await Seconds(kTinyInterval);
    }
    ReturnBullet();
}
