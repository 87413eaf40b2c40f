#include "pilot.h"

#include "buttons.h"
#include "collector.h"
#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/acid.h"
#include "combat/zombies/attack_timing.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "engine/animation/crowd_animator.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "floor_map.h"
#include "modes.h"
#include "powerups.h"
#include "thumb.h"
#include "world/base/barricade.h"
#include "world/modes/away_mode.h"
#include "world/modes/infinite_mode.h"

namespace {

constexpr double kReactionSeconds = 0.2; ///< Between two looks at the screen.
constexpr double kCasualReactionSeconds = 0.4;
constexpr float kCasualSteeringError = 15; ///< Degrees, to either side.
constexpr float kCasualSlack = 1;          ///< He does not bother to walk less far.
constexpr double kPatienceSeconds = 6;     ///< With nothing to shoot at.
constexpr float kArrivalRadius = 0.3f;
constexpr float kDangerRadius = 3.5f;
constexpr float kBiteDistance = 2; ///< With a margin.
constexpr float kBitePeril = 60;   ///< For each metre within it.
constexpr float kShotClearance = 0.28f;
constexpr float kButcherTurnRate = 2.7f;
constexpr float kSmashSeconds = 0.4f;
constexpr float kSmashReach = 9; ///< These two with a margin.
constexpr float kSmashHalfWidth = 1.6f;
constexpr float kWallMargin = 0.15f;
constexpr float kMoveSeconds = 0.35f;
constexpr int kMovesAhead = 7;
constexpr int kDirections = 12;
constexpr std::size_t kFuturesFollowed = 14;

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

EGameState State() {
    return Shortcuts::GameStateManager().State();
}

float FlatDistance(Vec3 a, Vec3 b) {
    return glm::length(FlatOffset(a, b));
}

/// Steers towards the point that `think` names anew after each reaction time, until it names none or time is up.
bool Pilot(Driver& driver, double seconds, double reactionSeconds, const std::function<std::optional<Vec3>()>& think) {
    const EGameState state = State();
    const double end = Time::RealNow() + seconds;
    Thumb thumb;
    while (Time::RealNow() < end) {
        const std::optional<Vec3> heading = think();
        if (!heading)
            return true;
        for (const double next = Time::RealNow() + reactionSeconds; Time::RealNow() < next;) {
            const Vec3 offset = FlatOffset(Player().Position(), *heading);
            thumb.Steer(glm::length(offset) < kArrivalRadius / 2 ? Vec3(0) : offset);
            driver.Frame();
            if (State() != state)
                return true;
        }
    }
    return false;
}

Vec3 Compass(int direction) {
    return Math::Euler(0, 360.0f * static_cast<float>(direction) / kDirections, 0) * Math::kForward;
}

/// One way in which the next moments could go, with the zombies coming straight at the player.
struct Future {
    struct Chaser {
        Vec3 position;
        float speed = 0;
    };

    /// Stands, keeps turning to the player, and smashes the strip of floor ahead of it to a beat.
    struct Butcher {
        Vec3 position;
        Vec3 facing;
        float smashIn = 0; ///< Negative while the blow still hurts.
        float beat = 0;

        float Advance(Vec3 player, float seconds) {
            const Vec3 offset = FlatOffset(position, player);
            facing = Math::Normalized(Math::Lerp(facing, Math::Normalized(offset), kButcherTurnRate * seconds));
            smashIn -= seconds;
            if (smashIn < -kSmashSeconds)
                smashIn += beat;
            const float ahead = glm::dot(offset, facing);
            if (smashIn > seconds || ahead < 0 || ahead > kSmashReach)
                return 0;
            return kBitePeril * std::max(kSmashHalfWidth - glm::length(offset - facing * ahead), 0.0f);
        }
    };

    Vec3 player;
    std::vector<Chaser> chasers = {};
    std::vector<Butcher> butchers = {};
    Vec3 firstMove{0};
    float peril = 0;

