/*
 * Looks up, prices and raises upgrade levels. A table gives each type on sale its formulas,
 * scaling and caps, and the price, cap and value queries read it through `RulesOf`. Levels live in
 * the save data or, during an infinite run, in that mode's manager, and both reading and writing
 * choose between the two. `Upgrade` ties this together: it checks, stores the new level, takes the
 * money and only then raises `OnUpgrade`, so listeners find level and wallet up to date.
 */
#include "economy/upgrades/upgrade_system.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "engine/render/texture.h"
#include "services/analytics/analytic_manager.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/infinite_mode_upgrade_manager.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(UpgradeSystem, -1);

namespace {

// Compared with the level being left, so the step from 11 to 12 is the first at double price.
constexpr int kFirstDoubledLevel = 11;
// Compared with the level reached, so the step from 28 to 29 is the last one sent as a design
// event.
constexpr int kFirstUnreportedLevel = 30;

// `None` keeps the formula's price, `DoubledLater` doubles it from `kFirstDoubledLevel` on, and
// `CostFactor` multiplies it by `m_upgradecostFactor` at every level.
enum class PriceScale { None, DoubledLater, CostFactor };

/// Where an upgrade's price, caps and value come from.
struct UpgradeRules {
    EUpgradeType type;
    GameParameter<std::string> GameParameterList::* price;
    PriceScale scale;
    GameParameter<int> GameParameterList::* maxLevel;
    GameParameter<std::string> GameParameterList::* value; ///< None for those that the weapons work out.
    int WorldDefinition::* worldCap = nullptr;             ///< Without one, every world sells the same levels.
};

using Parameters = GameParameterList;
// A new type needs a row here before its price, cap or value can be asked for, and an entry in
// `m_upgradeDefinition`, or `OnLoaded` throws.
constexpr UpgradeRules kRules[] = {
    {EUpgradeType::DAMAGE, &Parameters::DamageUpgradePriceFormula, PriceScale::DoubledLater,
     &Parameters::DamageUpgradeMaxLevel, nullptr, &WorldDefinition::MaxDamageLevel},
    {EUpgradeType::FIRE_RATE, &Parameters::FireRateUpgradePriceFormula, PriceScale::DoubledLater,
     &Parameters::FireRateUpgradeMaxLevel, nullptr, &WorldDefinition::MaxFireRateLevel},
    {EUpgradeType::PLAYER_HEALTH, &Parameters::HealtUpgradePriceFormula, PriceScale::CostFactor,
     &Parameters::HealthUpgradeMaxLevel, &Parameters::HealthUpgradeValueFormula, &WorldDefinition::MaxHealthLevel},
    {EUpgradeType::PLAYER_SPEED, &Parameters::SpeedUpgradePriceFormula, PriceScale::CostFactor,
     &Parameters::SpeedUpgradeMaxLevel, &Parameters::SpeedUpgradeValueFormula, &WorldDefinition::MaxSpeedLevel},
    {EUpgradeType::BARRICADE_HEALTH, &Parameters::BarricadeHealthUpgradePriceFormula, PriceScale::CostFactor,
     &Parameters::BarricadeHealthUpgradeMaxLevel, &Parameters::BarricadeHealthUpgradeValueFormula,
     &WorldDefinition::MaxBarricadeLevel},
    {EUpgradeType::TRAP, &Parameters::TrapsCooldownUpgradePriceFormula, PriceScale::None,
     &Parameters::TrapsCooldownUpgradeMaxLevel, &Parameters::TrapsCooldownUpgradeValueFormula,
     &WorldDefinition::MaxTrapLevel},
};

const UpgradeRules& RulesOf(EUpgradeType type) {
    const auto rules = std::ranges::find(kRules, type, &UpgradeRules::type);
    if (rules == std::end(kRules))
        throw std::out_of_range(fmt::format("type: {} has no price and no cap", EnumName(type)));
    return *rules;
}

// Dereferences both pointers unchecked, so a `WorldManager` with a current world has to exist
// before a price or a world's cap is asked for.
const WorldDefinition& CurrentWorld() {
    return *Shortcuts::Get<WorldManager>()->CurrentWorldDefinition();
}

// Raises no event. The callers do that themselves, because `Upgrade` still has to take the money
// in between.
void StoreLevel(EUpgradeType type, int level) {
    if (InfiniteMode::IsRunning())
        Shortcuts::Get<InfiniteModeUpgradeManager>()->SetUpgradeLevel(type, level);
    else
        Shortcuts::SaveData().UpgradeLevels[type] = level;
}

} // namespace

void UpgradeDefinition::Describe(Fields& fields) {
    fields.Optional("Icon", Icon);
    fields.Optional("Texture", Texture);
}

void UpgradeSystem::Describe(Fields& fields) {
    fields.Optional("m_upgradeDefinition", m_upgradeDefinition);
    fields.Optional("m_upgradecostFactor", m_upgradecostFactor);
}

// Covers the whole enum, REVIVE included, so a missing entry shows at load rather than when
// `DefinitionOf` calls `at`.
void UpgradeSystem::OnLoaded() {
    for (const EUpgradeType type : EnumValues<EUpgradeType>()) {
        if (!m_upgradeDefinition.contains(type))
            throw std::invalid_argument(fmt::format("m_upgradeDefinition has no icon for {}", EnumName(type)));
    }
}

