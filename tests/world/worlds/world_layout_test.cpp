// The rules of docs/world.md that a floor plan has to keep, tried on every world that ships.

#include "combat/player/player_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "economy/chests/treasure_chest_object.h"
#include "economy/skins/skin_trigger.h"
#include "economy/upgrades/merchant_trigger.h"
#include "economy/weapons/weapon_holder.h"
#include "engine/assets/asset.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/model.h"
#include "engine/render/model_renderer.h"
#include "screens/common/rails.h"
#include "screens/powerups/try_tank.h"
#include "support/level_test.h"
#include "world/base/barricade.h"
#include "world/base/manual_section_unlocker.h"
#include "world/base/room.h"
#include "world/base/section.h"
#include "world/base/section_unlocker.h"
#include "world/defences/defender.h"
#include "world/drones/drone_manager.h"
#include "world/level/level_logic.h"
#include "world/level/zombie_spawner.h"
#include "world/navigation/navigation.h"
#include "world/navigation/waypoint.h"
#include "world/worlds/world_manager.h"

#include <glm/gtx/intersect.hpp>
#include <set>

namespace {

constexpr float kBodyRadius = 0.4f;
constexpr float kStep = 0.25f;

const std::vector<Ref<Room>>& Rooms() {
    return Shortcuts::Get<Navigation>()->Rooms();
}

bool IsInARoom(Vec3 point) {
    return std::ranges::any_of(Rooms(), [point](const Ref<Room>& room) { return room->Covers(point); });
}

bool Fits(Vec3 point, LayerMask layers, float radius = kBodyRadius) {
    std::array<Ref<Collider>, 1> blocker;
    return Physics::OverlapSphere({point.x, 1, point.z}, radius, blocker, layers, Triggers::Ignore) == 0;
}

bool BodyFits(Vec3 point, float radius) {
    static const LayerMask layers = LayerMask::Named({"Default", "Obstacle", "Window", "PlayerObstacle"});
    return Fits(point, layers, radius);
}

bool PlayerFits(Vec3 point) {
    return BodyFits(point, kBodyRadius);
}

bool ZombieFits(Vec3 point) {
    static const LayerMask layers = LayerMask::Named({"Default", "Obstacle", "Window"});
    return Fits(point, layers);
}

bool AllAlong(Vec3 from, Vec3 to, const std::function<bool(Vec3)>& test) {
    const int steps = 1 + static_cast<int>(glm::distance(from, to) / kStep);
    for (int step = 0; step <= steps; ++step) {
        if (!test(Math::Lerp(from, to, static_cast<float>(step) / static_cast<float>(steps))))
            return false;
    }
    return true;
}

/// Walks everywhere that the player can from a point, with every barricade broken, and finds floor that is no room's.
std::optional<Vec3> FindLeak(Vec3 start) {
    std::vector<std::pair<int, int>> open{{0, 0}};
    std::set<std::pair<int, int>> seen{{0, 0}};
    while (!open.empty()) {
        const auto [x, z] = open.back();
        open.pop_back();
        Vec3 point = start + Vec3(x, 0, z) * kStep;
        if (!PlayerFits(point))
            continue;
        if (!IsInARoom(point))
            return point;
        for (const auto& next : {std::pair{x + 1, z}, {x - 1, z}, {x, z + 1}, {x, z - 1}}) {
            if (seen.insert(next).second)
                open.push_back(next);
        }
    }
    return std::nullopt;
}

/// Finds a gap that the player can be squeezed into, but that is too narrow to walk out of.
std::optional<Vec3> FindWedge(Vec3 start) {
    constexpr float kSqueezedRadius = 0.29f;
    constexpr float kFineStep = 0.125f;
    constexpr int kStepsOut = 4;
    const auto placeOf = [start](int x, int z) { return start + Vec3(x, 0, z) * kFineStep; };
    const auto hasWayOut = [&](int x, int z) {
        for (int dx = -kStepsOut; dx <= kStepsOut; ++dx) {
            for (int dz = -kStepsOut; dz <= kStepsOut; ++dz) {
                if (PlayerFits(placeOf(x + dx, z + dz)))
                    return true;
            }
        }
        return false;
    };
    std::vector<std::pair<int, int>> open{{0, 0}};
    std::set<std::pair<int, int>> seen{{0, 0}};
    while (!open.empty()) {
        const auto [x, z] = open.back();
        open.pop_back();
        if (!PlayerFits(placeOf(x, z))) {
            if (!BodyFits(placeOf(x, z), kSqueezedRadius))
                continue;
            if (!hasWayOut(x, z))
                return placeOf(x, z);
        }
        for (const auto& next : {std::pair{x + 1, z}, {x - 1, z}, {x, z + 1}, {x, z - 1}}) {
            if (seen.insert(next).second && IsInARoom(placeOf(next.first, next.second)))
                open.push_back(next);
        }
    }
    return std::nullopt;
}

/// The shape of something that stands in a room.
struct Furniture {
    explicit Furniture(const ModelRenderer& renderer) : path(renderer.Owner().Path()) {
        const MeshData& mesh = renderer.GetModel()->Mesh();
        for (const std::uint32_t index : mesh.indices) {
            corners.push_back(renderer.Owner().TransformPoint(mesh.vertices[index].position));
            bounds.Include(corners.back());
        }
    }

