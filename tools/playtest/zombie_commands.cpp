/*
 * Adds zombies to a running level and switches the player's shooting off and on, for scripts.
 */
#include "arguments.h"
#include "driver.h"
#include "registry.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/base/enum_names.h"
#include "engine/base/strings.h"
#include "world/level/level_logic.h"
#include "world/level/zombie_spawner.h"

namespace {

void SpawnZombies(Driver& driver, Arguments& arguments) {
    const std::string name = arguments.Word();
    const std::optional<EZombieType> type = ParseEnum<EZombieType>(Strings::ToUpper(name));
    if (!type)
        Fail("there is no zombie \"{}\"", name);
    LevelLogic& level = *Shortcuts::Get<LevelLogic>();
    if (Shortcuts::GameStateManager().State() != EGameState::INGAME || level.ActiveSpawners().empty())
        Fail("no level is running");

    // One zombie by default; zero or less spawns none. Both totals go up before each spawn, so the
    // level's count includes the extra zombies, and a frame passes between one and the next.
    for (int left = arguments.IsEmpty() ? 1 : arguments.Integer(); left > 0; --left) {
        ++level.TotalZombies;
        ++level.SpawnedZombies;
        level.ActiveSpawners().front()->SpawnZombie(*type, 0);
        driver.Frame();
    }
}

void SetCeasefire(Driver& driver, Arguments& arguments) {
    TokenStack& preventShoot = Shortcuts::Get<PlayerController>()->PreventShoot;
    // The driver's address is its token. Dropping any old one first means that switching on twice
    // still leaves a single token to remove.
    if (preventShoot.IsHeldBy(&driver))
        preventShoot.RemoveToken(&driver);
    if (arguments.Switch())
        preventShoot.AddToken(&driver);
}

} // namespace

REGISTER_COMMAND("spawn", SpawnZombies);
REGISTER_COMMAND("set ceasefire", SetCeasefire);