void UpgradeSystem::OnCreate() {
    Shortcuts::InitSingleton(this);
}

const UpgradeDefinition& UpgradeSystem::DefinitionOf(EUpgradeType type) const {
    return m_upgradeDefinition.at(type);
}

std::string UpgradeSystem::NameKeyOf(EUpgradeType type) {
    return "ui_upgrade_name_" + Strings::ToLower(EnumName(type));
}

int UpgradeSystem::GetUpgradeLevel(EUpgradeType type) const {
    if (InfiniteMode::IsRunning())
        return Shortcuts::Get<InfiniteModeUpgradeManager>()->GetUpgradeLevel(type);
    const auto& levels = Shortcuts::SaveData().UpgradeLevels;
    // A type that was never upgraded has no entry in the save and counts as level 0. Looking it up
    // does not add one.
    const auto level = levels.find(type);
    return level != levels.end() ? level->second : 0;
}

// `OnUpgrade` is raised even when `newLevel` equals the stored level or lies below it.
void UpgradeSystem::SetUpgradeLevel(EUpgradeType type, int newLevel) {
    StoreLevel(type, newLevel);
    OnUpgrade(type);
}

int UpgradeSystem::GetUpgradeMaxLevel(EUpgradeType type) const {
    const UpgradeRules& rules = RulesOf(type);
    const int maxLevel = Shortcuts::GameParameters().*rules.maxLevel;
    // The lower cap wins: with 20 in the parameters and 15 in the world, the answer is 15.
    return rules.worldCap ? std::min(maxLevel, CurrentWorld().*rules.worldCap) : maxLevel;
}

// The formula's result is already a whole number when the scaling is applied. If it gave 150 at
// both levels 10 and 11, damage would cost 150 and then 300, while health would cost 300 at both
// with the default factor of 2.
int UpgradeSystem::GetUpgradePrice(EUpgradeType type, int level) {
    const UpgradeRules& rules = RulesOf(type);
    const int price = FormulaOf(Shortcuts::GameParameters().*rules.price)
                          .Set("level", level)
                          .Set("upgrade_mult", CurrentWorld().UpgradePriceMultiplier)
                          .EvaluateInt();
    if (rules.scale == PriceScale::CostFactor)
        return Math::RoundToInt(static_cast<float>(price) * m_upgradecostFactor);
    if (rules.scale == PriceScale::DoubledLater && level >= kFirstDoubledLevel)
        return Math::RoundToInt(price * 2.0);
    return price;
}

float UpgradeSystem::GetUpgradeValue(EUpgradeType type, int level) const {
    const auto formula = RulesOf(type).value;
    if (!formula)
        throw std::out_of_range(fmt::format("type: {} has no value", EnumName(type)));
    // `level` goes into the formula as given; it is not held to the cap.
    return FormulaOf(Shortcuts::GameParameters().*formula).Set("level", level).EvaluateFloat();
}

EUpgradePurchaseResponse UpgradeSystem::CanUpgrade(EUpgradeType type, int level) {
    // The cap is tested first, so an empty wallet at the cap still gives `MAX_LEVEL`. `Upgrade`
    // relies on this order to refuse free levels there.
    if (level >= GetUpgradeMaxLevel(type))
        return EUpgradePurchaseResponse::MAX_LEVEL;
    if (Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()) < static_cast<float>(GetUpgradePrice(type)))
        return EUpgradePurchaseResponse::NOT_ENOUGH_MONEY;
    return EUpgradePurchaseResponse::VALID;
}

void UpgradeSystem::Upgrade(EUpgradeType type, bool isFree) {
    const int level = GetUpgradeLevel(type);
    // A run's levels skip `CanUpgrade`, which would throw for REVIVE since it has no rules.
    if (InfiniteMode::IsRunning()) {
        StoreLevel(type, level + 1);
        Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(
            fmt::format("InfiniteMode:ChoseUpgrade:{}", EnumName(type)));
    } else {
        const EUpgradePurchaseResponse response = CanUpgrade(type, level);
        // A free level ignores `NOT_ENOUGH_MONEY` and is refused only at the cap, while a paid one
        // needs `VALID`.
        if (isFree ? response == EUpgradePurchaseResponse::MAX_LEVEL : response != EUpgradePurchaseResponse::VALID)
            return;
        StoreLevel(type, level + 1);
        // The new level is stored by now, so `Pay` is handed the old one; the price of the current
        // level would already be that of the next step.
        if (!isFree)
            Pay(type, level);
    }
    OnUpgrade(type);
}

// `level` is the one being left: going from 4 to 5 takes the price of level 4 and reports level 5.
void UpgradeSystem::Pay(EUpgradeType type, int level) {
    const auto price = static_cast<float>(GetUpgradePrice(type, level));
    Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), price);

    const std::string name = Strings::ToLower(EnumName(type));
    AnalyticManager& analytics = *Shortcuts::Get<AnalyticManager>();
    analytics.TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Sink, "soft_currency", price, "playerUpgrade",
                                 name);
    if (level + 1 < kFirstUnreportedLevel)
        analytics.TrackDesignEvent(fmt::format("Upgrade:Unlock:{0}:{1}", name, level + 1));
}