    bool Meets(Vec3 from, Vec3 way) const {
        const Vec3 to = from + way;
        if (glm::any(glm::lessThan(glm::max(from, to), bounds.min)) ||
            glm::any(glm::greaterThan(glm::min(from, to), bounds.max)))
            return false;
        for (std::size_t i = 0; i < corners.size(); i += 3) {
            Vec2 place;
            float share = 0;
            if (glm::intersectRayTriangle(from, way, corners[i], corners[i + 1], corners[i + 2], place, share) &&
                share >= 0 && share <= 1)
                return true;
        }
        return false;
    }

    std::string path;
    std::vector<Vec3> corners; ///< Three to a triangle, in the world.
    Bounds bounds{Vec3(Math::kInfinity), Vec3(-Math::kInfinity)};
};

/// How many of six points of a player who stands there it hides from the camera.
int PointsHidden(const Furniture& piece, Vec3 player) {
    constexpr Vec3 kTowardCamera{0, 6.1f, -4};
    constexpr Vec3 kBody[] = {{0, 0.5f, 0},      {-0.3f, 1, 0},    {0.3f, 1, 0},
                              {-0.35f, 1.5f, 0}, {0.35f, 1.5f, 0}, {0, 1.9f, 0}};
    return static_cast<int>(
        std::ranges::count_if(kBody, [&](Vec3 point) { return piece.Meets(player + point, kTowardCamera); }));
}

class WorldLayout : public LevelTest {
protected:
    static WorldManager& Manager() { return *Shortcuts::Get<WorldManager>(); }

    /// As a player who has just won his way there.
    void EnterWorld(const Ref<WorldDefinition>& world) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(Manager().GetWorldStartLevel(world));
        Manager().SwitchToNewWorld(world);
        RunFrames(3);
    }

    /// Runs `check` on every world as it starts, and again after each room that is bought in the authored order.
    void ForEveryStage(const std::function<void()>& check) {
        for (const int entrances : {4, Parameters().WorldOneEntrances.Value()}) {
            Set(Parameters().WorldOneEntrances, entrances);
            for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
                if (entrances == 4 && start > 0)
                    continue;
                SCOPED_TRACE(fmt::format("world {}, {} entrances", world->AssetName(), entrances));
                Shortcuts::SaveData().SectionData.clear();
                EnterWorld(world);
                check();
                GrowBase(check);
            }
        }
    }

    void GrowBase(const std::function<void()>& check) {
        for (const Ref<Section>& section :
             Manager().CurrentWorldInstance()->GetComponentsInChildren<Section>(Inactive::Include)) {
            if (section->Unlocked)
                continue;
            SCOPED_TRACE("up to " + section->UniqueId());
            section->UnlockSection();
            RunSeconds(0.6);
            if (section->GetComponentInChildren<Room>())
                check();
        }
    }
};

