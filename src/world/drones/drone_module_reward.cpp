/*
 * Gives a module's reward chip its look and passes claimed rewards on to DroneManager. OnCreate
 * reads the icon and the rarity's material from the manager, which therefore has to exist before a
 * chip is created.
 */
#include "world/drones/drone_module_reward.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_base.h"

REGISTER_COMPONENT(DroneModuleReward);
REGISTER_COMPONENT(DroneReward);

namespace {

DroneManager& Drones() {
    return *Shortcuts::Get<DroneManager>();
}

} // namespace

void DroneModuleReward::Describe(Fields& fields) {
    fields.Required("m_moduleType", m_moduleType);
    fields.Required("m_renderer", m_renderer);
    fields.Optional("m_icon", m_icon);
}

void DroneModuleReward::OnCreate() {
    const DroneManager& drones = Drones();
    m_renderer->Values().SetTexture("_Icon", m_icon ? m_icon : drones.GetDroneModuleTemplate(m_moduleType)->Picture());
    m_renderer->SetMaterial(
        drones.DroneRarityMaterials.at(static_cast<std::size_t>(drones.GetDroneModuleRarity(m_moduleType))));
}

void DroneModuleReward::OnUpdate() {
    // The property is looked up once and shared by all chips.
    static const ShaderProperty unscaledTime("_UnscaledTime");
    // Unscaled time keeps running when the game's time scale is 0.
    m_renderer->Values().SetFloat(unscaledTime, Time::UnscaledNow());
}

void DroneModuleReward::ClaimReward() {
    Drones().IncreaseModuleQuantity(m_moduleType, 1);
}

std::string DroneModuleReward::RewardName() const {
    return Drones().GetDroneModuleTemplate(m_moduleType)->UINameKey();
}

void DroneReward::ClaimReward() {
    // Claiming this again has no effect, since UnlockDrone returns early once the drone is
    // unlocked.
    Drones().UnlockDrone();
}
