// The spitters, the butcher, the frozen boss and the digger. An attack that has begun runs to its end, also when its
// zombie dies.

#include "combat/bots/bot_controller.h"
#include "combat/effects/return_to_pool.h"
#include "combat/h_math_utils.h"
#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "combat/strike_cone.h"
#include "combat/zombies/acid.h"
#include "combat/zombies/attack_timing.h"
#include "combat/zombies/attack_warning.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "combat/zombies/zombie_voice.h"
#include "core/camera/camera_shake.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/animation/crowd_animator.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/rigidbody.h"

namespace {

using State = ZombieInfo::EZombieState;

constexpr float kStep = Time::kPhysicsStep;
// Handed to TurnToward once in each physics step, and scaled by the step's length so that the
// turning speed does not hang on it. The digger's share is nearly twice as large.
constexpr float kAimTurnShare = kStep * 0.9f * 3;
constexpr float kDiggerTurnShare = kStep * 5;
constexpr float kMouthHeight = 2;
/// Between the balls of a salvo, and between the ticks of a smash or a breath.
constexpr float kTickSeconds = 0.1f;
// Every fourth attack of a boss spitter is a circle, the three before it are lines.
constexpr int kSalvosPerCircle = 4;
constexpr int kBallsInLine = 3;
constexpr float kConeAngle = 40;
constexpr float kConeHalfHeight = 10;
constexpr int kBreathTicks = 10;
constexpr int kSmashTicks = 4;
constexpr float kSmashReach = 1.2f; ///< Times the range at which the butcher starts to swing.
constexpr float kSmashHalfWidth = 0.5f;
const Vec3 kCleaverOffset{0.0135f, 0.1f, 2};

Vec3 MouthOf(const ZombieInfo& zombie) {
    return zombie.Position() + Math::kUp * kMouthHeight;
}

/// Calls `strike` for each object in the cone, as the attacker now faces.
template <class Strike>
void Sweep(StrikeCone& cone, const ZombieInfo& attacker, LayerMask layers, Strike strike) {
    // Once the level is decided, nothing that is still in the air may change how it ended.
    if (Shortcuts::GameStateManager().State() != EGameState::INGAME)
        return;
    // Taken anew at each call, so a cone that a routine keeps over several ticks turns with its
    // zombie, while its origin stays where the routine put it.
    cone.rotation = attacker.Rotation();
    std::array<Ref<Collider>, 150> found;
    // The overlap gathers candidates roughly, up to the 150 that the array holds; Covers then
    // decides which of them are struck.
    for (const auto& collider : cone.Overlap(found, kConeHalfHeight, layers)) {
        if (cone.Covers(collider->Position(), cone.length))
            strike(collider->Owner());
    }
}

// Both the mark on the floor and the breath itself take their shape from here, so they agree.
StrikeCone BreathOf(const ZombieInfo& zombie) {
    return {MouthOf(zombie), zombie.Rotation(), Shortcuts::GameParameters().BossFrozenAttackRange, kConeAngle};
}

Ref<PlayerController> PlayerOn(const Object& object) {
    // Bots share the player's layer, so the layer alone does not tell who it is.
    return object.Layer() == ZombieInfo::PLAYER_LAYER && IsPlayer(object) ? object.GetComponent<PlayerController>()
                                                                          : nullptr;
}

Ref<BotController> BotOn(const Object& object) {
    return object.Layer() == ZombieInfo::PLAYER_LAYER ? object.GetComponent<BotController>() : nullptr;
}

void StandAndFace(ZombieInfo& zombie, const PlayerController& player, float share) {
    // Keeps the body from sliding on with the speed it had while running.
    zombie.Rigidbody->Sleep();
    zombie.TurnToward(player.Position(), share);
}

bool HasLost(const ZombieInfo& zombie, const PlayerController& player, float range) {
    // Both sides are squared, which saves a root: at a range of 5, a squared distance of 26 is out
    // of reach.
    return player.IsDead() || zombie.SqrDistanceToPlayer > range * range;
}

/// How far the player has to get from a zombie that has stopped to attack him. Were that less than its attack reaches,
/// it would give him up and stop for him again in turns, and never strike.
float HoldRange(float attackRange, float followRange) {
    return std::max(attackRange, followRange);
}

/// The beat of a zombie that attacks from where it stands: wind up, strike, recover, idle.
struct AttackRhythm {
    // All times are in seconds. `windUp` counts back from the strike and `recovery` on from it;
    // the clip is left alone through both, and the zombie idles in between.
    float cooldown;
    int clip;
    float windUp;
    float recovery;
    float fadeToIdle;