TEST_F(WorldLayout, IdsAreUniqueAcrossWorlds) {
    std::set<std::string> ids;
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        for (const Ref<Section>& section : world->WorldTemplate->GetComponentsInChildren<Section>(Inactive::Include))
            EXPECT_TRUE(ids.insert(section->UniqueId()).second) << section->UniqueId();
    }
}

TEST_F(WorldLayout, EveryWorldHasAFreeStandingWardrobeInARoomThatMustBeBought) {
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        SCOPED_TRACE(world->AssetName());
        EnterWorld(world);
        EXPECT_FALSE(Manager().CurrentWorldInstance()->GetComponentInChildren<SkinTrigger>());
        GrowBase([] {});
        const Ref<SkinTrigger> circle = Manager().CurrentWorldInstance()->GetComponentInChildren<SkinTrigger>();
        ASSERT_TRUE(circle);
        for (const Ref<Collider>& other : Manager().CurrentWorldInstance()->GetComponentsInChildren<Collider>()) {
            const bool isAnotherSpot =
                other->IsTrigger() && !other->GetComponent<Room>() && !other->GetComponent<SkinTrigger>();
            EXPECT_FALSE(isAnotherSpot && glm::distance(other->Position(), circle->Position()) < 2)
                << other->Owner().Path() << " stands on it";
        }
    }
}

TEST_F(WorldLayout, NobodyStandsAtAShopAndInAnotherCircleAtOnce) {
    // Seen from above, each is a rectangle, perhaps of no size, with a rounded rim.
    struct Spot {
        explicit Spot(const Ref<Collider>& collider) : core(collider->WorldBounds()) {
            rim = collider.As<BoxCollider>() ? 0 : std::min(core.Size().x, core.Size().z) / 2;
            core = {core.min + rim, core.max - rim};
        }
        float DistanceTo(const Spot& other) const {
            const Vec3 gap = glm::max(core.min - other.core.max, other.core.min - core.max);
            return glm::length(glm::max(Math::Flat(gap), Vec3(0))) - rim - other.rim;
        }
        Bounds core;
        float rim = 0;
    };
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        EnterWorld(world);
        const std::vector<Ref<Collider>> colliders =
            Manager().CurrentWorldInstance()->GetComponentsInChildren<Collider>(Inactive::Include);
        for (const Ref<Collider>& shop : colliders) {
            if (!shop->GetComponent<MerchantTrigger>() && !shop->GetComponent<SkinTrigger>() &&
                !shop->GetComponent<WeaponHolder>())
                continue;
            for (const Ref<Collider>& other : colliders) {
                if (shop == other || other->Owner().Layer() != shop->Owner().Layer())
                    continue;
                EXPECT_GT(Spot(shop).DistanceTo(Spot(other)), 2 * kBodyRadius)
                    << world->AssetName() << ": " << shop->Owner().Path() << ", " << other->Owner().Path();
            }
        }
    }
}

