// Set-up shortcuts for the base.

#include "driver.h"
#include "engine/scene/scene.h"
#include "world/defences/npc_shooter_holder.h"

REGISTER_COMMAND("dismiss shooters", [](Driver&, Arguments&) {
    for (const Ref<NPCShooterHolder>& holder : Scenes::FindAll<NPCShooterHolder>())
        holder->Owner().SetActive(false);
});
