#pragma once

// The enumerations that the save holds. Lists all over the game are indexed by them: add to the end, and never rename.

enum class WeaponType {
#define WEAPON(TYPE, number, ...) TYPE = number,
#include "core/save/weapon_types.inc"
#undef WEAPON
    // The guns of the turrets.
    BULLETTURRET = 17,
    LASERTURRET = 18,
};

/// Saves count kills by it, so a new type comes last. docs/combat.md has the steps.
enum class EZombieType {
    NORMAL,
    FAST,
    FAT,
    BOSS,
    KAMIKAZE,
    GOLD,
    GEM,
    SPITTER,
    BOSS_SPITTER,
    FROZEN,
    BOSS_FROZEN,
    BUTCHER,
    DIGGER,
};

/// Saves hold levels by it, so a new type comes last. docs/player.md has the steps.
enum class EUpgradeType { DAMAGE, FIRE_RATE, PLAYER_HEALTH, PLAYER_SPEED, BARRICADE_HEALTH, TRAP, REVIVE };

enum class EDroneModuleType { RIFLE, GRENADE_LAUNCHER, FREEZER, SHIELD, LASERGUN, TESLA };

enum class TrapType { SPIKES, FIRE };

enum class PowerupType { STUN, STRIKE, SHIELD, TANK, DYNAMITE, FURY, MINE, METEOR, NONE };

enum class EPlayerSkinType {
    DEFAULT,
    ORANGE,
    RED,
    YELLOW,
    GREEN,
    CYAN,
    PURPLE,
    PINK,
    CYBORG,
    PIRATE,
    RAMBO,
    FUTURISTIC_FEMALE,
    NINJA,
    VIP,
    RAINBOW,
    BICOLOR_SCARLET,
    BICOLOR_EMERALD,
    GHOST,
    GALAXY,
    NEON,
    WATER,
    LAVA,
    CANDY,
    BEACH,
    LEMONADE,
    KNIGHT,
    WIZARD,
    MONKEY,
    SUPER_HERO,
    AGENT,
    ALIEN,
    SURVIVOR_DAD,
    MILITARY_CHARACTER,
};

/// The kinds of live-ops offer.
enum class UserWiseEventType { AdaptiveRV, AdaptiveIAP, RvVsRV, GetAllVsGetOne, AdaptiveIAPvsRV, None };
