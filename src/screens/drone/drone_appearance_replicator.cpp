/*
 * Keeps a copy of one drone module under a visual that bobs a little each frame. The equipped
 * module is shown at start and again on enabling, and the manager's event swaps it when another is
 * equipped. All of these go through ShowModule, which replaces the copy only when the type
 * differs.
 */
#include "screens/drone/drone_appearance_replicator.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "ui_framework/widgets/object_in_ui.h"
#include "world/drones/drone_hover.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_base.h"

REGISTER_COMPONENT(DroneAppearanceReplicator);

namespace {

constexpr int kModuleRenderOrder = 502;
constexpr int kInterfaceLayer = 5;
constexpr float kGrowSeconds = 0.3f;

} // namespace

void DroneAppearanceReplicator::Describe(Fields& fields) {
    fields.Required("m_visual", m_visual);
}

void DroneAppearanceReplicator::OnStart() {
    ShowModule(Shortcuts::SaveData().DroneData.EquippedModule);
    Shortcuts::Get<DroneManager>()->OnEquippedModuleChanged.Add(this, &DroneAppearanceReplicator::OnSwapModule);
}

// Does nothing until a first module has been shown.
void DroneAppearanceReplicator::OnEnable() {
    // Whatever was looked at before the menu went to another page.
    if (m_shownModule)
        ShowModule(Shortcuts::SaveData().DroneData.EquippedModule);
}

void DroneAppearanceReplicator::OnUpdate() {
    m_visual->SetLocalPosition({0, DroneHover::Bob(Time::UnscaledNow()), 0});
}

void DroneAppearanceReplicator::ShowModule(EDroneModuleType type) {
    // Stores the new type and compares the old one in a single step. An empty optional equals no
    // type, so the first call builds a model.
    if (std::exchange(m_shownModule, type) == type)
        return;
    if (m_currentDroneModule)
        m_currentDroneModule->Owner().Destroy();
    m_currentDroneModule = Instantiate(Shortcuts::Get<DroneManager>()->GetDroneModuleTemplate(type), m_visual);

    Object& module = m_currentDroneModule->Owner();
    module.AddComponent<ObjectInUI>()->SetRenderOrder(kModuleRenderOrder);
    module.SetLayerRecursively(kInterfaceLayer);
    // The template's own scale is read as the target before From(0) is applied.
    Tween::Scale(module, module.LocalScale(), kGrowSeconds).From(0).Ease(Ease::OutBack).Unscaled();
}
