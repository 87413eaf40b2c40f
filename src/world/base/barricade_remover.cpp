/*
 * Closes an entrance by switching its barricade and zombie spawner off and one of two covers on,
 * picked by a game parameter when the call comes.
 */
#include "world/base/barricade_remover.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(BarricadeRemover);

void BarricadeRemover::Describe(Fields& fields) {
    fields.Required("barricade", barricade);
    fields.Required("barricadeCover", barricadeCover);
    fields.Required("barricadeCoverNew", barricadeCoverNew);
    fields.Required("zombieSpawner", zombieSpawner);
}

// Nothing is destroyed, and the cover that is not picked stays as it was.
void BarricadeRemover::RemoveBarricade() {
    barricade->SetActive(false);
    zombieSpawner->SetActive(false);
    (Shortcuts::GameParameters().EnableNewBaseContent ? barricadeCoverNew : barricadeCover)->SetActive(true);
}
