#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

#include <map>

/// The upgrades chosen during a run of infinite mode.
// TODO: it registers itself with the mode, and offers the choice between waves.
class InfiniteModeUpgradeManager : public Component {
public:
    std::map<EUpgradeType, int> UpgradeLevels;
};
