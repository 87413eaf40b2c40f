#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// The weapon merchant's screen.
// TODO: there is no such screen yet.
class WeaponUpgradeController : public UIBehaviour {
public:
    /// The screen's tutorial has ended.
    static inline Event<> OnWeaponFTUEUpgraded;
};