    void Advance(Vec3 move, float comfort) {
        constexpr int kSlices = 3;
        for (int slice = 0; slice < kSlices; ++slice) {
            player += move / float{kSlices};
            for (Butcher& butcher : butchers)
                peril += butcher.Advance(player, kMoveSeconds / kSlices);
            float nearest = comfort;
            for (Chaser& chaser : chasers) {
                const Vec3 offset = FlatOffset(chaser.position, player);
                chaser.position += Math::ClampLength(offset, chaser.speed * kMoveSeconds / kSlices);
                nearest = std::min(nearest, FlatDistance(chaser.position, player));
            }
            peril += (comfort - nearest) * (comfort - nearest) + kBitePeril * std::max(kBiteDistance - nearest, 0.0f);
        }
    }
};

/// Looks a few moves ahead, following only the most promising, and returns the first move of the safest.
Vec3 Escape(const Future& now, float comfort) {
    const float stride = Player().PlayerMovement()->MaxSpeed * kMoveSeconds;
    std::vector<Future> futures{now};
    for (int depth = 0; depth < kMovesAhead; ++depth) {
        std::vector<Future> next;
        for (const Future& future : futures) {
            for (int i = 0; i < kDirections; ++i) {
                const Vec3 direction = Compass(i);
                const float room = FloorMap::Clearance(future.player, direction, stride + kWallMargin) - kWallMargin;
                const Vec3 move = direction * std::max(room, 0.0f);
                Future& outcome = next.emplace_back(future);
                outcome.Advance(move, comfort);
                if (depth == 0)
                    outcome.firstMove = move;
            }
        }
        std::ranges::stable_sort(next, {}, &Future::peril);
        // Futures that end in one place are one idea; a way out often starts as the worse move.
        futures.clear();
        for (Future& future : next) {
            const auto isAlike = [&](const Future& kept) {
                return FlatDistance(kept.player, future.player) < stride / 2;
            };
            if (futures.size() < kFuturesFollowed && std::ranges::none_of(futures, isAlike))
                futures.push_back(std::move(future));
        }
    }
    return futures.front().firstMove;
}

/// Away from where the dangers stand at this moment, and rather into the open than into a corner.
Vec3 Flee(const Future& now) {
    constexpr float kOpenFloor = 6;
    constexpr float kFearOfWalls = 0.35f;
    std::vector<Vec3> dangers;
    dangers.reserve(now.chasers.size());
    for (const Future::Chaser& chaser : now.chasers)
        dangers.push_back(chaser.position);
    for (const Future::Butcher& butcher : now.butchers) {
        for (float ahead = 1; ahead < kSmashReach; ++ahead)
            dangers.push_back(butcher.position + butcher.facing * ahead);
    }

    const float stride = Player().PlayerMovement()->MaxSpeed * static_cast<float>(kCasualReactionSeconds);
    Vec3 best(0);
    float leastFear = Math::kInfinity;
    for (int i = 0; i < kDirections; ++i) {
        const float room = FloorMap::Clearance(now.player, Compass(i), kOpenFloor);
        const Vec3 move = Compass(i) * std::min(room, stride);
        float nearest = Math::kInfinity;
        float nearestOnTheWay = Math::kInfinity;
        for (const Vec3& danger : dangers) {
            nearest = std::min(nearest, FlatDistance(now.player + move, danger));
            nearestOnTheWay = std::min(nearestOnTheWay, FlatDistance(now.player + move / 2.0f, danger));
        }
        const float fear = -nearest - nearestOnTheWay - kFearOfWalls * room;
        if (room > kCasualSlack && fear < leastFear) {
            leastFear = fear;
            best = move;
        }
    }
    return best;
}

/// Spots of floor that are marked as about to be struck, or are covered in acid.
std::vector<Vec3> Hazards() {
    using enum ZombieInfo::EZombieState;
    std::vector<Vec3> spots;
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        // From just beyond its reach such a zombie can be shot in peace.
        if (zombie->ZombieState() == COLD_BREATHE && FlatDistance(Player().Position(), zombie->Position()) < 7.5f) {
            for (const float ahead : {1.5f, 3.0f, 4.5f, 6.0f, 7.5f})
                spots.push_back(zombie->Position() + zombie->Forward() * ahead);
        }
    }
    for (const Ref<AcidBall>& ball : Scenes::FindAll<AcidBall>())
        spots.push_back(ball->Landing());
    for (const Ref<AcidPuddle>& puddle : Scenes::FindAll<AcidPuddle>())
        spots.push_back(puddle->Position());
    return spots;
}

bool CanShoot(Vec3 from, const ZombieInfo& zombie, float range) {
    static const LayerMask walls = LayerMask::Named({"Obstacle"});
    const Vec3 offset = FlatOffset(from, zombie.Position());
    const float distance = glm::length(offset);
    // Seeing it is not enough: a bullet that grazes a corner is lost.
    std::array<CastHit, 1> hit;
    return distance < range && Physics::SphereCast({from.x, 1, from.z}, kShotClearance, offset, distance, hit, walls,
                                                   Triggers::Ignore) == 0;
}