    /// True in the step in which it strikes.
    bool Step(ZombieInfo& zombie) const {
        CrowdAnimator& animator = *zombie.CrowdAnimation;
        float& left = zombie.SpecialAttackCooldown;
        // With a cooldown of 3, a wind-up of 0.5 and a recovery of 1, the count jumps to 3 at the
        // strike, the clip plays on until 2 are left, idling lasts until 0.5, and then the clip
        // starts for the next strike.
        left -= kStep;
        if (left <= 0) {
            left = cooldown;
            zombie.ShowBlow(windUp);
            return true;
        }
        if (left <= windUp) {
            if (animator.CurrentClip() != clip) {
                // The count may be further down already, say at 0.1 when the zombie has just
                // stopped to attack. Setting it back gives the clip its whole wind-up, so that the
                // strike meets the right moment of it.
                left = windUp;
                animator.CrossFade(clip, AttackTiming::kCrossFade);
            }
        } else if (left <= cooldown - recovery) {
            animator.CrossFade(zombie.ZOMBIE_IDLE_ANIM_ID(), fadeToIdle);
        }
        return false;
    }
};

/// Runs the zombie's clip timer; true, and back at 0, when it reaches `seconds`.
bool ClipTimeIsUp(ZombieInfo& zombie, float seconds) {
    zombie.AnimationTimeElapsed += kStep;
    if (zombie.AnimationTimeElapsed < seconds)
        return false;
    // The scream and both digging states share this timer, so each has to leave it at 0 for the
    // next.
    zombie.AnimationTimeElapsed = 0;
    return true;
}

/// Marks the floor during the last `windUp` seconds before a blow.
void Warn(ZombieInfo& zombie, float halfWidth, float length, float secondsLeft, float windUp) {
    if (!zombie.Warning)
        return;
    // The mark fills as the blow comes nearer: with a wind-up of 0.5 and 0.1 seconds left, it is
    // at 0.8.
    if (secondsLeft <= windUp)
        zombie.Warning->Show(2 * halfWidth, length, 1 - secondsLeft / windUp);
    else
        zombie.Warning->Hide();
}

} // namespace

void CrowdController::StepSpit(ZombieInfo& zombie, const PlayerController& player) {
    // Leaving before the countdown makes a stun put off the attack instead of using up its time.
    if (zombie.IsStunned())
        return;
    const GameParameterList& parameters = Shortcuts::GameParameters();
    StandAndFace(zombie, player, kAimTurnShare);
    const AttackRhythm rhythm{parameters.SpitterAttackCooldown, zombie.ZOMBIE_SPIT_ANIM_ID(), AttackTiming::kSpitWindUp,
                              AttackTiming::kSpitRecovery, 0.4f};
    // Asked before the rhythm moves on, so a spitter that gives up neither shoots in that step nor
    // loses any of its cooldown.
    if (HasLost(zombie, player, HoldRange(parameters.SpitterAttackRange, parameters.SpitterFollowRange)))
        zombie.ChangeState(State::RUN);
    else if (rhythm.Step(zombie))
        Spit(zombie, player.Position());
}

void CrowdController::Spit(ZombieInfo& zombie, Vec3 playerPos) {
    // The balls and routines share ownership, because they may outlast the zombie's life in the
    // crowd.
    const ZombiePtr spitter = zombie.shared_from_this();
    if (!zombie.IsBossZombieType())
        LaunchAcidBall(spitter, MouthOf(zombie), playerPos, zombie.Position());
    else if (++zombie.SpecialAttackOccurence % kSalvosPerCircle == 0)
        StartRoutine(BossSpitCircle(spitter, MouthOf(zombie), playerPos));
    else
        StartRoutine(BossSpitLine(spitter, MouthOf(zombie), playerPos));
}

