#pragma once

#include "combat/freeze_share.h"
#include "combat/i_zombie_killer.h"
#include "combat/zombies/zombie_ptr.h"
#include "core/save/game_enums.h"
#include "engine/async/routine.h"
#include "engine/math/color.h"
#include "engine/scene/object.h"
#include "ui_framework/widgets/i_health_entity.h"

class AttackWarning;
class Barricade;
class CrowdAnimator;
class HealthBar;
class Renderer;
class Rigidbody;
class Room;
class SoundName;
class SphereCollider;
class Waypoint;
class ZombieVoice;

/// The record of one zombie, from its spawn to its death; its pooled object gets a new record each time. Everything
/// that hurts, slows, pushes or targets a zombie goes through it. Always held by a `ZombiePtr`.
///
/// Damage has two phases. `ShotLaunched` takes the health at once, so that other shooters skip a doomed zombie, and
/// `Hit` shows the impact and lets it die.
class ZombieInfo : public Referable,
                   public IHealthEntity,
                   public IZombieKiller,
                   public std::enable_shared_from_this<ZombieInfo> {
public:
    enum class EZombieState {
        NONE,
        IDLE,
        RUN,
        ATTACK,
        FEAST,
        VICTORY,
        SPIT,
        COLD_BREATHE,
        BUTCHERATTACK,
        DIG_IN_SCREAM,
        DIG_IN,
        DIG_OUT,
    };
    enum class ETargetType { WAYPOINT, PLAYER };

    /// The layer of the player and the bots.
    static constexpr int PLAYER_LAYER = 7;

    /// Takes hold of the object's body, collider and animator.
    ZombieInfo(const Ref<Object>& zombieObject, EZombieType type);

    // A type that the zombie configuration leaves out has the factor 1.
    static float GetSpeedFactor(EZombieType type);
    static float GetHealthFactor(EZombieType type);
    static float GetCoinFactor(EZombieType type);
    static float GetGemsReward(EZombieType type);
    static bool IsBossZombieType(EZombieType type);
    float GetSpeedFactor() const { return GetSpeedFactor(ZombieType); }
    float GetHealthFactor() const { return GetHealthFactor(ZombieType); }
    float GetBarricadeDamage() const;
    ::Color GetColor() const;
    bool IsBossZombieType() const { return IsBossZombieType(ZombieType); }
    /// Also true of the butcher who leads a boss level that has no zombie of a boss type.
    bool LeadsLevel() const;

    /// With the level's base values.
    void Init(float health, float attack, float coins);
    /// For a target dummy, which the crowd does not drive.
    void SimulationInit(float health);
    /// The zombie leaves play: its bar goes, and the record lets go of its object.
    void OnDespawn();
    /// True once it has died or been cleared. Its object may then be another zombie's.
    bool IsDespawned() const { return m_isDespawned; }

    /// Where it is, or where it left play.
    Vec3 Position() const { return m_isDespawned ? m_lastPosition : ZombieObject->Position(); }
    Quat Rotation() const { return m_isDespawned ? m_lastRotation : ZombieObject->Rotation(); }
    Vec3 Forward() const { return Rotation() * Math::kForward; }
    Vec3 Scale() const { return m_scale; }

    void ShotLaunched(float damage);
    /// Does nothing to a zombie that is dead or has been cleared. A kill removes it from the crowd's registry.
    void Hit(const Ref<IZombieKiller>& killer);
    bool WillDie() const { return m_willDie; }
    bool IsDead() const { return m_isDead; }
    /// The death effects of its type, blasts included.
    void OnZombieDeath(Vec3 currentPos);

    float Speed() const { return m_isOutsideBase ? m_speed : m_speed * m_insideBaseSpeedMultiplier; }
    void SetSpeed(float speed) { m_speed = speed; }
    /// Replaces any push that is waiting; it takes effect in the next step of running.
    void AddKnockbackForce(Vec3 direction, float strength);
    void ApplyKnockbackToVelocity();
    /// The hard stun: rooted to the spot, with every timer stopped.
    void Stun(float duration) { StunTimer = duration; }
    bool TryUnStun(float deltaTime);
    float FreezePercentage() const { return m_freezePercentage; }
    void SetFreezePercentage(FreezeShare percentage) { m_freezePercentage = percentage; }
    void ApplyFreeze(float deltaTime);
    /// The stun of the powerup.
    void SetStunDuration(float seconds) { m_stunDuration = seconds; }
    void ApplyStun(float deltaTime);
    bool IsStunned() const { return m_stunDuration > std::numeric_limits<float>::denorm_min(); }

    EZombieState ZombieState() const { return m_zombieState; }
    void ChangeState(EZombieState newState);
    /// These three return whether the target changed.
    bool SetWaypoint(const Ref<Waypoint>& waypoint);
    bool RefreshTarget();
    bool RefreshTarget(float sqrDistanceToTarget);
    /// Whether it has been lost outside the base for so long that the level should go on without it.
    bool CheckForSafetyDespawn(float deltaTime);

    /// Shows the moment of its clip at which a blow lands: a freeze slows the clip, but not the blows.
    void ShowBlow(float clipSeconds);
    /// Turns that share of the way toward a point, staying upright.
    void TurnToward(Vec3 point, float share);

    int ZOMBIE_RUN_ANIM_ID() const { return m_ZombieRunAnimID; }
    int ZOMBIE_IDLE_ANIM_ID() const { return m_ZombieIdleAnimID; }
    int ZOMBIE_ATTACK_ANIM_ID() const { return m_ZombieAttackAnimID; }
    int ZOMBIE_FEAST_ANIM_ID() const { return m_ZombieFeastAnimID; }
    int ZOMBIE_SCREAM_ANIM_ID() const { return m_ZombieScreamAnimID; }
    int ZOMBIE_SPIT_ANIM_ID() const { return m_ZombieSpitAnimID; }
    int ZOMBIE_BUTCHER_ATTACK_ID() const { return m_ZombieButcherAttackAnimID; }
    int ZOMBIE_DIGGER_DIG_IN_ID() const { return m_ZombieDiggerDigInAnimID; }
    int ZOMBIE_DIGGER_DIG_OUT_ID() const { return m_ZombieDiggerDigOutAnimID; }

    float GetHealthPercent() const override { return Health / MaxHealth; }
    Vec3 GetHealthBarPosition() const override;
    int GetHealthSegmentToDisplay() const override { return Math::RoundToInt(MaxHealth); }
    void OnKillZombie(ZombieInfo&) override {}

    Ref<Object> ZombieObject;
    Ref<CrowdAnimator> CrowdAnimation;
    Ref<Renderer> FallbackRenderer;
    Ref<::Rigidbody> Rigidbody;
    Ref<SphereCollider> Collider;
    Ref<ZombieVoice> Voice;
    Ref<AttackWarning> Warning; ///< Only on the types that strike an area in front of them.

    EZombieType ZombieType;
    int WaveIndex = 0;
    float Level = 0;
    float Health = 0;
    float MaxHealth = 0;
    float AttackDamage = 0;
    float Coins = 0;
    float Gems = 0;
    ::Color Color;
    float RandomValue = 0;

    Ref<Object> Target;
    ETargetType TargetType = ETargetType::WAYPOINT;
    Ref<Waypoint> CurrentTargetWaypoint;
    Ref<::Barricade> Barricade;          ///< Of the gate that it came from; none for a scripted zombie.
    std::vector<Ref<Room>> CurrentRooms; ///< Kept by the rooms; empty outside the base.
    bool IsPlayerPathDirty = false;
    /// To the shooter whose target scan last looked at it.
    float SqrDistanceToPlayer = std::numeric_limits<float>::max();
    Vec3 DigTarget{0};

    float TimeUntilScream = 0;
    float StunTimer = 0;
    float AttackCooldown = 0;
    float SpecialAttackCooldown = 0;
    int SpecialAttackOccurence = 0;
    float AnimationTimeElapsed = 0;

    float LastHealth = 1; ///< The fill that its instanced bar shows.
    float HealthVelocity = 0;
    bool PreventHealthBar = false;
    bool NoTarget = false; ///< Shooters ignore it.
    bool KilledByDynamite = false;
    bool IsFakeZombie = false; ///< Not driven by the crowd, and not counted when it dies.
    bool IsPooled = true;      ///< A dummy's object is its scene's own.

private:
    friend class CrowdController;

    /// That sound of its voice, or the boss's one while it is the boss of its level.
    const SoundName& SoundOf(SoundName ZombieVoice::* sound, SoundName ZombieVoice::* bossSound) const;
    void PrepareBody();
    void FindClips();
    void AttachHealthBar();
    void ShowHealthBar(bool show);

    void Die(const Ref<IZombieKiller>& killer);
    void AddLastZombieBonus();
    bool ClaimDrop() const;
    void ExplodeKamikaze(Vec3 centre);
    void ExplodeFrozen(Vec3 centre);
    void KamikazeHitOtherZombie(ZombieInfo& zombieInfo, Vec3 explosionPosition, bool spawnRagdoll);
    static Routine DelayedKamikazeHit(ZombiePtr self, float delay, std::vector<ZombiePtr> zombiesToHit,
                                      Vec3 explosionPosition);
    static void SpawnZombieExplosionRagdoll(const ZombieInfo& zombieInfo, Vec3 explosionPosition);

    void OnStateChanged();
    void SetClipPace();
    bool FollowPath(float sqrDistanceToTarget);
    bool PlanPathToPlayer();
    void DigIn();
    static Routine DigOutSequence(ZombiePtr self);

    EZombieState m_zombieState = EZombieState::NONE;
    bool m_willDie = false;
    bool m_isDead = false;
    bool m_isDespawned = false;
    Vec3 m_scale{1};
    Vec3 m_lastPosition{0};
    Quat m_lastRotation;

    float m_speed = 0;
    float m_insideBaseSpeedMultiplier = 1;
    Vec3 m_knockbackForce{0};
    FreezeShare m_freezePercentage;
    float m_unfreezeDurationFactor = 1;
    float m_stunDuration = 0;
    float m_baseSphereColliderRadius = 0;

    bool m_isInPlayerRoom = false;
    bool m_isOutsideBase = false;
    bool m_isFullyUnderground = false;
    bool m_hasPathRunOut = false;
    std::vector<Ref<Waypoint>> m_currentPath;
    std::size_t m_waypointPathIndex = 0;
    float m_safetyDespawnTimer = 0;

    Ref<HealthBar> m_healthBar;
    bool m_isHealthBarSpawned = false;

    int m_ZombieRunAnimID = -1;
    int m_ZombieIdleAnimID = -1;
    int m_ZombieAttackAnimID = -1;
    int m_ZombieFeastAnimID = -1;
    int m_ZombieScreamAnimID = -1;
    int m_ZombieSpitAnimID = -1;
    int m_ZombieButcherAttackAnimID = -1;
    int m_ZombieDiggerDigInAnimID = -1;
    int m_ZombieDiggerDigOutAnimID = -1;
};
