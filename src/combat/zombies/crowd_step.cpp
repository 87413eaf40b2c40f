// The pass over all zombies in each physics step. It allocates nothing, and kills nobody until the walk is over.

#include "combat/h_math_utils.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/attack_timing.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "combat/zombies/zombie_voice.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/animation/crowd_animator.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/physics/rigidbody.h"
#include "world/base/barricade.h"

namespace {

using State = ZombieInfo::EZombieState;

// Every timer in this pass counts physics steps, not rendered frames.
constexpr float kStep = Time::kPhysicsStep;
/// Only among this many or fewer is a zombie that stays outside given up for lost.
constexpr std::size_t kStragglers = 9;
constexpr float kRunTurnShare = kStep * 0.9f * 7;
constexpr float kFeastSqrDistance = 3;
/// Zombies farther than this from the dead player take twice as long to notice.
constexpr float kFarSqrDistance = 64;
// Seconds between groans, from a lone zombie to a horde.
constexpr float kLoneGroanInterval = 2.6f;
constexpr float kHordeGroanInterval = 0.6f;
constexpr float kHorde = 25;
/// Metres from the player: about as far as he can see.
constexpr float kWarningRange = 12;
constexpr float kWarningSeconds = 0.6f; ///< Between two of one zombie, which last a little longer.

/// The special attack that the zombie is close enough for, or else RUN.
State AttackInRange(const ZombieInfo& zombie) {
    // Takes the range as a pointer to a member, so that one test serves each attack. It compares
    // squares and needs no root: a range of 8 is met below 64. At exactly the range the zombie
    // keeps running.
    const auto within = [&zombie](const GameParameter<float> GameParameterList::* parameter, State attack) {
        const float range = Shortcuts::GameParameters().*parameter;
        return zombie.SqrDistanceToPlayer < range * range ? attack : State::RUN;
    };
    switch (zombie.ZombieType) {
    case EZombieType::SPITTER:
    case EZombieType::BOSS_SPITTER:
        return within(&GameParameterList::SpitterAttackRange, State::SPIT);
    case EZombieType::BUTCHER:
        return within(&GameParameterList::ButcherAttackRange, State::BUTCHERATTACK);
    case EZombieType::BOSS_FROZEN:
        return within(&GameParameterList::BossFrozenAttackRange, State::COLD_BREATHE);
    default:
        return State::RUN;
    }
}

void CloseInOnDeadPlayer(ZombieInfo& zombie) {
    // A squared distance of 3 is about 1.7 metres.
    if (zombie.SqrDistanceToPlayer < kFeastSqrDistance)
        zombie.ChangeState(State::FEAST);
    else
        zombie.TimeUntilScream += zombie.SqrDistanceToPlayer < kFarSqrDistance ? kStep : kStep / 2;
    // TimeUntilScream counts up, not down. With a RandomValue of 0.5 the limit is 3 seconds: a
    // near zombie reaches it after 3 and a far one, which adds half steps, after 6.
    if (zombie.TimeUntilScream > 2 * zombie.RandomValue + 2)
        zombie.ChangeState(State::VICTORY);
}

void StepCelebration(ZombieInfo& zombie, bool isPlayerDead) {
    // The player can come back to life, so the zombie runs again and its count starts afresh for
    // the next death.
    if (!isPlayerDead) {
        zombie.ChangeState(State::RUN);
        zombie.TimeUntilScream = 0;
        return;
    }
    zombie.Rigidbody->Sleep();
    // The feast lasts until its animation pauses; VICTORY has no such end and holds until the
    // player lives.
    if (zombie.ZombieState() == State::FEAST && zombie.CrowdAnimation->IsPaused())
        zombie.ChangeState(State::VICTORY);
}

} // namespace

void CrowdController::OnPhysicsStep() {
    const PlayerController* player = Shortcuts::Get<PlayerController>().Get();
    if (!player || m_zombies.empty())
        return;

    // By index, because a blow can end the level, and with it the crowd.
    for (std::size_t i = 0; i < m_zombies.size(); ++i) {
        // A copy of the pointer, not a reference into the list: the step may empty the list, and
        // the record must outlive it.
        const ZombiePtr zombie = m_zombies[i];
        if (zombie->IsFakeZombie || zombie->IsDespawned())
            continue;
        // Lost zombies are only collected here. Killing one at once would take it off the list,
        // move the others down and make the loop skip the next.
        if (ShouldDespawn(*zombie))
            m_zombieToDespawn.push_back(zombie);
        else if (zombie->TryUnStun(kStep))
            StepZombie(*zombie, *player);
    }
    LetOneGroan();
    SoundWarnings(*player);

    // Each zombie leaves the queue before it is hit, so the queue is in order whatever the hit
    // sets off. Going through Hit instead of UnregisterZombie makes the loss a kill.
    while (!m_zombieToDespawn.empty()) {
        const ZombiePtr lost = std::move(m_zombieToDespawn.back());
        m_zombieToDespawn.pop_back();
        lost->ShotLaunched(std::numeric_limits<float>::max());
        lost->Hit(lost.get());
    }
}

bool CrowdController::ShouldDespawn(ZombieInfo& zombie) const {
    // The identity stays set after the barricade itself is gone. That tells a zombie whose
    // barricade has vanished from one that was registered without any, which must not be removed
    // for that reason.
    const bool hasGate = zombie.Barricade.Identity().IsSet();
    if (zombie.CurrentRooms.empty() && hasGate && (!zombie.Barricade || !zombie.Barricade->Owner().IsActive()))
        return true;
    // The size is tested first, so in a larger crowd the safety check does not run at all.
    return m_zombies.size() <= kStragglers && zombie.CheckForSafetyDespawn(kStep);
}

