/*
 * Keeps the list of barricades and answers for what they share: their health, their look and the
 * price of mending them. Barricades enter and leave the list themselves, and each repair reports
 * back here. `CanRepair` rests on the price, which outside gem payment takes in the count of
 * damaged doors.
 */
#include "world/base/barricade_manager.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/assets/fields.h"
#include "world/base/barricade.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(BarricadeManager, -1);

namespace {

int UpgradeLevel() {
    return Shortcuts::Get<UpgradeSystem>()->GetUpgradeLevel(EUpgradeType::BARRICADE_HEALTH);
}

} // namespace

void BarricadeManager::Describe(Fields& fields) {
    fields.Required("BarricadeVisualsTemplates", BarricadeVisualsTemplates);
}

void BarricadeManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}

float BarricadeManager::GetBarricadeMaxHealth() {
    return Shortcuts::Get<UpgradeSystem>()->GetUpgradeValue(EUpgradeType::BARRICADE_HEALTH);
}

Ref<Object> BarricadeManager::GetVisualTemplate() const {
    const int last = static_cast<int>(BarricadeVisualsTemplates.size()) - 1;
    // Levels past the last template keep using it: with three templates, level 5 gives index 2.
    return BarricadeVisualsTemplates.at(Math::Clamp(UpgradeLevel(), 0, last));
}

void BarricadeManager::RepairAll() {
    // Walks a copy, because each repair calls back into this manager and a change to `Barricades`
    // must not upset the loop. It takes no payment itself.
    for (const Ref<Barricade>& barricade : std::vector(Barricades))
        barricade->Repair(false);
}

int BarricadeManager::RepairAllPrice() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    // In gems the price is 1, however many doors are damaged.
    if (parameters.RepairUseGems)
        return 1;
    return FormulaOf(parameters.BarricadeRepairAllPriceFormula)
        .Set("level", UpgradeLevel())
        .Set("coin_mult", Shortcuts::Get<WorldManager>()->GetCoinMultiplier())
        .Set("barricade_amount", DamagedCount())
        .EvaluateInt();
}

bool BarricadeManager::CanRepair() {
    // Must choose by the same flag as `RepairAllPrice`, or the balance and the price would be in
    // different currencies.
    const Ref<GCurrency> currency =
        Shortcuts::GameParameters().RepairUseGems ? Shortcuts::HardCurrency() : Shortcuts::MainCurrency();
    return BarricadeNeedFix() && Shortcuts::Inventory().GetMoney(currency) >= static_cast<float>(RepairAllPrice());
}

int BarricadeManager::DamagedCount() const {
    return static_cast<int>(std::ranges::count_if(Barricades, [](const Ref<Barricade>& barricade) {
        return barricade && barricade->Owner().IsActive() && barricade->CanBeRepaired();
    }));
}