Vec3 ChooseFightingSpot(Skill skill, bool isTiredOfWaiting) {
    const Vec3 here = Player().Position();
    const float range = Player().CurrentWeapon() ? Player().CurrentWeapon()->ShootRange : kDangerRadius;
    // Blades have to get close.
    const float danger = std::min(kDangerRadius, 0.6f * range);

    Future now{here};
    ZombiePtr nearest;
    bool threatened = false;
    bool isChased = false;
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        if (zombie->IsFakeZombie || zombie->NoTarget)
            continue;
        const float distance = FlatDistance(here, zombie->Position());
        const bool isLoose = !zombie->CurrentRooms.empty() || (zombie->Barricade && zombie->Barricade->IsDestroyed());
        if (isLoose && distance < 4 * kDangerRadius) {
            now.chasers.push_back({zombie->Position(), zombie->Speed()});
            threatened |= distance < 1.4f * danger;
            // One that attacks from where it stands will not come into range by itself.
            isChased |= zombie->ZombieState() == ZombieInfo::EZombieState::RUN;
        }
        if (zombie->ZombieState() == ZombieInfo::EZombieState::BUTCHERATTACK && distance < kSmashReach) {
            // The mark on the floor fills up towards the blow.
            const float beat = zombie->CrowdAnimation->ClipLength(zombie->ZOMBIE_BUTCHER_ATTACK_ID());
            const float smashIn = zombie->SpecialAttackCooldown - beat * AttackTiming::kSmashShare;
            now.butchers.push_back({zombie->Position(), zombie->Forward(),
                                    smashIn > beat - kSmashSeconds ? smashIn - beat : smashIn, beat});
            threatened |= now.butchers.back().smashIn < 2 * kSmashSeconds;
        }
        if (!nearest || distance < FlatDistance(here, nearest->Position()))
            nearest = zombie;
    }
    for (const Vec3& spot : Hazards()) {
        now.chasers.push_back({spot});
        threatened |= FlatDistance(here, spot) < kDangerRadius;
    }
    if (threatened)
        return here + (skill == Skill::Expert ? Escape(now, danger) : Flee(now));
    if (const std::optional<Vec3> pickup = InfiniteMode::IsRunning() ? FindPickup() : std::nullopt)
        return *pickup;
    // A chaser can be caught in a corner.
    if (isChased && isTiredOfWaiting && !nearest->CurrentRooms.empty() && !AwayMode::IsUnderWay())
        return FloorMap(here).NextCorner(nearest->Position());
    if (!nearest || isChased)
        return here;
    // Where there is no gate, only a zombie that keeps its distance is worth a walk.
    if (AwayMode::IsUnderWay()) {
        const bool isComing = nearest->ZombieState() == ZombieInfo::EZombieState::RUN;
        return isComing || CanShoot(here, *nearest, 0.9f * range) ? here : nearest->Position();
    }

    const Vec3 gate = nearest->Barricade ? nearest->Barricade->Position() : nearest->Position();
    const Vec3 post = nearest->Barricade ? gate - nearest->Barricade->Owner().Forward() * (0.8f * danger) : gate;
    if (skill == Skill::Casual && FlatDistance(here, post) < kCasualSlack && CanShoot(here, *nearest, range))
        return here;
    // In front of its gate the whole queue is in sight; only one that is stuck elsewhere is worth a detour.
    if (CanShoot(post, *nearest, range) || FlatDistance(gate, nearest->Position()) > 0.5f * range)
        return FloorMap::IsClear(here, post) ? post : FloorMap(here).NextCorner(post);
    const FloorMap map(here);
    return map.NextCorner(
        map.FirstWhere([&](Vec3 place) { return CanShoot(place, *nearest, 0.9f * range); }).value_or(post));
}

/// Where the thumb really sends a casual player who means to go to `spot`.
Vec3 Fumble(Vec3 spot) {
    // Its own, so that it takes no draws from the game.
    static RandomGenerator chance(Driver::Get().Options().seed);
    const Vec3 here = Player().Position();
    return here + Math::Euler(0, chance.Range(-kCasualSteeringError, kCasualSteeringError), 0) * FlatOffset(here, spot);
}

} // namespace

float WalkTo(Driver& driver, Vec3 goal, double seconds) {
    Pilot(driver, seconds, kReactionSeconds, [goal]() -> std::optional<Vec3> {
        const Vec3 here = Player().Position();
        if (FlatDistance(here, goal) < kArrivalRadius)
            return std::nullopt;
        if (FloorMap::IsClear(here, goal))
            return goal;
        const FloorMap map(here);
        if (FlatDistance(here, map.NearestTo(goal)) < kArrivalRadius)
            return std::nullopt;
        return map.NextCorner(goal);
    });
    driver.Settle();
    return FlatDistance(Player().Position(), goal);
}

bool Fight(Driver& driver, double seconds, Skill skill, Collector* collector) {
    const bool isCasual = skill == Skill::Casual;
    const double reactionSeconds = isCasual ? kCasualReactionSeconds : kReactionSeconds;
    DeclinePowerup(driver);
    const EGameState state = State();
    const double end = Time::RealNow() + seconds;
    double lastTargetTime = Time::RealNow();
    const auto hasEnded = [state] { return State() != state || HasFallenInRun(); };
    while (!hasEnded() && Time::RealNow() < end) {
        std::optional<VisibleButton> button;
        bool wantsHelp = false;
        Pilot(driver, end - Time::RealNow(), reactionSeconds, [&]() -> std::optional<Vec3> {
            // Merchants may stay open during levels, and their screens hold the player or the time.
            button = Player().HasPreventMove() || Time::Scale() == 0 ? FindPressable("Close") : std::nullopt;
            if (!button)
                button = FindUpgradeChoice();
            wantsHelp = !button && collector && collector->WantsHelp();
            if (button || wantsHelp || hasEnded())
                return std::nullopt;
            if (Player().GetNextTarget())
                lastTargetTime = Time::RealNow();
            const Vec3 spot = ChooseFightingSpot(skill, Time::RealNow() > lastTargetTime + kPatienceSeconds);
            return isCasual ? Fumble(spot) : spot;
        });
        if (wantsHelp)
            collector->CallHelp();
        else if (button)
            driver.Tap(button->point);
        else
            break;
    }
    // The level can still end in these frames.
    driver.Settle();
    return hasEnded();
}
