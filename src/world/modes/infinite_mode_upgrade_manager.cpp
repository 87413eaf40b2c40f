#include "world/modes/infinite_mode_upgrade_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(InfiniteModeUpgradeManager, -950);

void InfiniteModeUpgradeManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}

int InfiniteModeUpgradeManager::GetUpgradeLevel(EUpgradeType type) const {
    const auto level = m_upgradeLevels.find(type);
    return level != m_upgradeLevels.end() ? level->second : 0;
}
