/*
 * Sets up a running level for crowd tests and gives them zombies to act on. The constructor
 * prepares the save, boots the game, enters the level and only then fetches the level and the
 * player, because booting replaces the engine. New zombies are tied to the gate found in the
 * current world.
 */
#include "support/crowd_test.h"

#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "world/base/barricade.h"
#include "world/worlds/world_level.h"
#include "world/worlds/world_manager.h"

CrowdTest::CrowdTest() {
    Shortcuts::LevelManager().SetCurrentLevelIndex(1);
    // Has to precede BootGame, whose quit writes the save that the restarted game begins from.
    Shortcuts::SaveData().UpgradeLevels[EUpgradeType::PLAYER_HEALTH] = 49;
    // The shipped formula is a constant, which would hide a factor that gets lost.
    Parameters().ZombieCoinFormula.SetValue("ZombieCoinFormula", std::string("[zombie_level] * 0.5 + 1"), true);
    BootGame();
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    Level().SetEnabled(false);
    Level().TotalZombies = 10'000;
    Player().PreventShoot.AddToken(this);
    Player().Teleport(Vec3(0));
    RunFrames(3);
}

Ref<Object> CrowdTest::InWorld(std::string_view name) {
    return Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner().FindDescendant(name);
}

Ref<Barricade> CrowdTest::Gate() {
    return InWorld("GateA")->GetComponentInChildren<Barricade>();
}

ZombiePtr CrowdTest::AddZombie(EZombieType type, Vec3 position) {
    const Quat facing = Math::LookRotation(Math::Flat(Player().Position() - position));
    return Crowd().RegisterZombie(CrowdController::SpawnZombieObject(type, position, facing), Gate(), type, 1);
}

ZombiePtr CrowdTest::AddStanding(EZombieType type, Vec3 position) {
    const ZombiePtr zombie = AddZombie(type, position);
    zombie->SetSpeed(0);
    return zombie;
}

// Launches and lands the shot in one call, so no bullet has to fly in between.
void CrowdTest::Shoot(const ZombiePtr& zombie, float damage) {
    zombie->ShotLaunched(damage);
    zombie->Hit(Player());
}
