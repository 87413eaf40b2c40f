#pragma once

#include "core/save/game_enums.h"
#include "screens/inventory/unlock_note.h"

/// The note, on a weapon that has not been found, of the world where it is.
class WeaponUnlockInfo : public UnlockNote {
public:
    void Show(Vec3 worldPos, WeaponType weaponType);

private:
    void OnCreate() override;
};
