/*
 * Swings blades through the wielder's upper-body animation. Shoot deals no damage itself: it
 * stores the damage and starts the slash, and the OnWeaponAnim callbacks then show the effect,
 * land the hit and decide whether to swing again. ConeSlasher hits what stands in a cone at that
 * moment, while LightSaber sends a projectile at a target that it remembers between the callbacks.
 * LightSaberBillboard stands apart and keeps a blade's glow turned to the camera.
 */
#include "combat/weapons/melee_weapons.h"

#include "combat/projectiles/bullet_base.h"
#include "combat/projectiles/bullet_provider.h"
#include "combat/strike_cone.h"
#include "combat/weapons/weapon_level_visual_handler.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/ragdoll.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"

REGISTER_COMPONENT(ConeSlasher);
REGISTER_COMPONENT(LightSaber);
REGISTER_COMPONENT(LightSaberBillboard);

namespace {

constexpr std::string_view kSlashState = "Melee_Slash";
constexpr float kSwingSeconds = 0.6f;
constexpr float kFadeSeconds = 0.1f;
constexpr float kKatanaRangeFactor = 1.2f;
constexpr float kSlashHalfHeight = 1;

} // namespace

MeleeWeaponBase::MeleeWeaponBase() : AnimatedWeapon(kSwingSeconds, kFadeSeconds) {}

bool MeleeWeaponBase::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!HasTargets(zombiesInRange, amount))
        return false;
    // Stored even when a swing is already under way, so its hit uses the damage of the latest
    // call.
    m_currentBaseDamage = baseDamage;
    m_isAttacking = true;
    const AnimatorStateInfo current = WielderAnimator()->CurrentState(kUpperBodyLayer);
    const AnimatorStateInfo next = WielderAnimator()->NextState(kUpperBodyLayer);
    // A slash that is playing or about to play is left to go on. One that is already blending into
    // idle is the exception: it would end without another swing, so the slash starts afresh, with
    // the effect mirrored as for a first swing.
    if ((current.name != kSlashState && next.name != kSlashState) || next.name == kIdleState) {
        CrossFade(kSlashState, kFadeSeconds);
        m_invertFX = true;
    }
    return true;
}

void MeleeWeaponBase::OnWeaponAnimHit() {
    if (m_isAttacking)
        OnHitTrigger(m_currentBaseDamage);
}

void MeleeWeaponBase::OnWeaponAnimPlayFX() {
    if (!m_isAttacking)
        return;
    // The effect is made on first use and then kept for later swings. No template has been chosen
    // until the weapon is first made golden or not golden, hence the fallback to the plain one.
    if (!m_slashFX)
        m_slashFX = Instantiate(m_currentSlashTemplate ? m_currentSlashTemplate : m_slashFXTemplate,
                                WeaponWielder->GetAnchor());
    RotateSlashFX();
    m_slashFX->Play();
}

void MeleeWeaponBase::MakeGolden() {
    AnimatedWeapon::MakeGolden();
    UseSlashFX(m_slashGoldFXTemplate);
}

void MeleeWeaponBase::MakeNotGolden() {
    AnimatedWeapon::MakeNotGolden();
    UseSlashFX(m_slashFXTemplate);
}

void MeleeWeaponBase::Describe(Fields& fields) {
    AnimatedWeapon::Describe(fields);
    fields.Required("m_slashFXTemplate", m_slashFXTemplate);
    fields.Required("m_slashGoldFXTemplate", m_slashGoldFXTemplate);
}

// Drops the live effect so that the next swing builds one from the new template. The effect hangs
// on the wielder's anchor and not on the weapon, so OnDestroy passes null here to remove it;
// otherwise it could outlast the weapon.
void MeleeWeaponBase::UseSlashFX(const Ref<ParticleSystem>& effectTemplate) {
    if (m_slashFX)
        m_slashFX->Owner().Destroy();
    m_slashFX = nullptr;
    m_currentSlashTemplate = effectTemplate;
}

void MeleeWeaponBase::RotateSlashFX() const {
    m_slashFX->SetMirrored(m_invertFX);
}

void ConeSlasher::ApplyLevelStats(int level) {
    MeleeWeaponBase::ApplyLevelStats(level);
    m_angleRange = AtLevel(Shortcuts::GameParameters().KatanaRadiusFormula, level).EvaluateFloat();
}

// Looks at the overlap alone, without the finer test that OnHitTrigger makes, so a collider in the
// cone's reach is enough to keep the blade swinging.
void ConeSlasher::OnWeaponAnimCheckNeedHit() {
    if (Cone().Overlap(m_slashColliders, kSlashHalfHeight, m_detectionLayer).empty())
        StopWeaponAnim();
    else
        SwingBack();
}

void ConeSlasher::Describe(Fields& fields) {
    MeleeWeaponBase::Describe(fields);
    fields.Required("m_detectionLayer", m_detectionLayer);
    fields.Optional("m_katanaRangeOffset", m_katanaRangeOffset);
}

void ConeSlasher::OnCreate() {
    // Worked out once, so ShootRange must already hold its value here and a later change does not
    // reach the cone. A range of 5 gives 6.
    m_augmentedRange = ShootRange * kKatanaRangeFactor;
}

