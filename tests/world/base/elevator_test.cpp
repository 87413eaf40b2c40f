#include "world/base/elevator.h"

#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "combat/zombies/zombie_info.h"
#include "support/level_test.h"
#include "world/base/barricade.h"
#include "world/base/section.h"
#include "world/level/level_logic.h"
#include "world/level/zombie_spawner.h"
#include "world/worlds/world_manager.h"

namespace {

using EZombieState = ZombieInfo::EZombieState;

/// The third world, with every room but the depot, which holds the east end of its pair.
class Elevators : public LevelTest {
protected:
    Elevators() {
        Shortcuts::Get<WorldManager>()->SwitchToNewWorld(Assets::Load<WorldDefinition>("three"));
        RunFrames(3);
        for (const char* id : {"Z3-2", "Z3-3", "Z3-4"})
            Buy(id);
    }

    void Buy(const std::string& id) {
        Section::Find(id)->UnlockSection();
        RunSeconds(0.7);
    }

    static Elevator& End(const std::string& side) {
        const Object& world = Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner();
        return *world.FindDescendant("Elevator_" + side)->GetComponent<Elevator>();
    }

    void StepInto(const std::string& side) {
        Player().Teleport(End(side).Position());
        RunSeconds(0.3);
    }

    bool ArrivesBefore(const std::string& side) {
        RunSeconds(4);
        const Vec3 exit = End(side).Position() - End(side).Owner().Forward() * 2.5f;
        return glm::distance(Player().Position(), exit) < 0.3f && !Player().PreventMove.HasToken() &&
               !Player().CurrentRooms().empty();
    }
};

TEST_F(Elevators, OpenWithTheirPartnerAndRunBothWaysInTheLobby) {
    EXPECT_TRUE(End("West").IsLocked());
    Buy("Z3-5");
    StepInto("West");
    EXPECT_TRUE(ArrivesBefore("East"));
    StepInto("East");
    EXPECT_TRUE(ArrivesBefore("West"));
}

TEST_F(Elevators, CarryThePlayerOnceInALevel) {
    Buy("Z3-5");
    StartWaves("9999-sw_1:nor_A");
    StepInto("West");
    EXPECT_TRUE(ArrivesBefore("East"));
    StepInto("East");
    EXPECT_FALSE(ArrivesBefore("West"));

    Player().Teleport(Vec3(0));
    Enter(EGameState::LOBBY);
    RunSeconds(1);
    StepInto("East");
    EXPECT_TRUE(ArrivesBefore("West"));
}

TEST_F(Elevators, ZombiesWaitOutTheRideAndThenGoBackToTheirBarricade) {
    Buy("Z3-5");
    StartWaves("9999-sw_1:nor_A");
    ZombieSpawner& spawner = *Logic().ActiveSpawners().front();
    spawner.SpawnZombie(EZombieType::NORMAL, 1);
    const ZombiePtr zombie = Zombies().back();
    ASSERT_TRUE(RunUntil([&] { return zombie->ZombieState() == EZombieState::ATTACK; }));

    StepInto("West");
    RunSeconds(1.3);
    EXPECT_EQ(zombie->ZombieState(), EZombieState::IDLE);
    EXPECT_EQ(spawner.GetBarricade()->GetHealthPercent(), 1);
    EXPECT_TRUE(RunUntil([&] { return spawner.GetBarricade()->GetHealthPercent() < 1; }, 5));
}

TEST_F(Elevators, ARideGoesOnAsItsLevelEnds) {
    Buy("Z3-5");
    for (const float seconds : {0.0f, 0.5f, 1.0f, 1.5f, 2.0f, 2.5f}) {
        SCOPED_TRACE(seconds);
        StartWaves("9999-sw_1:nor_A");
        StepInto("West");
        RunSeconds(seconds);
        Enter(EGameState::VICTORY);
        Enter(EGameState::LOBBY);
        EXPECT_TRUE(ArrivesBefore("East"));
        Player().Teleport(Vec3(0));
        RunSeconds(1);
    }
}

TEST_F(Elevators, ATransitionThatIsAlreadyPlayingDoesNotStrandTheRider) {
    Buy("Z3-5");
    ASSERT_TRUE(Shortcuts::Get<ScreenTransitionHandler>()->Show(1, 1, 1, Color::White()));
    StepInto("West");
    EXPECT_TRUE(ArrivesBefore("East"));
}

TEST_F(Elevators, APlayerKilledOnTheThresholdStaysThereAndWalksFreelyAfterTheDefeat) {
    Buy("Z3-5");
    StartWaves("9999-sw_1:nor_A");
    const Vec3 threshold = End("West").Position() - End("West").Owner().Forward() * 0.6f;
    Player().Teleport(threshold);
    ASSERT_TRUE(RunUntil([] { return End("West").IsLocked(); }, 1));
    Player().Die(EZombieType::NORMAL, 1);
    RunSeconds(6);
    EXPECT_LT(glm::distance(Player().Position(), threshold), 1);

    Enter(EGameState::LOBBY);
    const Vec3 spawn = Player().Position();
    RunSeconds(2);
    EXPECT_LT(glm::distance(Player().Position(), spawn), 0.1f);
    StepInto("West");
    EXPECT_TRUE(ArrivesBefore("East"));
}

TEST_F(Elevators, WhoeverCarriesTheRiderOffEndsHisTrip) {
    const Vec3 arena{200, 0, 200};
    Buy("Z3-5");
    // On the way down, up, and out.
    for (const float seconds : {0.3f, 1.3f, 2.0f}) {
        SCOPED_TRACE(seconds);
        StepInto("West");
        RunSeconds(seconds);
        Player().SetupNewSpawn(arena);
        RunSeconds(4);
        EXPECT_LT(glm::distance(Player().Position(), arena), 0.1f);
        EXPECT_FALSE(Player().PreventMove.HasToken());
        StepInto("West");
        EXPECT_TRUE(ArrivesBefore("East"));
    }
}

TEST_F(Elevators, ARiderWhoseWayOutIsBlockedCanMoveAndIsNotShutIn) {
    const Elevator& end = End("East");
    const Object& door = *end.Owner().FindDescendant("Door");
    const auto steer = [this](float z) {
        for (int frame = 0; frame < 30; ++frame) {
            Player().PlayerMovement()->Move({0, z});
            RunFrames();
        }
        return Player().Position().z;
    };
    Buy("Z3-5");
    StartWaves("9999-sw_1:nor_A");
    const Ref<Object> crowd = Spawn(R"({"layer": "Obstacle", "BoxCollider": {"size": [4, 6, 0.4]}})");
    crowd->SetPosition(end.Position() + Vec3(0, 0, -1.6f));
    StepInto("West");
    RunSeconds(4);
    const float held = Player().Position().z;
    EXPECT_GT(steer(1), held + 0.5f);
    EXPECT_EQ(door.Layer(), Elevator::ZOMBIE_OBSTACLE_LAYER);

    crowd->Destroy();
    EXPECT_LT(steer(-1), held - 1);
    EXPECT_EQ(door.Layer(), Elevator::OBSTACLE_LAYER);
}

TEST_F(Elevators, ADefeatEndsAWalkThatBeganAfterTheFall) {
    StartWaves("9999-sw_1:nor_A");
    Player().Die(EZombieType::NORMAL, 1);
    Player().PlayerMovement()->MoveTo(End("West").Position());
    Enter(EGameState::LOBBY);
    const Vec3 spawn = Player().Position();
    RunSeconds(1);
    EXPECT_LT(glm::distance(Player().Position(), spawn), 0.1f);
}

} // namespace