void CrowdController::LaunchAcidBall(const ZombiePtr& zombieInfo, Vec3 spawnPos, Vec3 landing,
                                     Vec3 soundPosition) const {
    MasterPool::SpawnObject<AcidBall>(Shortcuts::Get<MasterPoolReference>()->AcidBall, spawnPos)
        ->Setup(zombieInfo, spawnPos, landing);
    Audio::PlayAt(SpitterShotSound, soundPosition);
}

// The arguments are copies because the routine goes on after its caller has returned, when
// references to the caller's values would dangle. The salvo therefore aims at where the player
// stood when it began.
Routine CrowdController::BossSpitLine(ZombiePtr zombieInfo, Vec3 spawnPos, Vec3 playerPos) {
    const Vec3 spacing = HMathUtils::FastNormalized(Math::Flat(playerPos - spawnPos)) *
                         Shortcuts::GameParameters().BossSpitterLineProjectileSpacing.Value();
    for (int i = 0; i < kBallsInLine; ++i) {
        // The middle ball lands on the player's spot. At a spacing of 2, the first falls 2 short
        // of it and the last 2 beyond, on the line from the boss.
        LaunchAcidBall(zombieInfo, spawnPos, playerPos + spacing * static_cast<float>(i - 1), spawnPos);
        co_await Seconds(kTickSeconds);
    }
}

Routine CrowdController::BossSpitCircle(ZombiePtr zombieInfo, Vec3 spawnPos, Vec3 playerPos) {
    const int count = Shortcuts::GameParameters().BossSpitterCircleProjectileAmount;
    const float radius = Shortcuts::GameParameters().BossSpitterCircleProjectileSpacing;
    for (int i = 0; i < count; ++i) {
        // Eight balls land 45 degrees apart, starting from the world's forward and not from where
        // the boss faces. With a count of 0 the loop does not run, so nothing is divided by it.
        const Quat turn = Math::AngleAxis(360.0f * static_cast<float>(i) / static_cast<float>(count), Math::kUp);
        LaunchAcidBall(zombieInfo, spawnPos, playerPos + turn * Math::kForward * radius, spawnPos);
        co_await Seconds(kTickSeconds);
    }
}

void CrowdController::StepColdBreathe(ZombieInfo& zombie, const PlayerController& player) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    StandAndFace(zombie, player, kAimTurnShare);
    if (HasLost(zombie, player, HoldRange(parameters.BossFrozenAttackRange, parameters.BossFrozenFollowRange)))
        return zombie.ChangeState(State::RUN);

    const AttackRhythm rhythm{parameters.BossFrozenAttackCooldown, zombie.ZOMBIE_SCREAM_ANIM_ID(),
                              AttackTiming::kBreathWindUp, AttackTiming::kBreathRecovery, 0.3f};
    // Moves the countdown on before the warning reads it. In the step of the strike the count is
    // back at the full cooldown, which hides the mark if the cooldown is longer than the wind-up.
    const bool breathes = rhythm.Step(zombie);
    const StrikeCone breath = BreathOf(zombie);
    Warn(zombie, breath.boxHalfWidth, breath.length, zombie.SpecialAttackCooldown, rhythm.windUp);
    if (breathes)
        StartRoutine(ColdBreathe(zombie.shared_from_this(), MouthOf(zombie)));
}

