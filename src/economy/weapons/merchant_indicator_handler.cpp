/*
 * Selects the weapon merchant's current offer, stores it in ActiveMerchentSuggestionData and
 * spawns the matching arrow below this object. ToggleMerchantIndicator is the switch: on replaces
 * the former offer and arrow, off clears them. GetActiveMerchentData asks for a trial, an upgrade
 * deal and a purchase in turn and takes the first that yields a weapon. All three depend on the
 * game parameters and on FirstWeaponUpgraded in the save. Taking the purchase advice also writes
 * to the save, so asking for a choice has a lasting effect.
 */
#include "economy/weapons/merchant_indicator_handler.h"

#include "combat/weapons/weapon_base.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/merchant_indicator.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/rect_transform.h"
#include "engine/math/random.h"

REGISTER_COMPONENT(MerchantIndicatorHandler);

namespace {

constexpr std::array kTrialWeapons = {WeaponType::KATANA, WeaponType::SHURIKEN, WeaponType::CROSSBOW,
                                      WeaponType::MINIGUN, WeaponType::GRENADE_LAUNCHER};
/// Gems. From this price on, a weapon is not meant to be bought.
constexpr int kNotForSale = 99999;

// With start level 5 and frequency 3 the deal falls on levels 5, 8, 11 and so on. A frequency of 0
// leaves the start level alone, and the test for it also keeps the remainder from dividing by
// zero.
bool IsDealLevel(int startLevel, int frequency) {
    // Widened before the subtraction, so that an extreme start level from the parameters cannot
    // overflow an int.
    const std::int64_t sinceStart = std::int64_t{Shortcuts::LevelManager().CurrentLevelIndex()} - startLevel;
    return sinceStart == 0 || (sinceStart > 0 && frequency != 0 && sinceStart % frequency == 0);
}

std::vector<Ref<WeaponBase>> WeaponsForSale() {
    std::vector<Ref<WeaponBase>> weapons = Shortcuts::Get<WeaponManager>()->MerchantWeapons();
    // MerchantWeapons lists a premium weapon only once it is unlocked, and unlocked weapons are
    // dropped here, so no premium weapon is left to be offered.
    std::erase_if(weapons, [](const Ref<WeaponBase>& weapon) {
        return Shortcuts::SaveData().AllWeaponData[weapon->WeaponType()].Unlocked;
    });
    return weapons;
}

} // namespace

void MerchantIndicatorHandler::Describe(Fields& fields) {
    fields.Optional("_merchantIndicatorTryIcon", _merchantIndicatorTryIcon);
    fields.Optional("_merchantIndicatorUpgradeIcon", _merchantIndicatorUpgradeIcon);
    fields.Optional("_merchantIndicatorUnlockIcon", _merchantIndicatorUnlockIcon);
}

void MerchantIndicatorHandler::OnCreate() {
    Shortcuts::InitSingleton(this);
    parentRect = GetComponentInParent<RectTransform>();
}

void MerchantIndicatorHandler::ToggleMerchantIndicator(bool toggleValue,
                                                       const Ref<Object>& merchantIndicatorTransform) {
    if (toggleValue)
        TryReplaceOldIndicatorWithNew(merchantIndicatorTransform);
    else
        ClearMerchantState();
}

void MerchantIndicatorHandler::TryReplaceOldIndicatorWithNew(const Ref<Object>& merchantIndicatorTransform) {
    // Must come before the new arrow is stored, or the old one would stay on the HUD with nothing
    // left to destroy it.
    ClearMerchantState();
    const Choice choice = GetActiveMerchentData();
    // Stored ahead of the checks below. The icons are optional fields, so an offer can also lack a
    // template, and it still has to reach its readers.
    ActiveMerchentSuggestionData = choice.suggestion;
    if (!merchantIndicatorTransform || !choice.arrowTemplate)
        return;
    spawnedArrow = Instantiate(choice.arrowTemplate, Owner());
    spawnedArrow->GetComponentInChildren<MerchantIndicator>()->InitializeIndicator(merchantIndicatorTransform,
                                                                                   parentRect);
}

void MerchantIndicatorHandler::ClearMerchantState() {
    ActiveMerchentSuggestionData = {};
    // The member is emptied before the arrow is destroyed, so a repeated call finds nothing to do.
    if (const Ref<Object> arrow = std::exchange(spawnedArrow, nullptr))
        arrow->Destroy();
}

