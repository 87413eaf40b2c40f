#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

#include <map>

/// The upgrades chosen during a run of infinite mode. The `UpgradeSystem` uses them in place of the saved ones.
class InfiniteModeUpgradeManager : public Component {
public:
    int GetUpgradeLevel(EUpgradeType type) const;
    void SetUpgradeLevel(EUpgradeType type, int level) { m_upgradeLevels[type] = level; }
    void ResetUpgrades() { m_upgradeLevels.clear(); }

private:
    void OnCreate() override;

    std::map<EUpgradeType, int> m_upgradeLevels;
};