Routine CrowdController::ColdBreathe(ZombiePtr zombieInfo, Vec3 spawnPos) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const Ref<Object> source = Shortcuts::Get<MasterPoolReference>()->BossFrozenColdBreatheFX;
    const Ref<ParticleSystem> breath = PlayPooledEffect(source, spawnPos, zombieInfo->Rotation());
    Audio::PlayAt(zombieInfo->Voice->Special, spawnPos);

    StrikeCone cone = BreathOf(*zombieInfo);
    // Ten ticks a tenth of a second apart make a breath of about one second. TakeDamage is called
    // in each tick that finds the target in the cone, so stepping out early spares the rest.
    for (int tick = 0; tick < kBreathTicks; ++tick) {
        // The cone turns with the boss, and what the player sees must be what hurts.
        breath->Owner().SetRotation(zombieInfo->Rotation());
        Sweep(cone, *zombieInfo, FrozenExplosionLayerMask, [&](const Object& object) {
            const float distance = glm::length(Math::Flat(object.Position() - spawnPos));
            // Full strength for the first 30 percent of the reach, then falling evenly to 0.3 at
            // its end: with a length of 10, it is 1 at 3, 0.65 at 6.5 and 0.3 at 10.
            const float strength = Math::Clamp01(1 - distance / cone.length + 0.3f);
            const float chill = strength * FreezeShare(parameters.BossFrozenZombieExplosionFreezePercentagePlayer);
            if (const auto player = PlayerOn(object)) {
                player->PlayerMovement()->SetFreezePercentage(chill);
                player->TakeDamage(zombieInfo->ZombieType, zombieInfo->AttackDamage, zombieInfo->WaveIndex);
            } else if (const auto bot = BotOn(object)) {
                bot->PlayerMovement()->SetFreezePercentage(chill);
                bot->TakeDamage(zombieInfo->AttackDamage);
            } else if (const ZombiePtr other = Find(object); other && other != zombieInfo) {
                other->SetFreezePercentage(strength *
                                           FreezeShare(parameters.BossFrozenZombieExplosionFreezePercentageZombie));
            }
        });
        co_await Seconds(kTickSeconds);
    }
    // Stopping ends the flow, and the half second lets the particles in the air fade before the
    // effect goes back to the pool.
    breath->Stop();
    co_await Seconds(0.5f);
    MasterPool::ReturnObject(source, breath);
}

void CrowdController::StepButcherAttack(ZombieInfo& zombie, const PlayerController& player) {
    if (zombie.IsStunned())
        return;
    const float range = Shortcuts::GameParameters().ButcherAttackRange;
    const float swing = zombie.CrowdAnimation->ClipLength(zombie.ZOMBIE_BUTCHER_ATTACK_ID());
    const float windUp = swing * AttackTiming::kSmashShare;
    StandAndFace(zombie, player, kAimTurnShare);
    zombie.SpecialAttackCooldown -= kStep;
    zombie.AnimationTimeElapsed += kStep;
    // The blow falls when the count reaches the wind-up, not 0. With a swing of 2 seconds and a
    // wind-up of 0.8, it strikes at 0.8, rises to 2.8 and strikes again 2 seconds later.
    const bool smashes = zombie.SpecialAttackCooldown <= windUp;
    if (smashes) {
        // Added rather than set, so the bit of a step by which the count overshot is kept and the
        // blows do not drift away from the clip.
        zombie.SpecialAttackCooldown += swing;
        zombie.ShowBlow(windUp);
    }
    // What is left until the blow is the count less the wind-up. Right after a blow that is a
    // whole swing, so the mark goes away until the next wind-up. Its width and length are those of
    // the cone in ButcherAttack.
    Warn(zombie, kSmashHalfWidth, range * kSmashReach, zombie.SpecialAttackCooldown - windUp, windUp);
    if (smashes)
        StartRoutine(ButcherAttack(zombie.shared_from_this(), MouthOf(zombie), kCleaverOffset));

    // A second timer follows the clip, so that he does not break off a swing before the give-up
    // share of it has passed, even when the player is already out of range.
    if (zombie.AnimationTimeElapsed >= swing * AttackTiming::kGiveUpShare && HasLost(zombie, player, range)) {
        zombie.AnimationTimeElapsed = 0;
        zombie.ChangeState(State::RUN);
    } else if (zombie.AnimationTimeElapsed >= swing) {
        zombie.AnimationTimeElapsed = 0;
    }
}

