// The drone, its modules and the barricades that repair drones mend.

#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "driver.h"
#include "engine/base/strings.h"
#include "engine/scene/scene.h"
#include "world/base/barricade.h"
#include "world/drones/drone.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_base.h"
#include "world/drones/repair_drone.h"

#include <nlohmann/json.hpp>

namespace {

// The first drone found speaks for all of them. Without a drone the "distance" field is absent,
// while the others keep the defaults set here.
nlohmann::json DroneStatus() {
    const std::vector<Ref<Drone>> drones = Scenes::FindAll<Drone>();
    nlohmann::json status = {
        {"inPlay", drones.size()}, {"module", ""}, {"level", 0}, {"frozen", 0}, {"shielding", false}};
    if (!drones.empty())
        status["distance"] = glm::distance(drones.front()->Position(), Shortcuts::Get<PlayerController>()->Position());
    // Null both when there is no drone and when the drone carries no module, and either way the
    // defaults stand.
    if (const Ref<DroneModuleBase> module = drones.empty() ? nullptr : drones.front()->CurrentModule()) {
        status["module"] = EnumName(module->DroneModuleType());
        status["level"] = module->Level();
        // Both must hold, so a shielded player does not count while the drone carries another
        // module.
        status["shielding"] =
            module->DroneModuleType() == EDroneModuleType::SHIELD && Shortcuts::Get<PlayerController>()->IsShielded();
        // Counts zombies that are frozen to any degree above zero, but only while the drone has a
        // module.
        status["frozen"] =
            std::ranges::count_if(Shortcuts::Get<CrowdController>()->Zombies(),
                                  [](const ZombiePtr& zombie) { return zombie->FreezePercentage() > 0; });
    }
    return status;
}

nlohmann::json RepairStatus() {
    const auto isBroken = [](const Ref<Barricade>& barricade) { return barricade->IsDestroyed(); };
    float health = 0;
    // Each barricade weighs as much as its segments: a health value of 0.5 with 4 segments adds 2
    // to the sum.
    for (const Ref<Barricade>& barricade : Scenes::FindAll<Barricade>())
        health += barricade->GetHealthPercent() * static_cast<float>(barricade->GetHealthSegmentToDisplay());
    return {{"drones", Scenes::FindAll<RepairDrone>().size()},
            {"health", health},
            {"broken", std::ranges::count_if(Scenes::FindAll<Barricade>(), isBroken)}};
}

void GiveParts(Driver&, Arguments& arguments) {
    const std::string name = arguments.Word();
    // Put in upper case to match the enum's spelling, so "shield" finds SHIELD.
    const std::optional<EDroneModuleType> type = ParseEnum<EDroneModuleType>(Strings::ToUpper(name));
    if (!type)
        Fail("there is no drone module \"{}\"", name);
    // The parts go in one by one, each through its own call to the manager. Zero or a negative
    // number gives none.
    for (int parts = arguments.Integer(); parts > 0; --parts)
        Shortcuts::Get<DroneManager>()->IncreaseModuleQuantity(*type, 1);
}

} // namespace

REGISTER_GAME_STATUS("drone", DroneStatus);
REGISTER_GAME_STATUS("repairs", RepairStatus);
REGISTER_COMMAND("give parts", GiveParts);
