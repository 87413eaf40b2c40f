#include "screens/inventory/weapon_unlock_info.h"

#include "combat/weapons/weapon_base.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"

REGISTER_COMPONENT(WeaponUnlockInfo);

void WeaponUnlockInfo::OnCreate() {
    UnlockNote::OnCreate();
    Shortcuts::InitSingleton(this);
}

void WeaponUnlockInfo::Show(Vec3 worldPos, WeaponType weaponType) {
    const int world = Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(weaponType)->UnlockInWorld();
    if (world == 0)
        return Log::Error("No world given");
    m_text->SetTextFast("ui_unlock_in_world", world);
    ShowAt(worldPos);
}
