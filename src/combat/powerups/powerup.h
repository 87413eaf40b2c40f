#pragma once

#include "core/parameters/game_parameter_reference.h"
#include "core/save/game_enums.h"
#include "engine/assets/asset.h"
#include "engine/canvas/sprite.h"

/// An active powerup waits for its button; a passive one works by itself once it is chosen.
enum class PowerupMode { ACTIVE, PASSIVE };

/// One of the powerups that a level may open with, or the entry that stands for none.
class Powerup : public Asset {
public:
    static constexpr std::string_view kFolder = "powerups";

    ::PowerupType PowerupType = ::PowerupType::NONE;
    ::PowerupMode PowerupMode = ::PowerupMode::ACTIVE;
    /// Its button works only while a zombie in sight is this near.
    float PowerupRange = 0;
    Sprite Image;
    Sprite SelectionImage;
    bool IsGold = false;
    bool IsTimerEnabled = false;
    std::string UINameKey;
    GameParameterReference<float> PowerupTime;
    /// On the carousel.
    int WeightedProbability = 0;

private:
    void Describe(Fields& fields) override;
};

/// Reports a step in the life of a powerup on this level, as in "PU_Taken:FURY:5".
void TrackPowerupEvent(std::string_view step, PowerupType type);
