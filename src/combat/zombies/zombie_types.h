#pragma once

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_enums.h"
#include "world/level/zombie_configuration.h"

/// What the rest of the game knows about a type of zombie. How it fights is told in docs/combat.md.
struct ZombieTypeInfo {
    EZombieType type;
    std::string_view waveCode; ///< In a level's wave string.
    std::string_view recordName;
    ZombieData ZombieConfiguration::* record; ///< Its factors on the level's base values.
    /// What it costs a procedural level, which cannot buy a type without points.
    GameParameter<float> GameParameterList::* points = nullptr;
    /// Of its skin and its blood; white by default.
    GameParameter<Color> GameParameterList::* color = nullptr;
    bool isBoss = false;

    static const ZombieTypeInfo& Of(EZombieType type);
    /// In the order of `EZombieType`.
    static std::span<const ZombieTypeInfo> All();
};
