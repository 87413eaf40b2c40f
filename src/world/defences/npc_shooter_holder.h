#pragma once

#include "economy/upgrades/upgrade_trigger.h"

/// The post of an allied gunner, and the circle that upgrades him.
// TODO: there are no shooters yet.
class NPCShooterHolder : public UpgradeTrigger {
public:
    const std::string& UniqueId() const { return m_uniqueId; }
    void UpgradeNPC(int /*price*/) {}

private:
    std::string m_uniqueId;
};
