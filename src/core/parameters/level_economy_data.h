#pragma once

#include "engine/assets/fields.h"

/// What a level pays: one row of the parameter of the same name, read with `JsonUtilityArrays`.
struct LevelEconomyData {
    int level = 0;
    int goldReward = 0;
    int gemReward = 0;

    void Describe(Fields& fields) {
        fields.Optional("level", level);
        fields.Optional("goldReward", goldReward);
        fields.Optional("gemReward", gemReward);
    }
};
