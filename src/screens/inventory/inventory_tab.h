#pragma once

#include "engine/scene/component.h"

/// The frame of the inventory, which switches between its tabs.
// TODO: there is no inventory yet.
class InventoryTab : public Component {
public:
    enum class ETabType { WEAPON, DRONE, SKIN };

    void ShowTab(ETabType /*tab*/) {}
};
