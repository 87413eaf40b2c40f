#include "combat/weapons/throwable_weapons.h"

#include "combat/h_math_utils.h"
#include "combat/player/player_controller.h"
#include "combat/projectiles/bell_bullets.h"
#include "combat/projectiles/bullet_provider.h"
#include "combat/projectiles/seeking_bullets.h"
#include "combat/weapons/weapon_level_visual_handler.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(ThrowableDynamite);
REGISTER_COMPONENT(ShurikenWeapon);
REGISTER_COMPONENT(ThunderHammer);
REGISTER_COMPONENT(BananaWeapon);

namespace {

constexpr float kThrowSeconds = 0.83f;
constexpr float kRestSeconds = 0.2f;
constexpr float kDynamiteLookRadius = 7; ///< Also the real radius of the harmless throw of the first level.
constexpr float kDynamiteArcHeight = 3.5f;
constexpr float kBananaArcHeight = 2.5f;

} // namespace

ThrowableWeaponBase::ThrowableWeaponBase() : AnimatedWeapon(kThrowSeconds, kRestSeconds) {}

bool ThrowableWeaponBase::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!HasTargets(zombiesInRange, amount)) {
        StopWeaponAnim();
        return false;
    }
    m_currentBaseDamage = baseDamage;
    m_currentTarget = zombiesInRange.front();
    if (!std::exchange(m_isAttacking, true))
        CrossFade("Throw", 0.15f);
    return true;
}

void ThrowableWeaponBase::OnWeaponAnimHit() {
    if (!m_isAttacking)
        return;
    m_refill.Kill();
    m_projectile->SetLocalScale(0);
    Audio::Play(m_shootSound);
    SetupBullet();
}

void ThrowableWeaponBase::OnWeaponAnimPlayFX() {
    RefillHand(0.04f);
}

void ThrowableWeaponBase::MakeGolden() {
    AnimatedWeapon::MakeGolden();
    m_bulletProvider->MakeGolden();
}

void ThrowableWeaponBase::MakeNotGolden() {
    AnimatedWeapon::MakeNotGolden();
    m_bulletProvider->MakeNotGolden();
}

void ThrowableWeaponBase::OnCreate() {
    m_bulletProvider = GetComponent<BulletProvider>();
}

Ref<BulletBase> ThrowableWeaponBase::ProvideBullet() const {
    return m_bulletProvider->ProvideBullet(Position(), WeaponObject().Rotation());
}

BulletInfo ThrowableWeaponBase::MakeThrowInfo(int hits) const {
    BulletInfo info = MakeBulletInfo(m_currentBaseDamage);
    info.Hits = hits;
    return info;
}

void ThrowableWeaponBase::RefillHand(float seconds) {
    m_refill.Kill();
    m_refill = Tween::Scale(m_projectile, 1, seconds);
}

void ThrowableDynamite::UseAsPowerup(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    m_explosionRadius = Shortcuts::GameParameters().DynamiteExplosionRadius.Value();
    Shoot(zombiesInRange, amount, baseDamage);
}

void ThrowableDynamite::OverrideTargetPosition(Vec3 overridePosition) {
    m_overrideTarget = true;
    m_overrideTargetPosition = overridePosition;
}

void ThrowableDynamite::Describe(Fields& fields) {
    ThrowableWeaponBase::Describe(fields);
    fields.Required("m_projectile", m_projectile);
    fields.Required("m_projectileSpeed", m_projectileSpeed);
    fields.Required("m_explosionRadius", m_explosionRadius);
}

void ThrowableDynamite::SetupBullet() {
    const bool isFirstLevel = Shortcuts::LevelManager().CurrentLevelIndex() == 0;
    const BulletInfo info = MakeBulletInfo(isFirstLevel ? 0 : Shortcuts::Get<CrowdController>()->BaseZombieHealth());
    SetLastBullet(ProvideBullet().As<BellExplosiveBullet>());
    LastBullet()->Setup(m_weaponType, info, m_overrideTarget ? m_overrideTargetPosition : m_currentTarget->Position(),
                        m_projectileSpeed, isFirstLevel ? kDynamiteLookRadius : m_explosionRadius, kDynamiteLookRadius,
                        kDynamiteArcHeight);
    Shortcuts::Get<PlayerController>()->SwitchToWeapon(Shortcuts::SaveData().LastEquippedUnlockedWeapon, true);
}

void ShurikenWeapon::ApplyLevelStats(int level) {
    ThrowableWeaponBase::ApplyLevelStats(level);
    m_hits = AtLevel(Shortcuts::GameParameters().ShurikenHitsFormula, level).EvaluateInt();
}

void ShurikenWeapon::Describe(Fields& fields) {
    ThrowableWeaponBase::Describe(fields);
    fields.Required("m_visualHandler", m_visualHandler);
}

void ShurikenWeapon::OnCreate() {
    ThrowableWeaponBase::OnCreate();
    m_projectile = m_visualHandler->GetCurrentWeaponTransform();
}

void ShurikenWeapon::SetupBullet() {
    ProvideBullet()->Setup(m_currentTarget, MakeThrowInfo(m_hits));
}

void ThunderHammer::ApplyLevelStats(int level) {
    ThrowableWeaponBase::ApplyLevelStats(level);
    m_bolts = AtLevel(Shortcuts::GameParameters().ThunderHammerBoltFormula, level).EvaluateInt();
}

void ThunderHammer::Describe(Fields& fields) {
    ThrowableWeaponBase::Describe(fields);
    fields.Required("m_weaponLevelVisualHandler", m_weaponLevelVisualHandler);
}

void ThunderHammer::OnUpdate() {
    AnimateHammerLightning(*m_renderer);
}

void ThunderHammer::GetWeaponData() {
    m_projectile = m_weaponLevelVisualHandler->GetCurrentWeaponTransform();
    m_renderer = m_projectile->GetComponent<Renderer>();
}

void ThunderHammer::SetupBullet() {
    ProvideBullet()->Setup(m_currentTarget, MakeThrowInfo(m_bolts));
}

void BananaWeapon::ApplyLevelStats(int level) {
    ThrowableWeaponBase::ApplyLevelStats(level);
    m_tinyBananaAmount = AtLevel(Shortcuts::GameParameters().BananaTinyBananaAmountFormula, level).EvaluateInt();
}

void BananaWeapon::Describe(Fields& fields) {
    ThrowableWeaponBase::Describe(fields);
    fields.Required("m_projectileSpeed", m_projectileSpeed);
    fields.Required("m_explosionRadius", m_explosionRadius);
    fields.Required("m_visualHandler", m_visualHandler);
}

void BananaWeapon::OnCreate() {
    ThrowableWeaponBase::OnCreate();
    m_projectile = m_visualHandler->GetCurrentWeaponTransform();
}

void BananaWeapon::SetupBullet() {
    const Ref<PlayerController> player = Shortcuts::Get<PlayerController>();
    const Vec3 thrower = player ? player->CurrentPosition() : WeaponWielder->GetPosition();
    const Vec3 target = m_currentTarget->Position();
    const auto banana = ProvideBullet().As<BananaBullet>();
    banana->Setup(m_weaponType, MakeThrowInfo(m_tinyBananaAmount),
                  target + HMathUtils::FastNormalized(thrower - target), m_projectileSpeed, m_explosionRadius,
                  m_explosionRadius, kBananaArcHeight);
    banana->SetBulletProvider(m_bulletProvider);
    banana->SetIsMainBanana(true);
}