// The player is served where he passes, so no screen opens on the straight way to what he wants to buy. A chest's
// covers everything, so that one opens on no way at all.
TEST_F(WorldLayout, NoShopLiesOnTheWayToARoomsPadAndNoChestOnAnyWay) {
    ForEveryStage([] {
        const WorldLevel& world = *Manager().CurrentWorldInstance();
        std::vector<Vec3> starts{world.SpawnTransform()->Position()};
        struct Goal {
            std::string path;
            Vec3 place;
            bool isPad = false;
        };
        std::vector<Goal> goals;
        for (const Ref<SectionUnlocker>& pad : world.GetComponentsInChildren<SectionUnlocker>(Inactive::Include)) {
            if (pad->Owner().IsActive())
                goals.push_back({pad->Owner().Path(), pad->Position(), true});
            else
                starts.push_back(pad->Position() + pad->Owner().Forward() * 2.0f);
        }
        for (const Ref<Barricade>& gate : world.GetComponentsInChildren<Barricade>())
            starts.push_back(gate->Position() - gate->Owner().Forward() * 1.5f);
        const auto add = [&]<class Spot>(std::type_identity<Spot>) {
            for (const Ref<Spot>& spot : world.GetComponentsInChildren<Spot>())
                goals.push_back(
                    {spot->Owner().Path(), Math::Flat(spot->template GetComponent<Collider>()->WorldCentre())});
        };
        add(std::type_identity<UpgradeTrigger>());
        add(std::type_identity<ManualSectionUnlocker>());
        add(std::type_identity<MerchantTrigger>());

        for (const Ref<SphereCollider>& circle : world.GetComponentsInChildren<SphereCollider>()) {
            if (!circle->GetComponent<MerchantTrigger>() && !circle->GetComponent<SkinTrigger>() &&
                !circle->GetComponent<TreasureChestObject>())
                continue;
            const bool isChest = static_cast<bool>(circle->GetComponent<TreasureChestObject>());
            const auto isClear = [&](Vec3 point) {
                // Nobody walks quite straight.
                const float reach = circle->WorldBounds().Size().x / 2 + kBodyRadius + (isChest ? 0.3f : 0);
                return glm::distance(Math::Flat(point), Math::Flat(circle->WorldCentre())) > reach;
            };
            for (const auto& [path, end, isPad] : goals) {
                if (!isPad && !isChest)
                    continue;
                for (const Vec3& start : starts) {
                    const bool isOneRoom = std::ranges::any_of(
                        Rooms(), [&](const Ref<Room>& room) { return room->Covers(start) && room->Covers(end); });
                    EXPECT_TRUE(!isOneRoom || !AllAlong(start, end, PlayerFits) || !isClear(start) ||
                                AllAlong(start, end, isClear))
                        << circle->Owner().Path() << " on the way to " << path << " from " << start.x << ", "
                        << start.z;
                }
            }
        }
    });
}

// What is drawn on the floor, the tutorial's halos included, promises no more than what serves him.
TEST_F(WorldLayout, WhoeverStandsOnTheRimOfASignOnTheFloorIsServedThere) {
    const LayerMask layers = LayerMask::Named({"Trigger", "Barricade"});
    const auto serving = [layers](Vec3 point) {
        std::array<Ref<Collider>, 8> found;
        const int count = Physics::OverlapSphere({point.x, 0.8f, point.z}, kBodyRadius + 0.01f, found, layers);
        std::set<const Collider*> spots;
        for (const Ref<Collider>& spot : std::span(found).first(count))
            spots.insert(&*spot);
        return spots;
    };
    std::set<std::string> signs;
    ForEveryStage([&] {
        const Object& base = Manager().CurrentWorldInstance()->Owner();
        for (const Ref<Canvas>& sign : base.GetComponentsInChildren<Canvas>(Inactive::Include)) {
            if (sign->Owner().Parent()->Name() != "Halo" && !sign->GetComponent<FloorSign>())
                continue;
            const std::set<const Collider*> here = serving(sign->Position());
            if (here.empty())
                continue; // Its room is closed, or it has sold what it had.
            signs.insert(sign->Owner().Path());
            const float radius = sign->GetComponent<RectTransform>()->Width() * sign->Owner().LocalScale().x / 2;
            for (int angle = 0; angle < 360; angle += 15) {
                const float turn = glm::radians(static_cast<float>(angle));
                const Vec3 point = sign->Position() + Vec3(std::sin(turn), 0, std::cos(turn)) * radius;
                const std::set<const Collider*> there = serving(point);
                const auto servesThere = [&](const Collider* spot) { return there.contains(spot); };
                EXPECT_TRUE(!PlayerFits(point) || std::ranges::any_of(here, servesThere))
                    << sign->Owner().Path() << " at " << angle << " degrees";
            }
        }
    });
    EXPECT_TRUE(signs.contains("WorldOne/Arrows/Arrow_shotgun/Marker/Halo/Frame"));
}

// After a defeat, an away mode or a flight he is put there, and has not come to buy.
TEST_F(WorldLayout, NobodyIsPutDownInACircle) {
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        EnterWorld(world);
        const Vec3 spawn = Manager().CurrentWorldInstance()->SpawnTransform()->Position();
        std::array<Ref<Collider>, 1> circle;
        EXPECT_EQ(Physics::OverlapSphere(spawn + Math::kUp, kBodyRadius, circle, LayerMask::Named({"Trigger"})), 0)
            << world->AssetName() << ": " << circle[0]->Owner().Path();
    }
}