Routine CrowdController::ButcherAttack(ZombiePtr zombieInfo, Vec3 spawnPos, Vec3 particlePosition) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    m_shakeProfile->AddTrauma(1);
    const Ref<Object> source = Shortcuts::Get<MasterPoolReference>()->ButcherGroundSmashEffect;
    // Fixes where the effect lies; the cone, in contrast, turns with the butcher at each tick.
    const Quat facing = zombieInfo->Rotation();
    const Ref<ParticleSystem> smash =
        PlayPooledEffect(source, zombieInfo->Position() + facing * particlePosition, facing);
    Audio::PlayAt(zombieInfo->Voice->Special, spawnPos);

    StrikeCone cone(spawnPos, facing, parameters.ButcherAttackRange * kSmashReach, kConeAngle);
    cone.boxHalfWidth = kSmashHalfWidth;
    for (int tick = 0; tick < kSmashTicks; ++tick) {
        Sweep(cone, *zombieInfo, FrozenExplosionLayerMask, [&](const Object& object) {
            // The player's damage comes from the parameters, a bot's from the zombie itself. Other
            // zombies in the cone are left alone.
            if (const auto player = PlayerOn(object))
                player->TakeDamage(EZombieType::BUTCHER, parameters.ButcherAttackDamage, zombieInfo->WaveIndex);
            else if (const auto bot = BotOn(object))
                bot->TakeDamage(zombieInfo->AttackDamage);
        });
        co_await Seconds(kTickSeconds);
    }
    // Gives the effect time to play out before it is pooled again.
    co_await Seconds(2);
    MasterPool::ReturnObject(source, smash);
}

void CrowdController::StepDigInScream(ZombieInfo& zombie, const PlayerController& player) {
    if (zombie.IsStunned())
        return;
    StandAndFace(zombie, player, kDiggerTurnShare);
    if (ClipTimeIsUp(zombie, zombie.CrowdAnimation->ClipLength(zombie.ZOMBIE_SCREAM_ANIM_ID())))
        zombie.ChangeState(State::DIG_IN);
}

void CrowdController::StepDigIn(ZombieInfo& zombie) {
    if (zombie.IsStunned())
        return;
    zombie.Rigidbody->Sleep();
    const float digging = zombie.CrowdAnimation->ClipLength(zombie.ZOMBIE_DIGGER_DIG_IN_ID());
    // The state lasts for the clip plus the wait below ground. With a clip of 1.5 seconds and a
    // wait of 1, the marker appears at 1.5, and at 2.5 he is moved to his target and starts to dig
    // out.
    if (ClipTimeIsUp(zombie, digging + Shortcuts::GameParameters().DiggerAnticipationTime)) {
        zombie.ZombieObject->SetPosition(zombie.DigTarget);
        zombie.m_isFullyUnderground = false;
        zombie.ChangeState(State::DIG_OUT);
    } else if (zombie.AnimationTimeElapsed >= digging && !std::exchange(zombie.m_isFullyUnderground, true)) {
        StartRoutine(DigAnticipation(zombie.shared_from_this()));
    }
}

Routine CrowdController::DigAnticipation(ZombiePtr zombieInfo) {
    const Ref<Object> source = Shortcuts::Get<MasterPoolReference>()->DiggerAnticipation;
    const auto marker = PlayPooledEffect(source, Math::WithY(zombieInfo->DigTarget, kFloorEffectHeight));
    Audio::PlayAt(zombieInfo->Voice->Attack, zombieInfo->DigTarget);
    // As long as the wait in StepDigIn, so the marker stops at about the time he surfaces there;
    // the further second lets it fade.
    co_await Seconds(Shortcuts::GameParameters().DiggerAnticipationTime.Value());
    marker->Stop();
    co_await Seconds(1);
    MasterPool::ReturnObject(source, marker);
}

void CrowdController::StepDigOut(ZombieInfo& zombie) {
    zombie.Rigidbody->Sleep();
    if (ClipTimeIsUp(zombie, zombie.CrowdAnimation->ClipLength(zombie.ZOMBIE_DIGGER_DIG_OUT_ID())))
        zombie.ChangeState(State::RUN);
}