// Works in two passes, because the depth of the cut depends on the nearest collider, which is
// known only after all have been measured. With the nearest at 2 and an offset of 1, the cut
// reaches 3, and a zombie at 3.5 is spared. If nothing overlaps, neither loop runs and the
// infinite start value goes unused.
void ConeSlasher::OnHitTrigger(float baseDamage) {
    Audio::Play(m_shootSound);
    const StrikeCone cone = Cone();
    const auto colliders = cone.Overlap(m_slashColliders, kSlashHalfHeight, m_detectionLayer);
    float nearest = Math::kInfinity;
    for (const Ref<Collider>& collider : colliders)
        nearest = std::min(nearest, glm::distance(collider->Position(), cone.origin));

    for (const Ref<Collider>& collider : colliders) {
        const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->Find(*collider);
        // A collider may belong to no zombie that the crowd knows, so the lookup is checked before
        // its result is used.
        if (!zombie || !cone.Covers(zombie->Position(), nearest + m_katanaRangeOffset))
            continue;
        zombie->ShotLaunched(m_damageFactor * baseDamage);
        zombie->Hit(Owner);
        // The push is flattened to run along the ground, away from the wielder.
        zombie->AddKnockbackForce(Math::Normalized(Math::Flat(zombie->Position() - cone.origin)), m_knockbackForce);
        if (zombie->WillDie())
            ZombieDeath(*zombie);
    }
}

StrikeCone ConeSlasher::Cone() const {
    return {WeaponWielder->GetPosition(), WeaponWielder->GetRotation(), m_augmentedRange, m_angleRange};
}

void ConeSlasher::ZombieDeath(const ZombieInfo& zombie) {
    Ragdoll::Spawn(zombie);
}

bool LightSaber::Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) {
    if (!MeleeWeaponBase::Shoot(zombiesInRange, amount, baseDamage))
        return false;
    // Set only once the base call has accepted the list, which must not be empty here. It changes
    // even in mid-swing, so the arc goes to the target of the latest call.
    m_currentTarget = zombiesInRange.front();
    return true;
}

void LightSaber::ApplyLevelStats(int level) {
    MeleeWeaponBase::ApplyLevelStats(level);
    m_speedFactor = AtLevel(Shortcuts::GameParameters().LightSaberProjectileSpeedFormula, level).EvaluateFloat();
}

void LightSaber::OnWeaponAnimCheckNeedHit() {
    // Asks the wielder afresh, since the zombie of the last swing may be gone. Without a next one
    // the swinging ends; otherwise the new target is in place before the next hit.
    const ZombiePtr next = WeaponWielder->GetNextTarget();
    if (!next)
        return StopWeaponAnim();
    SwingBack();
    m_currentTarget = next;
}

void LightSaber::MakeGolden() {
    MeleeWeaponBase::MakeGolden();
    m_bulletProvider->MakeGolden();
    m_visualHandler->GetCurrentWeaponBlurRenderer()->SetMaterial(m_goldBladeBlurMaterial);
    m_lightSaberTrails->SetStartColor(m_saberTrailsGoldColor);
}

void LightSaber::MakeNotGolden() {
    MeleeWeaponBase::MakeNotGolden();
    m_bulletProvider->MakeNotGolden();
    // The plain material is asked of the handler for the blade now shown, while the trail's plain
    // colour comes from the copy made in OnCreate.
    m_visualHandler->GetCurrentWeaponBlurRenderer()->SetMaterial(m_visualHandler->GetCurrentWeaponBlurMaterial());
    m_lightSaberTrails->SetStartColor(m_saberTrailsBaseColor);
}

void LightSaber::Describe(Fields& fields) {
    MeleeWeaponBase::Describe(fields);
    fields.Required("m_goldBladeBlurMaterial", m_goldBladeBlurMaterial);
    fields.Required("m_lightArcSpawnTransform", m_lightArcSpawnTransform);
    fields.Optional("m_bulletPenetration", m_bulletPenetration);
    fields.Required("m_lightSaberTrails", m_lightSaberTrails);
    fields.Optional("m_saberTrailsGoldColor", m_saberTrailsGoldColor);
    fields.Required("m_visualHandler", m_visualHandler);
}

void LightSaber::OnCreate() {
    m_bulletProvider = GetComponent<BulletProvider>();
    // Must be read before the first MakeGolden, which overwrites the colour on the trails
    // themselves.
    m_saberTrailsBaseColor = m_lightSaberTrails->StartColor();
}

void LightSaber::OnHitTrigger(float baseDamage) {
    const Vec3 start = m_lightArcSpawnTransform->Position();
    // Aimed at the moment of the hit and not when the swing began, so the arc follows a target
    // that has moved meanwhile.
    const Vec3 direction = AimDirection(start, *m_currentTarget);
    BulletInfo info = MakeBulletInfo(baseDamage);
    info.Penetration = m_bulletPenetration;
    info.SpeedFactor = m_speedFactor;
    m_bulletProvider->ProvideBullet(start, Math::LookRotation(direction))->Setup(direction, info);
    Audio::Play(m_shootSound);
}

void LightSaberBillboard::Describe(Fields& fields) {
    fields.Optional("m_yRotationOffset", m_yRotationOffset);
}

void LightSaberBillboard::OnLateUpdate() {
    // Looked up again each frame until there is a main camera.
    if (!m_camera)
        m_camera = Camera::Main();
    if (!m_camera)
        return;
    const Object& blade = *Owner().Parent();
    const Vec3 toCamera = Math::Normalized(m_camera->Position() - Position());
    // Removing the part along the blade leaves the camera's direction as seen around the blade's
    // axis, so the glow turns about that axis and never tilts off it. With the camera straight
    // along the blade's forward, the angle is 0 and the offset alone remains: 90 by default.
    const Vec3 across = toCamera - blade.Up() * glm::dot(toCamera, blade.Up());
    Owner().SetLocalEulerAngles({0, Math::SignedAngle(blade.Forward(), across, blade.Up()) + m_yRotationOffset, 0});
}
