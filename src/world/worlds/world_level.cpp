#include "world/worlds/world_level.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "world/base/barricade_remover.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(WorldLevel);

namespace {

constexpr int kFirstWorldEntrances = 4;

} // namespace

void WorldLevel::Describe(Fields& fields) {
    fields.Required("m_spawnTransform", m_spawnTransform);
    fields.Optional("m_barricadeRemovers", m_barricadeRemovers);
}

void WorldLevel::OnStart() {
    if (Shortcuts::Get<WorldManager>()->GetCurrentWorldIndex() != 0)
        return;
    const int open = Math::Clamp(Shortcuts::GameParameters().WorldOneEntrances.Value(), 1, kFirstWorldEntrances);
    RemoveBarricades(kFirstWorldEntrances - open);
}

void WorldLevel::RemoveBarricades(int numberOfRemovals) {
    for (auto remover = m_barricadeRemovers.rbegin(); remover != m_barricadeRemovers.rend() && numberOfRemovals > 0;
         ++remover, --numberOfRemovals)
        (*remover)->RemoveBarricade();
}

void WorldLevel::CloseSpots() {
    for (const Ref<Collider>& collider : GetComponentsInChildren<Collider>(Inactive::Include)) {
        if (collider->Owner().Layer() == Layers::Index("Trigger"))
            CloseSpot(collider->Owner());
    }
}

void WorldLevel::CloseSpot(Object& spot) {
    // Moving a trigger to a layer that the player does not touch raises its exit; disabling it would not.
    spot.SetLayer(Layers::Index("Debris"));
}
