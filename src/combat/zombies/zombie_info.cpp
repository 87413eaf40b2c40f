#include "combat/zombies/zombie_info.h"

#include "combat/effects/custom_blood_particle.h"
#include "combat/h_math_utils.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/attack_warning.h"
#include "combat/zombies/instanced_health_bar.h"
#include "combat/zombies/zombie_types.h"
#include "combat/zombies/zombie_voice.h"
#include "core/levels/base_level.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/animation/crowd_animator.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/renderer.h"
#include "remote_config/tuning/dynamic_difficulty.h"
#include "remote_config/tuning/player_segmentation.h"
#include "ui_framework/widgets/health_bar.h"
#include "world/base/barricade.h"
#include "world/game_logic.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode.h"

namespace {

/// Every zombie has the same sphere in the world, however large it is drawn.
constexpr float kColliderRadius = 0.35f;
constexpr float kColliderHeight = 1;
constexpr int kFirstLevelWithInsideSpeed = 10;
constexpr int kBossGemsPerLevel = 10;
constexpr float kTiny = std::numeric_limits<float>::denorm_min();
/// Freeze and stun show at full strength until they are down to two thirds.
constexpr float kTintStrength = 1.5f;

const ZombieData& DataOf(EZombieType type) {
    return LevelLogic::ZombieConfiguration().Of(type);
}

bool IsAttack(ZombieInfo::EZombieState state) {
    using enum ZombieInfo::EZombieState;
    return state == ATTACK || state == SPIT || state == COLD_BREATHE || state == BUTCHERATTACK;
}

float PlayerHealthMultiplier() {
    if (const auto difficulty = Shortcuts::Get<DynamicDifficulty>(); difficulty && difficulty->IsSegmentEnabled())
        return Shortcuts::SaveData().PlayerSkillFactor;
    if (const auto segmentation = Shortcuts::Get<PlayerSegmentation>();
        segmentation && segmentation->IsSegmentEnabled())
        return Shortcuts::SaveData().SegmentationTreatment.ZombieHealthMultiplier;
    return 1;
}

} // namespace

ZombieInfo::ZombieInfo(const Ref<Object>& zombieObject, EZombieType type)
    : ZombieObject(zombieObject), CrowdAnimation(zombieObject->GetComponent<CrowdAnimator>()),
      Rigidbody(zombieObject->GetComponent<::Rigidbody>()), Collider(zombieObject->GetComponent<SphereCollider>()),
      Voice(zombieObject->GetComponent<ZombieVoice>()), Warning(zombieObject->GetComponent<AttackWarning>()),
      ZombieType(type), m_scale(zombieObject->LocalScale()) {
    // Room enough that walking about allocates nothing.
    CurrentRooms.reserve(4);
    m_currentPath.reserve(16);
}

bool ZombieInfo::IsBossZombieType(EZombieType type) {
    return ZombieTypeInfo::Of(type).isBoss;
}

float ZombieInfo::GetSpeedFactor(EZombieType type) {
    return DataOf(type).speed;
}

float ZombieInfo::GetHealthFactor(EZombieType type) {
    return DataOf(type).health;
}

float ZombieInfo::GetCoinFactor(EZombieType type) {
    return static_cast<float>(DataOf(type).coin);
}

float ZombieInfo::GetBarricadeDamage() const {
    return DataOf(ZombieType).barricadeDamage;
}

float ZombieInfo::GetGemsReward(EZombieType type) {
    if (type == EZombieType::GEM)
        return GetCoinFactor(type);
    if (!IsBossZombieType(type) || InfiniteMode::IsRunning())
        return 0;
    const int bosses = Shortcuts::Get<LevelLogic>()->BossInLevel;
    return static_cast<float>(bosses == 0 ? 1 : std::max(1, kBossGemsPerLevel / bosses));
}

Color ZombieInfo::GetColor() const {
    const auto color = ZombieTypeInfo::Of(ZombieType).color;
    return color ? (Shortcuts::GameParameters().*color).Value() : ::Color::White();
}

