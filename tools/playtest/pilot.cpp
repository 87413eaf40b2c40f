#include "pilot.h"

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "floor_map.h"
#include "thumb.h"
#include "world/base/barricade.h"

namespace {

constexpr double kReactionSeconds = 0.2; ///< Between two looks at the screen.
constexpr float kArrivalRadius = 0.3f;
constexpr float kDangerRadius = 3.5f;
constexpr float kAssumedSpeed = 5; ///< Of the player, for looking ahead.
constexpr float kLookAheadSeconds = 0.9f;
constexpr int kEscapeDirections = 24;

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
bool Pilot(Driver& driver, double seconds, const std::function<std::optional<Vec3>()>& think) {
    const EGameState state = State();
    const double end = Time::RealNow() + seconds;
    Thumb thumb;
    while (Time::RealNow() < end) {
        const std::optional<Vec3> heading = think();
        if (!heading)
            return true;
        for (const double next = Time::RealNow() + kReactionSeconds; Time::RealNow() < next;) {
            const Vec3 offset = FlatOffset(Player().Position(), *heading);
            thumb.Steer(glm::length(offset) < kArrivalRadius / 2 ? Vec3(0) : offset);
            driver.Frame();
            if (State() != state)
                return true;
        }
    }
    return false;
}

/// Plays each direction forward a moment, with the zombies coming straight on, and takes the one that keeps them
/// furthest off without ending in a corner.
Vec3 Escape(Vec3 here, const std::vector<ZombiePtr>& threats) {
    Vec3 best = here;
    float bestScore = -std::numeric_limits<float>::infinity();
    for (int i = 0; i < kEscapeDirections; ++i) {
        const Vec3 direction = Math::Euler(0, 360.0f * static_cast<float>(i) / kEscapeDirections, 0) * Math::kForward;
        const float room = FloorMap::Clearance(here, direction, 2 * kAssumedSpeed * kLookAheadSeconds);
        float closest = kDangerRadius;
        float last = 0;
        for (const float share : {0.15f, 0.3f, 0.5f, 0.75f, 1.0f}) {
            const float seconds = share * kLookAheadSeconds;
            const Vec3 there = here + direction * std::min(room, kAssumedSpeed * seconds);
            last = kDangerRadius;
            for (const ZombiePtr& zombie : threats)
                last = std::min(last, FlatDistance(zombie->Position(), there) - zombie->Speed() * seconds);
            closest = std::min(closest, last);
        }
        if (const float score = closest + 0.4f * last + 0.12f * room; score > bestScore) {
            bestScore = score;
            best = here + direction * std::min(room, kDangerRadius);
        }
    }
    return best;
}

bool CanShoot(Vec3 from, const ZombieInfo& zombie, float range) {
    static const LayerMask walls = LayerMask::Named({"Obstacle"});
    const Vec3 target = zombie.Position();
    return FlatDistance(from, target) < range &&
           !Physics::Linecast({from.x, 1, from.z}, {target.x, 1, target.z}, walls, Triggers::Ignore);
}

Vec3 ChooseFightingSpot() {
    const Vec3 here = Player().Position();
    const float range = Player().CurrentWeapon() ? Player().CurrentWeapon()->ShootRange : kDangerRadius;
    // Blades have to get close.
    const float danger = std::min(kDangerRadius, 0.6f * range);

    std::vector<ZombiePtr> inside;
    ZombiePtr nearest;
    bool threatened = false;
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        if (zombie->IsFakeZombie || zombie->NoTarget)
            continue;
        const float distance = FlatDistance(here, zombie->Position());
        if (!zombie->CurrentRooms.empty()) {
            inside.push_back(zombie);
            threatened |= distance < danger;
        }
        if (!nearest || distance < FlatDistance(here, nearest->Position()))
            nearest = zombie;
    }
    if (threatened)
        return Escape(here, inside);
    if (!nearest || Player().CurrentInfo() || !inside.empty())
        return here;

    const FloorMap map(here);
    const Vec3 gate = nearest->Barricade ? nearest->Barricade->Position() : nearest->Position();
    const Vec3 post = nearest->Barricade ? gate - nearest->Barricade->Owner().Forward() * (0.6f * danger) : gate;
    // In front of its gate the whole queue is in sight; only one that is stuck elsewhere is worth a detour.
    if (CanShoot(post, *nearest, range) || FlatDistance(gate, nearest->Position()) > 0.5f * range)
        return map.NextCorner(post);
    return map.NextCorner(
        map.FirstWhere([&](Vec3 place) { return CanShoot(place, *nearest, 0.9f * range); }).value_or(post));
}

} // namespace

float WalkTo(Driver& driver, Vec3 goal, double seconds) {
    Pilot(driver, seconds, [goal]() -> std::optional<Vec3> {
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

bool Fight(Driver& driver, double seconds) {
    const bool ended = Pilot(driver, seconds, ChooseFightingSpot);
    driver.Settle();
    return ended;
}
