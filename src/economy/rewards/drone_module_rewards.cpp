/*
 * Awards parts of drone modules. Each query goes through the virtual Loot, which names a module
 * and a quantity, so picture, name, amount and claim agree as long as they get the same
 * OverrideData. A fixed reward answers from its own fields, while a random one answers from the
 * draw that its owner keeps. Claiming hands the loot to the progress bar.
 */
#include "economy/rewards/drone_module_rewards.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/drone/drone_progress_bar_widget.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_base.h"
#include "world/drones/drone_module_reward.h"

REGISTER_TYPE(RewardDroneModule);
REGISTER_TYPE(RewardDroneModuleRandom);

namespace {

constexpr float kSecondsPerPart = 0.1f;
constexpr int kUndrawnQuantity = 5;

DroneManager& Drones() {
    return *Shortcuts::Get<DroneManager>();
}

} // namespace

void DroneModuleRewardBase::Describe(Fields& fields) {
    RewardBase::Describe(fields);
    fields.Optional("m_droneModuleType", m_droneModuleType);
}

Sprite DroneModuleRewardBase::GetTexture(const OverrideData& overrideData) const {
    return Sprite::Of(Drones().GetDroneModuleTemplate(Loot(overrideData).ModuleType)->Picture());
}

bool DroneModuleRewardBase::CanBeRewarded(const OverrideData& overrideData) const {
    return !Drones().IsDroneModuleMaxLevel(Loot(overrideData).ModuleType);
}

void DroneModuleRewardBase::Claim(const OverrideData& overrideData, std::function<void()> onEnd) {
    // Taken once, so the bar is set up and played with the same module and quantity.
    const DroneLoot loot = Loot(overrideData);
    // The caller must supply the bar, as it is used without a check.
    DroneProgressBarWidget& bar = *overrideData.DroneProgressBarWidget;
    // The bar is switched on before it is set up and played.
    bar.Owner().SetActive(true);
    bar.Setup(Drones().GetDroneModuleReward(loot.ModuleType), loot.Quantity);
    bar.Play(loot.Quantity, kSecondsPerPart, std::move(onEnd));
}

std::string DroneModuleRewardBase::GetName(const OverrideData& overrideData, bool) const {
    return std::string(EnumName(Loot(overrideData).ModuleType));
}

void RewardDroneModule::Describe(Fields& fields) {
    DroneModuleRewardBase::Describe(fields);
    fields.Required("m_quantity", m_quantity);
}

bool RewardDroneModuleRandom::CanBeRewarded(const OverrideData& overrideData) const {
    // Receives a trial draw that is thrown away; only its success matters here. The loot that the
    // owner gets comes from a separate call.
    RewardRandomData unused;
    const bool isDrawn = std::holds_alternative<DroneLoot>(overrideData.RandomData);
    // Loot that is already drawn needs no trial, only a module that is not full. Before a draw,
    // the base check looks at the authored module, and a new draw must also be possible.
    return DroneModuleRewardBase::CanBeRewarded(overrideData) && (isDrawn || GenerateRandomValue(unused));
}

bool RewardDroneModuleRandom::GenerateRandomValue(RewardRandomData& output) const {
    const auto [reward, quantity] = Drones().PickDroneModuleLoot();
    // Without a module to pick, the answer is left to the base class.
    if (!reward)
        return RewardBase::GenerateRandomValue(output);
    // Keeps the module's type and the quantity, which is all that Loot needs to answer later.
    output = DroneLoot{reward->ModuleType(), quantity};
    return true;
}

DroneLoot RewardDroneModuleRandom::Loot(const OverrideData& overrideData) const {
    const DroneLoot* drawn = std::get_if<DroneLoot>(&overrideData.RandomData);
    // With no draw in the data, the reward stands for 5 parts of the authored module.
    return drawn ? *drawn : DroneLoot{m_droneModuleType, kUndrawnQuantity};
}
