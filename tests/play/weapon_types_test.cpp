// Plays a real level with each hand weapon, fresh from the shop, by touch alone and as a mortal.

#include "core/parameters/weapon_configuration.h"
#include "engine/base/enum_names.h"
#include "support/process.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

using enum WeaponType;

/// What the fight must sound of, where the weapon's shot or hit has a sound of its own.
const std::map<WeaponType, std::string_view> kSounds = {
    {RIFLE, "Rifle_Shot"},          {SHOTGUN, "Shotgun_Shot"},  {DESERT_EAGLE, "DesertEagle_Shot"},
    {ROCKET_LAUNCHER, "Explosion"}, {UZI, "Uzi_Shot"},          {KATANA, "Katana_Slash"},
    {FLAME_THROWER, "Flame_Loop"},  {SHURIKEN, "Shuriken_Hit"}, {QUAD_ROCKET_LAUNCHER, "Explosion_Small"},
    {CROSSBOW, "Crossbow_Shot"},    {LASERGUN, "Laser_Loop"},   {LIGHT_SABER, "LightSaber_Hit"},
    {THUNDER_HAMMER, "Hammer_Hit"}, {MINIGUN, "Minigun_Shot"},  {GRENADE_LAUNCHER, "Explosion"},
    {BANANA, "Explosion_Banana"},
};

/// All but the dynamite, which is for a single throw.
std::vector<WeaponType> Armaments() {
    std::vector<WeaponType> types;
    for (const HandWeapon& weapon : HandWeapon::All()) {
        if (weapon.type != DYNAMITE)
            types.push_back(weapon.type);
    }
    return types;
}

void Play(const std::string& script) {
    const ProcessResult result = RunShell("holdfast_playtest --seed 2 -", "set tutorial done\nset level 1\n" + script);
    EXPECT_EQ(result.status, 0) << result.errors;
}

class PlayWith : public testing::TestWithParam<WeaponType> {};

TEST_P(PlayWith, AndClearALevel) {
    const auto sound = kSounds.find(GetParam());
    Play(fmt::format(R"(
set weapon {0} 0
walk StartZone
fight
expect state == VICTORY
expect player.weapon == {0}
expect save.GameSaveData.AllWeaponData.{0}.KillCount >= 10
{1}
)",
                     EnumName(GetParam()),
                     sound != kSounds.end() ? fmt::format("expect sounds has {}", sound->second) : ""));
}

INSTANTIATE_TEST_SUITE_P(Weapons, PlayWith, testing::ValuesIn(Armaments()),
                         [](const auto& row) { return std::string(EnumName(row.param)); });

TEST(PlayWithDynamite, ItIsThrownOnceAndTheRifleFinishes) {
    Play(R"(
set ceasefire on
walk StartZone
until sounds has Barricade_Hit
try weapon DYNAMITE
expect player.weapon == DYNAMITE
set ceasefire off
until sounds has Explosion_Big within 10
expect player.weapon == RIFLE
expect save.GameSaveData.AllWeaponData.DYNAMITE.KillCount >= 1
fight
expect state == VICTORY
)");
}

} // namespace