TEST_F(WorldLayout, ThePlayerIsWalledInAndAlwaysInARoom) {
    ForEveryStage([] {
        const Vec3 spawn = Manager().CurrentWorldInstance()->SpawnTransform()->Position();
        ASSERT_TRUE(PlayerFits(spawn));
        std::vector<Vec3> starts{spawn};
        for (const Ref<Room>& room : Rooms())
            starts.push_back(room->Waypoints().at(0)->Position());
        for (const Vec3& start : starts) {
            const std::optional<Vec3> leak = FindLeak(start);
            ASSERT_FALSE(leak) << "no room at x " << leak->x << ", z " << leak->z;
        }
    });
}

TEST_F(WorldLayout, ThePlayerCanWedgeNowhere) {
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        EnterWorld(world);
        GrowBase([] {});
        const std::optional<Vec3> wedge = FindWedge(Manager().CurrentWorldInstance()->SpawnTransform()->Position());
        EXPECT_FALSE(wedge) << world->AssetName() << ": at x " << wedge->x << ", z " << wedge->z;
    }
}

TEST_F(WorldLayout, NothingInARoomHidesThePlayerOrGoesThroughHim) {
    constexpr float kLow = 0.6f;
    constexpr float kShadow = 2; ///< Metres behind a thing in which it could hide him.
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        EnterWorld(world);
        GrowBase([] {});
        for (const Ref<ModelRenderer>& renderer :
             Manager().CurrentWorldInstance()->GetComponentsInChildren<ModelRenderer>()) {
            // A defender turns, and holds his gun over whoever stands beside him. The small tank is stepped onto.
            if (!renderer->GetComponentInParent<Section>() || renderer->GetComponentInParent<Defender>() ||
                renderer->GetComponentInParent<TryTank>() || renderer->WorldBounds().Max().y < kLow)
                continue;
            const Furniture piece(*renderer);
            for (float x = piece.bounds.min.x - kBodyRadius; x < piece.bounds.max.x + kBodyRadius; x += kStep) {
                for (float z = piece.bounds.min.z - kBodyRadius; z < piece.bounds.max.z + kShadow; z += kStep) {
                    const Vec3 place(x, 0, z);
                    if (!PlayerFits(place) || !IsInARoom(place))
                        continue;
                    EXPECT_LT(PointsHidden(piece, place), 4) << piece.path << " hides him at x " << x << ", z " << z;
                    EXPECT_FALSE(piece.Meets(place + Vec3(0, kLow, 0), {0.01f, 1.2f, 0.01f}))
                        << piece.path << " goes through him at x " << x << ", z " << z;
                }
            }
        }
    }
}

TEST_F(WorldLayout, NoLandmarkOfInfiniteModeHidesThePlayer) {
    constexpr float kReach = 5;
    for (const std::string& name : Assets::List("templates/landmarks")) {
        const Vec3 farOff(500, 0, 500);
        const Ref<Object> landmark = Instantiate(Assets::Template("landmarks/" + name), farOff);
        RunFrames(1);
        const Furniture piece(*landmark->Find("Look")->GetComponent<ModelRenderer>());
        int most = 0;
        for (float x = -kReach; x < kReach; x += kStep) {
            for (float z = 0; z < kReach; z += kStep) {
                if (const Vec3 place = farOff + Vec3(x, 0, z); PlayerFits(place))
                    most = std::max(most, PointsHidden(piece, place));
            }
        }
        EXPECT_LT(most, 5) << name;
        landmark->Destroy();
    }
}

