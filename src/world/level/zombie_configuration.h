#pragma once

#include "core/save/game_enums.h"

class Fields;

/// One zombie type's factors on the level's base values.
struct ZombieData {
    float speed = 1;
    float health = 1;
    float barricadeDamage = 1;
    int coin = 1;

    void Describe(Fields& fields);
};

/// The factors of every zombie type, as the game parameter of the same name holds them. A missing type has factor 1.
struct ZombieConfiguration {
    ZombieData normal, fast, fat, boss, kamikaze, gold, gem, spitter, bossSpitter, frozen, bossFrozen, butcher, digger;

    const ZombieData& Of(EZombieType type) const;
    void Describe(Fields& fields);
};