void ZombieInfo::Init(float health, float attack, float coins) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    m_unfreezeDurationFactor = 1 / parameters.UnfreezeMaxDuration.Value();
    PrepareBody();
    if (Barricade) {
        SetWaypoint(Barricade->OutsideWaypoint());
        IsPlayerPathDirty = true;
        ChangeState(ZombieType == EZombieType::DIGGER ? EZombieState::DIG_IN_SCREAM : EZombieState::RUN);
    }

    AttackDamage = attack;
    Health = MaxHealth = PlayerHealthMultiplier() * GetHealthFactor() * health;
    m_speed *= GetSpeedFactor();
    if (Shortcuts::LevelManager().CurrentLevelIndex() >= kFirstLevelWithInsideSpeed)
        m_insideBaseSpeedMultiplier = parameters.ZombieSpeedInsideBase;
    Coins = GetCoinFactor(ZombieType) * coins;
    Gems = GetGemsReward(ZombieType);
    Audio::Play(SoundOf(&ZombieVoice::Arrival, &ZombieVoice::BossArrival));
}

bool ZombieInfo::LeadsLevel() const {
    if (IsBossZombieType() || Voice->BossArrival.IsEmpty())
        return IsBossZombieType();
    const LevelLogic& logic = *Shortcuts::Get<LevelLogic>();
    const Ref<BaseLevel>& level = Shortcuts::LevelManager().CurrentLevel();
    return !logic.IsInAlternateMode() && logic.BossInLevel == 0 && level && level->HasTag("boss");
}

const SoundName& ZombieInfo::SoundOf(SoundName ZombieVoice::* sound, SoundName ZombieVoice::* bossSound) const {
    const ZombieVoice& voice = *Voice;
    return !(voice.*bossSound).IsEmpty() && LeadsLevel() ? voice.*bossSound : voice.*sound;
}

void ZombieInfo::SimulationInit(float health) {
    PrepareBody();
    Health = MaxHealth = health;
    IsFakeZombie = true;
    IsPooled = false;
}

void ZombieInfo::PrepareBody() {
    RandomValue = Random::Value();
    m_baseSphereColliderRadius = kColliderRadius / m_scale.x;
    Collider->SetRadius(m_baseSphereColliderRadius);
    Collider->SetCentre(Math::WithY(Collider->Centre(), kColliderHeight / m_scale.y));
    Rigidbody->SetKinematic(false);
    // The object's last owner may have died stunned.
    Rigidbody->SetLock(BodyLock::Plane);

    FindClips();
    Color = GetColor();
    CrowdAnimation->SetTint(Color);
    if (MasterPoolReference::InFallbackMode) {
        FallbackRenderer = ZombieObject->Child(0)->GetComponent<Renderer>();
        FallbackRenderer->SetColor(Color);
    }
}

void ZombieInfo::FindClips() {
    const CrowdAnimator& animator = *CrowdAnimation;
    m_ZombieRunAnimID = animator.FindClip("Zombie_Run");
    m_ZombieIdleAnimID = animator.FindClip("Zombie_Idle");
    m_ZombieAttackAnimID = animator.FindClip("Zombie_Attack");
    m_ZombieFeastAnimID = animator.FindClip("Zombie_Feast");
    m_ZombieScreamAnimID = animator.FindClip("Zombie_Scream");
    m_ZombieSpitAnimID = animator.FindClip("Zombie_Spit");
    m_ZombieButcherAttackAnimID = animator.FindClip("Zombie_ButcherAttack");
    m_ZombieDiggerDigInAnimID = animator.FindClip("Zombie_DigIn");
    m_ZombieDiggerDigOutAnimID = animator.FindClip("Zombie_DigOut");
}

void ZombieInfo::OnDespawn() {
    if (m_isDespawned)
        return;
    if (ZombieObject) {
        m_lastPosition = Position();
        m_lastRotation = Rotation();
        // The pool hands the object on.
        Audio::StopAllOn(ZombieObject);
    }
    m_isDespawned = true;

    if (const auto bars = Shortcuts::Get<InstancedHealthBar>(); bars && m_isHealthBarSpawned)
        bars->UnregisterHealthBar(*this);
    if (const Ref<HealthBar> bar = std::exchange(m_healthBar, nullptr))
        bar->ReturnToPool(Shortcuts::Get<MasterPoolReference>()->ZombieHealthBar);
    m_isHealthBarSpawned = false;
}

void ZombieInfo::ShotLaunched(float damage) {
    // A throw can be aimed at a zombie that has left play since.
    if (m_isDespawned)
        return;
    if (const auto game = Shortcuts::Get<GameLogic>(); game && !game->ActiveBots.empty())
        damage *= Shortcuts::GameParameters().DamageReductionFactorWhenBotSpawned;
    Health -= damage;
    if (Health > 0)
        return;
    m_willDie = true;
    if (const auto player = Shortcuts::Get<PlayerController>())
        player->OnEnemyWillDie(*this);
}

