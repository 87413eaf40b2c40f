// Powerups, allies and the tank: getting past the choice, stacking its cards, and what there is to see of them.

#include "powerups.h"

#include "buttons.h"
#include "combat/bots/bot_controller.h"
#include "combat/player/player_controller.h"
#include "combat/powerups/powerup.h"
#include "combat/powerups/powerup_effects.h"
#include "combat/powerups/powerups_manager.h"
#include "combat/powerups/tank.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "engine/canvas/image.h"
#include "engine/scene/scene.h"
#include "pilot.h"
#include "screens/hud/trap_cooldown_ui.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/view_utilities.h"
#include "world/drones/drone_manager.h"
#include "world/game_logic.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

namespace {

// Only the kill handler in Ram raises it. It keeps its value after the command ends, for the
// "crushed" status to read.
int s_crushed = 0; ///< During the last `ram`.

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

// True only while a level runs, nothing is chosen yet and the manager offers a choice. The state
// is tested first, so the player is not asked about powerups outside a level.
bool IsChoiceDue() {
    return Shortcuts::GameStateManager().State() == EGameState::INGAME && !Player().IsPowerupSelected() &&
           Shortcuts::Get<PowerupsManager>()->IsChoiceOffered();
}

/// Shuffles the open choice again until that card is in that slot.
void DealCard(Driver& driver, Arguments& arguments) {
    constexpr int kMostShuffles = 1000;
    const std::string name = "Slot_" + arguments.Word();
    const int slot = arguments.Integer();
    // The selection view is looked up below, so the choice has to be on screen first.
    driver.Execute("until buttons has NoThanks within 3");
    const auto slots =
        UIViewManager::GetView(PowerupsManager::kSelectionView)->GetComponentInChildren<ChildOrderRandomizer>();
    // Looks before it shuffles, so a card that already lies in its slot stays there. After 1000
    // shuffles without a match it gives up, which is how a misspelt or absent card ends the loop.
    for (int shuffles = 0; slots->Owner().Child(slot)->Name() != name; ++shuffles) {
        if (shuffles == kMostShuffles)
            Fail("there is no card for {}", name);
        slots->RandomizePowerups();
    }
    driver.Wait(0.5);
}

/// Drives at whichever zombie is nearest.
void Ram(Driver& driver, Arguments& arguments) {
    constexpr double kLookSeconds = 0.3;
    constexpr float kRunOverHealth = -1e30f; ///< No rocket leaves as little.
    Referable witness;
    // Cleared before the handler is added, so that the count covers this run alone.
    s_crushed = 0;
    Shortcuts::Get<CrowdController>()->OnZombieKilledEvent.Add(
        &witness, [](ZombieInfo& zombie, const Ref<IZombieKiller>& killer) {
            // Adds 1 only if the killer is a tank and the health has dropped below the threshold;
            // the tank's other kills add 0.
            s_crushed += killer.As<Tank>() && zombie.Health < kRunOverHealth;
        });
    // Counts looks and does not measure time: 1 second gives four of them, at 1.0, 0.7, 0.4 and
    // 0.1 left. A walk that arrives early still uses up its whole share.
    for (double left = arguments.Seconds(); left > 0; left -= kLookSeconds) {
        // Fetched again for each look, because zombies die and appear while the tank drives.
        const auto& zombies = Shortcuts::Get<CrowdController>()->Zombies();
        const auto nearest = std::ranges::min_element(zombies, {}, [](const ZombiePtr& zombie) {
            return glm::distance(zombie->Position(), Player().Position());
        });
        // With no zombies the search returns the end, which must not be dereferenced. Waiting lets
        // the game run on until some appear.
        if (nearest == zombies.end())
            driver.Wait(kLookSeconds);
        else
            WalkTo(driver, (*nearest)->Position(), kLookSeconds);
    }
}

json PowerupStatus() {
    const auto& zombies = Shortcuts::Get<CrowdController>()->Zombies();
    // The current powerup is read only once one is selected; until then the name is empty.
    return {{"chosen", Player().IsPowerupSelected() ? EnumName(Player().CurrentPowerup()->PowerupType) : ""},
            {"target", Player().CurrentInfoPowerup() != nullptr},
            {"shielded", Player().IsShielded()},
            {"tank", Player().IsTankEquipped()},
            {"fireRate", Player().GetFireRate()},
            {"mines", Scenes::FindAll<Mine>().size()},
            {"stunned", std::ranges::count_if(zombies, [](const ZombiePtr& zombie) { return zombie->IsStunned(); })}};
}

json Bots() {
    json bots = json::array();
    for (const Ref<BotController>& bot : Shortcuts::Get<GameLogic>()->ActiveBots) {
        // Only the last of the player's rooms is compared with the bot's. A player who is in no
        // room gives false, and the test for that must come before back().
        const auto& rooms = Player().CurrentRooms();
        bots.push_back(
            {{"health", bot->Health()},
             {"weapon", bot->CurrentWeapon() ? EnumName(bot->CurrentWeapon()->WeaponType()) : ""},
             {"distance", glm::distance(bot->Position(), Player().Position())},
             {"inPlayersRoom", !rooms.empty() && std::ranges::count(bot->CurrentRooms(), rooms.back()) > 0}});
    }
    return bots;
}

json TrapDials() {
    json dials = json::array();
    for (const Ref<TrapCooldownUI>& dial : Scenes::FindAll<TrapCooldownUI>()) {
        // Inactive dials are left out, so an index in the result is a place among the visible
        // dials and does not identify a trap.
        if (dial->Owner().IsActive())
            dials.push_back(dial->Owner().FindDescendant("Fill")->GetComponent<Image>()->FillAmount());
    }
    return dials;
}

} // namespace

// Returns false at once when no choice is due, so callers may ask at any time without losing a
// wait. False also means that the button did not become pressable in time.
bool WaitForPowerupChoice(Driver& driver) {
    // The choice pops in, and something that was opened from the currency bar may lie over it.
    if (!IsChoiceDue() || !driver.WaitUntil([] { return FindPressable("NoThanks").has_value(); }, 1))
        return false;
    driver.Wait(0.5);
    return true;
}

void DeclinePowerup(Driver& driver) {
    if (WaitForPowerupChoice(driver)) {
        // Looked up again after the wait, since the button may have moved or gone in the meantime.
        // Without it there is no tap.
        if (const std::optional<VisibleButton> button = FindPressable("NoThanks"))
            driver.Tap(button->point);
    }
}

REGISTER_COMMAND("deal", DealCard);
REGISTER_COMMAND("decline", [](Driver& driver, Arguments&) { DeclinePowerup(driver); });
REGISTER_COMMAND("dismiss drone", [](Driver&, Arguments&) { Shortcuts::Get<DroneManager>()->UnspawnDrone(); });
REGISTER_COMMAND("ram", Ram);
REGISTER_GAME_STATUS("powerup", PowerupStatus);
REGISTER_STATUS("crushed", [] { return s_crushed; });
REGISTER_GAME_STATUS("bots", Bots);
REGISTER_GAME_STATUS("trapDials", TrapDials);
