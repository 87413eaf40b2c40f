#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

/// A pedestal in the base that offers one weapon.
// TODO: there are no pedestals yet.
class WeaponHolder : public Component {
public:
    WeaponType GetWeaponType() const { return m_weaponType; }

private:
    WeaponType m_weaponType = WeaponType::RIFLE;
};
