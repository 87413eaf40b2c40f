// Where a zombie heads, and what it does on entering each state.

#include "combat/effects/return_to_pool.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/attack_timing.h"
#include "combat/zombies/attack_warning.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "combat/zombies/zombie_voice.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "engine/animation/crowd_animator.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/math/random.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigidbody.h"
#include "world/base/barricade.h"
#include "world/base/room.h"
#include "world/navigation/navigation.h"
#include "world/navigation/waypoint.h"

namespace {

constexpr float kLostSeconds = 17;
constexpr float kBossLostSeconds = 25;
// A zombie that stands over the dead player shrinks, so that others can gather round.
constexpr float kFeastRadius = 0.2f;
constexpr float kVictoryRadius = 0.1f;
constexpr int kRunStartFrames = 30;
constexpr int kDigOutTries = 10;
constexpr float kDigOutDelay = 0.5f;

/// A spot near the player with no wall between the two, or else the player's own.
Vec3 PickDigTarget(Vec3 player) {
    const LayerMask walls = LayerMask::Named({"Obstacle", "Window", "Barricade"});
    // Walls begin at the floor, so a line that slopes down from the player's feet would pass below them.
    const Vec3 chest = player + Math::kUp;
    for (int i = 0; i < kDigOutTries; ++i) {
        const Vec3 reach =
            Math::Flat(Random::InsideUnitSphere()) * Shortcuts::GameParameters().DiggerDigOutRadius.Value();
        if (!Physics::Linecast(chest, chest + reach, walls))
            return player + reach;
    }
    return player;
}

void OpenHole(Vec3 position) {
    const Ref<Object> hole = MasterPool::RetrieveObject(Shortcuts::Get<MasterPoolReference>()->DiggerHoleEffect);
    // The pool is circular, so this one may still be open elsewhere.
    hole->SetActive(false);
    hole->SetPosition(Math::WithY(position, kFloorEffectHeight));
    hole->SetActive(true);
}

/// The look rotation of a level direction.
Quat YawToward(Vec3 direction) {
    const float length = glm::length(direction);
    // Two forms of the same half angle; each is exact where the other vanishes.
    return glm::normalize(direction.z >= 0 ? Quat(length + direction.z, 0, direction.x, 0)
                                           : Quat(direction.x, 0, length - direction.z, 0));
}

} // namespace

bool ZombieInfo::SetWaypoint(const Ref<Waypoint>& waypoint) {
    if (CurrentTargetWaypoint == waypoint && TargetType == ETargetType::WAYPOINT)
        return false;
    CurrentTargetWaypoint = waypoint;
    Target = waypoint->Owner();
    TargetType = ETargetType::WAYPOINT;
    return true;
}

bool ZombieInfo::RefreshTarget() {
    return RefreshTarget(Target ? Math::SqrLength(Target->Position() - Position()) : Math::kInfinity);
}

bool ZombieInfo::RefreshTarget(float sqrDistanceToTarget) {
    // Also forgotten outside, or one that was pushed out of the base would not turn to the player on coming back.
    const bool wasInPlayerRoom = std::exchange(m_isInPlayerRoom, false);
    m_isOutsideBase = CurrentRooms.empty();
    if (m_isOutsideBase) {
        if (!Barricade || !CurrentTargetWaypoint || sqrDistanceToTarget > CurrentTargetWaypoint->WayPointRadiusSqr())
            return false;
        const auto& links = Barricade->OutsideWaypoint()->ConnectedWaypoint();
        return !links.empty() && SetWaypoint(links.front());
    }

    const PlayerController& player = *Shortcuts::Get<PlayerController>();
    if (player.CurrentRooms().empty())
        return false;
    if (std::ranges::find(CurrentRooms, player.CurrentRooms().back()) == CurrentRooms.end())
        return FollowPath(sqrDistanceToTarget);

    m_isInPlayerRoom = true;
    if (wasInPlayerRoom)
        return false;
    Target = player.Owner();
    TargetType = ETargetType::PLAYER;
    return true;
}

bool ZombieInfo::FollowPath(float sqrDistanceToTarget) {
    const bool changed = IsPlayerPathDirty && PlanPathToPlayer();
    if (changed)
        sqrDistanceToTarget = Math::SqrLength(Target->Position() - Position());

    const Waypoint* waypoint = CurrentTargetWaypoint.Get();
    if (!waypoint || sqrDistanceToTarget >= waypoint->WayPointRadiusSqr() ||
        std::ranges::find(CurrentRooms, waypoint->GetRoom()) == CurrentRooms.end())
        return changed;
    if (m_waypointPathIndex + 1 < m_currentPath.size() && m_currentPath[m_waypointPathIndex + 1])
        return SetWaypoint(m_currentPath[++m_waypointPathIndex]);
    if (!std::exchange(m_hasPathRunOut, true))
        Log::Info("aled");
    return changed;
}

bool ZombieInfo::PlanPathToPlayer() {
    const NavigationKey key{Shortcuts::Get<PlayerController>()->ClosestWaypoint(), CurrentRooms.back()};
    const Navigation::Path* path = Shortcuts::Get<Navigation>()->FindPath(key);
    // It asks again in the next step: the table may be about to be baked, or the player be standing in a doorway.
    if (!path || path->empty())
        return false;

    IsPlayerPathDirty = false;
    m_hasPathRunOut = false;
    m_currentPath = *path;
    const auto current = std::ranges::find(m_currentPath, CurrentTargetWaypoint);
    m_waypointPathIndex = current == m_currentPath.end() ? 0 : current - m_currentPath.begin();
    return SetWaypoint(m_currentPath[m_waypointPathIndex]);
}