TEST_F(WorldLayout, LinksGoBothWaysOverOpenFloorAndJoinEveryRoom) {
    ForEveryStage([] {
        for (const Ref<Room>& room : Rooms()) {
            for (const Ref<Waypoint>& waypoint : room->Waypoints()) {
                SCOPED_TRACE(waypoint->Owner().Path());
                ASSERT_EQ(waypoint->GetRoom(), room) << "is not a direct child of its room";
                EXPECT_TRUE(room->Covers(waypoint->Position()));
                for (const Ref<Waypoint>& other : waypoint->ConnectedWaypoint()) {
                    if (!other->Owner().IsActive())
                        continue;
                    SCOPED_TRACE("to " + other->Owner().Path());
                    EXPECT_THAT(other->ConnectedWaypoint(), testing::Contains(waypoint));
                    // Within one room this is its convexity; between two, that they overlap in the doorway.
                    EXPECT_TRUE(AllAlong(waypoint->Position(), other->Position(), [&](Vec3 point) {
                        return ZombieFits(point) && (room->Covers(point) || other->GetRoom()->Covers(point));
                    }));
                }
                for (const Ref<Room>& other : Rooms()) {
                    EXPECT_TRUE(other == room || Shortcuts::Get<Navigation>()->FindPath({waypoint, other}))
                        << "cannot be reached from " << other->Owner().Path();
                }
            }
        }
    });
}

TEST_F(WorldLayout, EntrancesLeadFromOpenGroundIntoARoom) {
    ForEveryStage([this] {
        ASSERT_GE(Logic().ActiveSpawners().size(), 1);
        StartWaves("1:nor_A");
        for (const Ref<ZombieSpawner>& spawner : Logic().ActiveSpawners()) {
            SCOPED_TRACE(spawner->Owner().Path());
            EXPECT_TRUE(spawner->AlertIcon());
            const Barricade& gate = *spawner->GetBarricade();
            const Vec3 outside = gate.OutsideWaypoint()->Position();
            const Waypoint& inside = *gate.OutsideWaypoint()->ConnectedWaypoint().at(0);
            EXPECT_TRUE(inside.Owner().IsActive() && inside.GetRoom());
            EXPECT_TRUE(AllAlong(outside, inside.Position(), ZombieFits));
            for (int i = 0; i < 12; ++i) {
                spawner->SpawnZombie(EZombieType::NORMAL, 1);
                const Vec3 start = Zombies().back()->Position();
                EXPECT_NEAR(glm::distance(start, gate.Position()), 20, 5);
                ASSERT_TRUE(AllAlong(start, outside, [](Vec3 point) { return ZombieFits(point) && !IsInARoom(point); }))
                    << "the way from x " << start.x << ", z " << start.z << " is blocked";
            }
        }
        Enter(EGameState::LOBBY);
    });
}

TEST_F(WorldLayout, ZombiesFromEveryGateReachThePlayerInEveryRoom) {
    Set(Parameters().WorldOneEntrances, 4);
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        EnterWorld(world);
        GrowBase([] {});
        // Turrets, shooters and the drone would stop the zombies on their way.
        for (const Ref<Defender>& defender : Manager().CurrentWorldInstance()->GetComponentsInChildren<Defender>())
            defender->Owner().SetActive(false);
        for (const Ref<Room>& room : std::vector(Rooms())) {
            // The level's own zombie never comes.
            StartWaves("9999-sw_1:nor_A");
            Shortcuts::Get<DroneManager>()->UnspawnDrone();
            Player().Teleport(room->Waypoints().at(0)->Position());
            for (const Ref<ZombieSpawner>& spawner : Logic().ActiveSpawners()) {
                spawner->SpawnZombie(EZombieType::FAST, 0);
                const ZombiePtr zombie = Zombies().back();
                const auto arrived = [&] {
                    // Again and again, since a repair drone that is under way mends it once more.
                    spawner->GetBarricade()->TakeDamage(1000);
                    return glm::distance(zombie->Position(), Player().Position()) < 2;
                };
                EXPECT_TRUE(RunUntil(arrived, 40))
                    << "from " << spawner->Owner().Path() << " to " << room->Owner().Path() << ": stuck at x "
                    << zombie->Position().x << ", z " << zombie->Position().z;
                Logic().TotalZombies += 1;
                Kill(zombie);
            }
            Enter(EGameState::LOBBY);
            // Or the lobby's repair drones would set off for the barricades that the next round breaks.
            RunSeconds(0.6);
        }
    }
}

} // namespace