void CrowdController::StepZombie(ZombieInfo& zombie, const PlayerController& player) {
    // The target has to be fresh before the state is stepped, since StepRun steers by it.
    zombie.RefreshTarget();
    switch (zombie.ZombieState()) {
    case State::NONE:
        break;
    case State::IDLE:
        zombie.Rigidbody->Sleep();
        break;
    case State::RUN:
        StepRun(zombie, player.IsDead());
        break;
    case State::ATTACK:
        StepAttack(zombie);
        break;
    case State::FEAST:
    case State::VICTORY:
        StepCelebration(zombie, player.IsDead());
        break;
    case State::SPIT:
        StepSpit(zombie, player);
        break;
    case State::COLD_BREATHE:
        StepColdBreathe(zombie, player);
        break;
    case State::BUTCHERATTACK:
        StepButcherAttack(zombie, player);
        break;
    case State::DIG_IN_SCREAM:
        StepDigInScream(zombie, player);
        break;
    case State::DIG_IN:
        StepDigIn(zombie);
        break;
    case State::DIG_OUT:
        StepDigOut(zombie);
        break;
    }
    // Freeze and stun are applied after the state's own step, whichever state that was.
    zombie.ApplyFreeze(kStep);
    zombie.ApplyStun(kStep);
}

void CrowdController::StepRun(ZombieInfo& zombie, bool isPlayerDead) {
    const Vec3 target = zombie.Target ? zombie.Target->Position() : zombie.Position();
    zombie.Rigidbody->SetVelocity(HMathUtils::FastNormalized(target - zombie.Position()) * zombie.Speed());
    // Must follow SetVelocity, which would overwrite the push.
    zombie.ApplyKnockbackToVelocity();
    zombie.TurnToward(target, kRunTurnShare);
    if (isPlayerDead) {
        CloseInOnDeadPlayer(zombie);
    } else {
        // Out of range this asks for RUN, the state the zombie is already in.
        zombie.ChangeState(AttackInRange(zombie));
        zombie.TimeUntilScream = 0;
    }
}

void CrowdController::StepAttack(ZombieInfo& zombie) {
    // Returns before the cooldown is touched, so a stun also puts off the next blow.
    if (zombie.IsStunned())
        return;
    zombie.Rigidbody->SetVelocity(Vec3(0));
    // The cooldown goes on falling while there is no barricade to hit, and may go below zero; the
    // next standing one is then struck at once.
    if (zombie.AttackCooldown > 0 || !zombie.Barricade || zombie.Barricade->IsDestroyed()) {
        zombie.AttackCooldown -= kStep;
        return;
    }
    zombie.AttackCooldown = AttackTiming::kBlowInterval;
    zombie.ShowBlow(AttackTiming::kFirstBlow);
    zombie.TurnToward(zombie.Barricade->Position(), 1);
    Audio::PlayAt(zombie.Voice->Attack, zombie.Position());
    // Comes last because the blow can end the level. A damage of 10 with a multiplier of 1.5 takes
    // 15 from the barricade.
    zombie.Barricade->TakeDamage(zombie.GetBarricadeDamage() * m_baseZombieBarricadeDamageMultiplier);
}

void CrowdController::LetOneGroan() {
    m_groanCooldown -= kStep;
    if (m_groanCooldown > 0 || m_zombies.empty())
        return;
    // The turn walks through the list and wraps round, so the groans pass from zombie to zombie.
    const ZombieInfo& zombie = *m_zombies[m_groanTurn++ % m_zombies.size()];
    // With 13 zombies the share is 0.52 and the pace 2.6 - 0.52 * 2 = 1.56 seconds; with 25 it is
    // 0.6.
    const float pace =
        Math::Lerp(kLoneGroanInterval, kHordeGroanInterval, static_cast<float>(m_zombies.size()) / kHorde);
    m_groanCooldown = pace * (0.6f + 0.8f * zombie.RandomValue);
    // A zombie without a target uses up its turn in silence, because the cooldown is already set.
    if (!zombie.NoTarget)
        Audio::PlayAt(zombie.Voice->Groan, zombie.Position());
}

void CrowdController::SoundWarnings(const PlayerController& player) {
    m_warningCooldown -= kStep;
    if (m_warningCooldown > 0)
        return;
    struct Threat {
        const ZombieInfo* zombie = nullptr;
        // Starting at the square of the range, 144, shuts out zombies farther away without a test
        // of their own.
        float sqrDistance = kWarningRange * kWarningRange;
    };
    std::array<Threat, 2> nearest;
    for (const ZombiePtr& zombie : m_zombies) {
        if (zombie->Voice->Warning.IsEmpty())
            continue;
        const float sqrDistance = Math::SqrLength(zombie->Position() - player.CurrentPosition());
        // The new nearest pushes the old one into second place. The right side is built in full
        // before the assignment, so it still reads the old first entry.
        if (sqrDistance < nearest[0].sqrDistance)
            nearest = {Threat{zombie.get(), sqrDistance}, nearest[0]};
        else if (sqrDistance < nearest[1].sqrDistance)
            nearest[1] = {zombie.get(), sqrDistance};
    }
    // The cooldown stays run out here, so the next step looks again and a zombie that comes into
    // range is heard without delay.
    if (!nearest[0].zombie)
        return;
    // Two take turns, so that neither falls silent.
    const std::size_t count = nearest[1].zombie ? 2 : 1;
    const ZombieInfo& zombie = *nearest[++m_warningTurn % count].zombie;
    Audio::PlayOn(zombie.Voice->Warning, zombie.ZombieObject);
    // With two zombies a warning sounds every 0.3 seconds, which still leaves 0.6 between two of
    // the same one.
    m_warningCooldown = kWarningSeconds / static_cast<float>(count);
}