bool ZombieInfo::CheckForSafetyDespawn(float deltaTime) {
    if (!CurrentRooms.empty() || m_zombieState == EZombieState::ATTACK)
        return false;
    m_safetyDespawnTimer += deltaTime;
    return m_safetyDespawnTimer >= (IsBossZombieType() ? kBossLostSeconds : kLostSeconds);
}

void ZombieInfo::TurnToward(Vec3 point, float share) {
    Object& object = *ZombieObject;
    const Vec3 direction = Math::Flat(point - object.Position());
    if (direction == Vec3(0))
        return;
    // Hundreds do this in every step, and nearly all face almost the right way, where a plain blend is as good.
    constexpr float kSmallTurn = 0.98f; ///< The cosine of half of it.
    constexpr float kFacing = 0.99999f;
    const Quat wanted = YawToward(direction);
    const float likeness = std::abs(glm::dot(object.Rotation(), wanted));
    if (likeness < kFacing)
        object.SetRotation(likeness > kSmallTurn ? Math::Lerp(object.Rotation(), wanted, share)
                                                 : Math::Slerp(object.Rotation(), wanted, share));
}

void ZombieInfo::ChangeState(EZombieState newState) {
    // The object of a zombie that has left play is no longer its own to change.
    if (newState == m_zombieState || m_isDespawned)
        return;
    m_zombieState = newState;
    OnStateChanged();
}

void ZombieInfo::OnStateChanged() {
    using enum EZombieState;
    enum class Body { Dynamic, Kinematic };
    CrowdAnimator& animator = *CrowdAnimation;
    const auto enter = [&](Body body, std::optional<float> radius, int clip, float fade = AttackTiming::kCrossFade) {
        NoTarget = false;
        Rigidbody->SetKinematic(body == Body::Kinematic);
        if (radius)
            Collider->SetRadius(*radius);
        animator.CrossFade(clip, fade);
    };

    SetClipPace();
    if (Warning)
        Warning->Hide();
    switch (m_zombieState) {
    case NONE:
        break;
    case IDLE:
        enter(Body::Kinematic, {}, m_ZombieIdleAnimID);
        break;
    case RUN:
        enter(Body::Dynamic, m_baseSphereColliderRadius, m_ZombieRunAnimID);
        animator.SetCurrentFrame(static_cast<float>(Random::Range(0, kRunStartFrames)));
        RefreshTarget();
        break;
    case ATTACK:
        enter(Body::Dynamic, m_baseSphereColliderRadius, m_ZombieAttackAnimID);
        AttackCooldown = AttackTiming::kFirstBlow;
        break;
    case FEAST:
        enter(Body::Kinematic, kFeastRadius, m_ZombieFeastAnimID);
        break;
    case VICTORY:
        enter(Body::Kinematic, kVictoryRadius, m_ZombieScreamAnimID, Random::Range(0.2f, 0.3f));
        break;
    case SPIT:
        enter(Body::Kinematic, {}, m_ZombieSpitAnimID);
        SpecialAttackCooldown = AttackTiming::kSpitWindUp;
        break;
    case COLD_BREATHE:
        enter(Body::Kinematic, {}, m_ZombieScreamAnimID);
        SpecialAttackCooldown = AttackTiming::kBreathWindUp;
        break;
    case BUTCHERATTACK:
        enter(Body::Dynamic, m_baseSphereColliderRadius, m_ZombieButcherAttackAnimID);
        SpecialAttackCooldown = animator.ClipLength(m_ZombieButcherAttackAnimID);
        break;
    case DIG_IN_SCREAM:
        enter(Body::Dynamic, {}, m_ZombieScreamAnimID);
        break;
    case DIG_IN:
        enter(Body::Dynamic, m_baseSphereColliderRadius, m_ZombieDiggerDigInAnimID);
        DigIn();
        break;
    case DIG_OUT:
        Rigidbody->SetKinematic(false);
        Shortcuts::Get<CrowdController>()->StartRoutine(DigOutSequence(shared_from_this()));
        break;
    }
}

void ZombieInfo::DigIn() {
    OpenHole(Position());
    DigTarget = PickDigTarget(Shortcuts::Get<PlayerController>()->Position());
    NoTarget = true;
    ShowHealthBar(false);
}

Routine ZombieInfo::DigOutSequence(ZombiePtr self) {
    self->Collider->SetRadius(self->m_baseSphereColliderRadius);
    PlayPooledEffect(Shortcuts::Get<MasterPoolReference>()->DiggerCracks,
                     Math::WithY(self->Position(), kFloorEffectHeight));
    OpenHole(self->Position());
    co_await Seconds(kDigOutDelay);
    if (self->m_isDespawned)
        co_return;
    if (self->m_zombieState == EZombieState::DIG_OUT)
        self->CrowdAnimation->CrossFade(self->m_ZombieDiggerDigOutAnimID, AttackTiming::kCrossFade);
    Audio::PlayAt(self->Voice->Special, self->Position());
    self->NoTarget = false;
    self->ShowHealthBar(true);
}