void ZombieInfo::Hit(const Ref<IZombieKiller>& killer) {
    // A killer that has gone while its shot was in the air is no mistake.
    if (!killer.Identity().IsSet())
        Log::Error("No killer found");
    if (m_isDead || m_isDespawned)
        return;

    MasterPool::SpawnObject<CustomBloodParticle>(Shortcuts::Get<MasterPoolReference>()->ZombieBloodFX, Position())
        ->SetParticleColorAndPlay(Color);
    CrowdAnimation->Flash();
    Audio::PlayAt(Voice->Hit, Position());
    if (m_willDie)
        Die(killer);
    else if (!m_isHealthBarSpawned && !PreventHealthBar && Shortcuts::GameParameters().DisplayZombieHealthBar)
        AttachHealthBar();
}

void ZombieInfo::AttachHealthBar() {
    if (const auto bars = Shortcuts::Get<InstancedHealthBar>(); bars && bars->InstancingSupported())
        bars->RegisterHealthBar(*this);
    else
        m_healthBar = HealthBar::AttachTo(this, Shortcuts::Get<MasterPoolReference>()->ZombieHealthBar);
    m_isHealthBarSpawned = true;
}

void ZombieInfo::ShowHealthBar(bool show) {
    if (m_healthBar)
        m_healthBar->ToggleHealthBarVisibility(show);
}

Vec3 ZombieInfo::GetHealthBarPosition() const {
    return Position() + Math::kUp * (ZombieType == EZombieType::DIGGER ? 2.5f : 2 * m_scale.y);
}

void ZombieInfo::AddKnockbackForce(Vec3 direction, float strength) {
    m_knockbackForce = HMathUtils::FastNormalized(Math::Flat(direction)) * Speed() * strength;
}

void ZombieInfo::ApplyKnockbackToVelocity() {
    if (m_knockbackForce != Vec3(0))
        Rigidbody->SetVelocity(Rigidbody->Velocity() + std::exchange(m_knockbackForce, Vec3(0)));
}

bool ZombieInfo::TryUnStun(float deltaTime) {
    const bool isFree = StunTimer <= kTiny;
    if (!isFree) {
        StunTimer -= deltaTime;
        // The clip of an attack waits with its blow. Any other plays on, or a digger would not come out of his hole.
        if (IsAttack(m_zombieState))
            CrowdAnimation->SetPlaySpeed(0);
    }
    Rigidbody->SetLock(isFree ? BodyLock::Plane : BodyLock::All);
    return isFree;
}

void ZombieInfo::SetClipPace() {
    // Only the walk has the type's own pace. At any other, the clip of an attack would part from its blows.
    const float pace = m_zombieState == EZombieState::RUN ? GetSpeedFactor() : 1;
    CrowdAnimation->SetPlaySpeed(pace * (1 - m_freezePercentage));
}

void ZombieInfo::ShowBlow(float clipSeconds) {
    CrowdAnimation->GlideToFrame(clipSeconds * CrowdAnimator::kFramesPerSecond);
}

void ZombieInfo::ApplyFreeze(float deltaTime) {
    if (m_freezePercentage < kTiny)
        return;
    Rigidbody->SetVelocity(Rigidbody->Velocity() * (1 - m_freezePercentage));
    CrowdAnimation->SetTint(
        Math::Lerp(Color, Shortcuts::GameParameters().ZombieFreezeColor.Value(), kTintStrength * m_freezePercentage));
    m_freezePercentage = m_freezePercentage - m_unfreezeDurationFactor * deltaTime;
    SetClipPace();
}

void ZombieInfo::ApplyStun(float deltaTime) {
    CrowdAnimator& animator = *CrowdAnimation;
    if (m_stunDuration < kTiny) {
        if (animator.PlaySpeed() == 0)
            SetClipPace();
        return;
    }
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const ::Color& ice =
        ZombieType == EZombieType::BUTCHER ? parameters.ButcherFreezeColor : parameters.ZombieFreezeColor;
    Rigidbody->SetVelocity(Vec3(0));
    animator.SetPlaySpeed(0);
    animator.SetTint(Math::Lerp(Color, ice, kTintStrength * m_stunDuration));
    m_stunDuration = std::max(0.0f, m_stunDuration - deltaTime);
}
