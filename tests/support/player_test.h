#pragma once

#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "support/game_test.h"

/// The real game in its lobby, a few levels in, with the player on open ground far from the base.
class PlayerTest : public GameTest {
protected:
    static inline const Vec3 kField{200, 0, 200};

    void SetUp() override {
        Shortcuts::LevelManager().SetCurrentLevelIndex(2);
        BootGame();
        Player().Teleport(kField);
        RunFrames(2);
    }

    static PlayerController& Player() { return *Shortcuts::Get<PlayerController>(); }
    static GameParameterList& Parameters() { return Shortcuts::GameParameters(); }
    static GameSaveData& Save() { return Shortcuts::SaveData(); }
    static EGameState State() { return Shortcuts::GameStateManager().State(); }

    void EnterState(EGameState state) {
        Shortcuts::GameStateManager().SetState(state);
        ASSERT_TRUE(RunUntil([state] { return State() == state; }, 5));
    }

    /// A zombie that stands still, that far from the middle of the field, and does not count towards the level.
    static ZombiePtr AddZombie(Vec3 offset, EZombieType type = EZombieType::NORMAL, float health = 1000) {
        const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->RegisterZombie(
            CrowdController::SpawnZombieObject(type, kField + offset), nullptr, type, 0);
        zombie->Health = zombie->MaxHealth = health;
        zombie->AttackDamage = 1;
        return zombie;
    }

    /// A thin wall across the X axis.
    Ref<Object> AddWall(Vec3 offset) {
        const Ref<Object> wall = Spawn(R"({"layer": "Obstacle", "BoxCollider": {"size": [0.1, 6, 3]}})");
        wall->SetPosition(kField + offset);
        return wall;
    }
};
