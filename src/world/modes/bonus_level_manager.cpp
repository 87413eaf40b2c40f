#include "world/modes/bonus_level_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(BonusLevelManager, -950);

void BonusLevelManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}
