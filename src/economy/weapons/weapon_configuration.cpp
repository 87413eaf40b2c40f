/*
 * Reads the prices and stats of the hand weapons from named fields and hands them out by
 * WeaponType. Describe walks the kKeys table to fill the map that Find searches.
 */
#include "economy/weapons/weapon_configuration.h"

#include "engine/assets/fields.h"

namespace {

// A weapon needs a row here to be read at all; for a type without one, Find returns null.
constexpr std::pair<std::string_view, WeaponType> kKeys[] = {
    {"rifle", WeaponType::RIFLE},
    {"shotgun", WeaponType::SHOTGUN},
    {"uzi", WeaponType::UZI},
    {"katana", WeaponType::KATANA},
    {"desertEagle", WeaponType::DESERT_EAGLE},
    {"rocketLauncher", WeaponType::ROCKET_LAUNCHER},
    {"flameThrower", WeaponType::FLAME_THROWER},
    {"shuriken", WeaponType::SHURIKEN},
    {"quadRocketLauncher", WeaponType::QUAD_ROCKET_LAUNCHER},
    {"crossBow", WeaponType::CROSSBOW},
    {"laserGun", WeaponType::LASERGUN},
    {"lightSaber", WeaponType::LIGHT_SABER},
    {"thunderHammer", WeaponType::THUNDER_HAMMER},
    {"miniGun", WeaponType::MINIGUN},
    {"grenadeLauncher", WeaponType::GRENADE_LAUNCHER},
    {"banana", WeaponType::BANANA},
    {"dynamite", WeaponType::DYNAMITE},
};

} // namespace

void WeaponConfiguration::Weapon::Describe(Fields& fields) {
    fields.Optional("unlockCost", unlockCost);
    fields.Optional("goldCost", goldCost);
    fields.Optional("upgradeCosts", upgradeCosts);
    fields.Optional("fireRates", fireRates);
    fields.Optional("damages", damages);
}

void WeaponConfiguration::Describe(Fields& fields) {
    // The index operator creates an empty entry for each key, even if the field is absent, which
    // is why Find checks the optional as well as the entry.
    for (const auto& [key, type] : kKeys)
        fields.Optional(key, m_weapons[type]);
}

const WeaponConfiguration::Weapon* WeaponConfiguration::Find(WeaponType type) const {
    const auto entry = m_weapons.find(type);
    if (entry == m_weapons.end())
        return nullptr;
    const std::optional<Weapon>& weapon = entry->second;
    // Points into the map, so it must not outlive this configuration.
    return weapon ? &*weapon : nullptr;
}
