/*
 * Reads the weapon record from the JSON text of a parameter and works out each hand weapon's
 * upgrade percentages from it. A generated table ties a weapon's type and JSON key to the two list
 * fields that hold its percentages. `FillUpgradePercentages` gets a checked record from `Shipped`
 * and writes the results as defaults, so it must run before parameters are reset to their
 * defaults.
 */
#include "core/parameters/weapon_configuration.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/serial.h"

namespace {

// Holds pointers to members, not to parameters, so the table is constant and needs no list to
// exist.
constexpr HandWeapon kHandWeapons[] = {
#define WEAPON(TYPE, number, key, Name)                                                                                \
    {WeaponType::TYPE, #key, &GameParameterList::Name##DamageUpgradePercentage,                                        \
     &GameParameterList::Name##FireRateUpgradePercentage},
#include "core/save/weapon_types.inc"
#undef WEAPON
};

/// What leads in a straight line from a weapon's first figure to its last one, to a hundredth of a percent.
float UpgradePercentage(const std::vector<float>& stats) {
    constexpr float kSteps = 10'000;
    // Needs at least one figure, which the size checks in `Shipped` ensure, and a first figure
    // other than zero. If there were 30 levels, going from 10 to 20 would give 1 / 30 = 0.03333,
    // rounded to 333 steps, or 0.0333.
    const float exact = (stats.back() / stats.front() - 1) / WeaponConfiguration::kMaxLevel;
    return static_cast<float>(Math::RoundToInt(exact * kSteps)) / kSteps;
}

} // namespace

std::span<const HandWeapon> HandWeapon::All() {
    return kHandWeapons;
}

const HandWeapon* HandWeapon::Find(WeaponType type) {
    const auto weapon = std::ranges::find(kHandWeapons, type, &HandWeapon::type);
    return weapon == std::end(kHandWeapons) ? nullptr : weapon;
}

void WeaponConfiguration::Weapon::Describe(Fields& fields) {
    fields.Optional("unlockCost", unlockCost);
    fields.Optional("goldCost", goldCost);
    fields.Optional("upgradeCosts", upgradeCosts);
    fields.Optional("fireRates", fireRates);
    fields.Optional("damages", damages);
}

void WeaponConfiguration::Describe(Fields& fields) {
    // Indexing creates an entry for each weapon, even one whose key is absent. That is why `Find`
    // tests the optional as well as the entry.
    for (const HandWeapon& weapon : kHandWeapons)
        fields.Optional(weapon.key, m_weapons[weapon.type]);
}

WeaponConfiguration WeaponConfiguration::Shipped() {
    constexpr std::string_view kPlace = "settings/game_parameters.json: WeaponConfiguration";
    WeaponConfiguration shipped;
    // Takes the default and not the current value, so a tester's override of the record has no
    // effect here.
    Serial::FromJson(Shortcuts::GameParameters().WeaponConfiguration.DefaultValue(), shipped, kPlace);
    for (const HandWeapon& weapon : kHandWeapons) {
        const Weapon* record = shipped.Find(weapon.type);
        // Costs belong to the steps between levels, figures to the levels themselves, starting
        // level included. With 10 steps that makes 10 costs but 11 damages and 11 fire rates.
        if (!record || record->upgradeCosts.size() != kMaxLevel || record->damages.size() != kMaxLevel + 1 ||
            record->fireRates.size() != kMaxLevel + 1)
            throw AssetError(fmt::format("{}: \"{}\" needs {} upgradeCosts, {} damages and as many fireRates", kPlace,
                                         weapon.key, kMaxLevel, kMaxLevel + 1));
    }
    return shipped;
}

void WeaponConfiguration::FillUpgradePercentages() {
    GameParameterList& parameters = Shortcuts::GameParameters();
    // With no record there is nothing to derive from, and the percentages keep their defaults
    // instead of `Shipped` throwing.
    if (parameters.WeaponConfiguration.DefaultValue().empty())
        return;
    const auto fill = [&](HandWeapon::Percentage percentage, const std::vector<float>& stats) {
        // A percentage authored with another value than the built-in one is kept. One authored as
        // exactly that value cannot be told apart and is filled in.
        if ((parameters.*percentage).DefaultValue() == HandWeapon::kDefaultPercentage)
            (parameters.*percentage).SetDefaultValue(UpgradePercentage(stats));
    };
    const WeaponConfiguration shipped = Shipped();
    for (const HandWeapon& weapon : kHandWeapons) {
        // `Find` cannot give null here, because `Shipped` throws when a weapon is missing.
        fill(weapon.damageUpgradePercentage, shipped.Find(weapon.type)->damages);
        fill(weapon.fireRateUpgradePercentage, shipped.Find(weapon.type)->fireRates);
    }
}

const WeaponConfiguration::Weapon* WeaponConfiguration::Find(WeaponType type) const {
    const auto entry = m_weapons.find(type);
    if (entry == m_weapons.end())
        return nullptr;
    // The pointer returned leads into this configuration's own map, so it must not outlive the
    // configuration.
    const std::optional<Weapon>& weapon = entry->second;
    return weapon ? &*weapon : nullptr;
}
