#pragma once

#include "engine/scene/component.h"

/// Leads a new player through the first levels.
// TODO: there is no tutorial yet, and nothing creates or registers this manager.
class FTUEManager : public Component {
public:
    bool ReachedWeaponHolder = false;

    void OnWeaponHolderOpened() { ReachedWeaponHolder = true; }
};
