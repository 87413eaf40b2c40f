#pragma once

#include "combat/i_zombie_killer.h"
#include "engine/scene/component.h"

/// A defence on the floor of the base.
// TODO: there are no traps yet.
class Trap : public Component, public IZombieKiller {
public:
    void OnKillZombie(ZombieInfo&) override {}
};