MerchantIndicatorHandler::Choice MerchantIndicatorHandler::GetActiveMerchentData() const {
    if (const auto weapon = IsTrialDealWeaponAvailable())
        return {_merchantIndicatorTryIcon, {MerchentState::TRIAL_OFFER, *weapon}};
    if (const auto weapon = IsUpgradeDealWeaponAvailable())
        return {_merchantIndicatorUpgradeIcon, {MerchentState::UPGRADE_OFFER, *weapon}};
    if (const auto weapon = IsBuySuggestionWeaponAvailable()) {
        // Marked as given when it is chosen, not when the player buys. A second call would
        // therefore pass it over. While no weapon is affordable the mark is not set, and the
        // advice stays available.
        Shortcuts::SaveData().IsMerchantWeaponUnlockSuggested = true;
        return {_merchantIndicatorUnlockIcon, {MerchentState::BUY_OFFER, *weapon}};
    }
    return {};
}

std::optional<WeaponType> MerchantIndicatorHandler::IsTrialDealWeaponAvailable() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const bool due =
        parameters.WeaponTrialDealEnabled.Value() && Shortcuts::SaveData().FirstWeaponUpgraded &&
        IsDealLevel(parameters.WeaponTrialDealStartLevel.Value(), parameters.WeaponTrialDealFrequency.Value());
    // A due level on which no trial weapon is still locked yields nothing, and the choice moves on
    // to the upgrade deal.
    return due ? GetTrialWeapon() : std::nullopt;
}

std::optional<WeaponType> MerchantIndicatorHandler::IsUpgradeDealWeaponAvailable() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    GameSaveData& save = Shortcuts::SaveData();
    const bool due =
        parameters.WeaponUpgradeDealEnabled.Value() && save.FirstWeaponUpgraded &&
        IsDealLevel(parameters.WeaponUpgradeDealStartLevel.Value(), parameters.WeaponUpgradeDealFrequency.Value());
    // With 5 levels left a deal of 4 is offered, while one of 5 is not, as it would reach the
    // maximum.
    const int levelsLeft = WeaponManager::kMaxLevel - save.AllWeaponData[save.CurrentWeapon].Level;
    // The last level is never part of a deal.
    if (!due || parameters.WeaponUpgradeDealAmount.Value() >= levelsLeft)
        return std::nullopt;
    return save.CurrentWeapon;
}

std::optional<WeaponType> MerchantIndicatorHandler::IsBuySuggestionWeaponAvailable() {
    const GameSaveData& save = Shortcuts::SaveData();
    const bool due = Shortcuts::GameParameters().WeaponUnlockSuggestionEnabled.Value() && save.FirstWeaponUpgraded &&
                     !save.IsMerchantWeaponUnlockSuggested;
    return due ? GetCheapestWeaponPlayerCanUnlock() : std::nullopt;
}

std::optional<WeaponType> MerchantIndicatorHandler::GetTrialWeapon() {
    std::vector<WeaponType> candidates;
    for (const Ref<WeaponBase>& weapon : WeaponsForSale()) {
        if (std::ranges::count(kTrialWeapons, weapon->WeaponType()) > 0)
            candidates.push_back(weapon->WeaponType());
    }
    if (candidates.empty())
        return std::nullopt;
    // Drawn at random, so two calls can differ. That is why the result is kept as the suggestion
    // instead of being asked for again.
    return candidates[Random::Range(0, static_cast<int>(candidates.size()))];
}

std::optional<WeaponType> MerchantIndicatorHandler::GetCheapestWeaponPlayerCanUnlock() {
    const float gems = Shortcuts::Inventory().GetMoney(Shortcuts::HardCurrency());
    std::optional<WeaponType> cheapest;
    int lowestCost = kNotForSale;
    for (const Ref<WeaponBase>& weapon : WeaponsForSale()) {
        // With 300 gems and costs of 250, 200 and 400 the weapon for 200 wins. The strict
        // comparison keeps the first of two equal prices, in the order of WeaponType, and since
        // lowestCost starts at kNotForSale it also rules out weapons at or above that price.
        if (const int cost = weapon->GetUnlockCost(); cost < lowestCost && static_cast<float>(cost) <= gems) {
            lowestCost = cost;
            cheapest = weapon->WeaponType();
        }
    }
    return cheapest;
}
