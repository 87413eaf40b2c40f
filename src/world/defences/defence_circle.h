#pragma once

#include "engine/scene/component.h"

/// The circle of a turret, a shooter or a trap, in which the player builds or upgrades it. From the victory that ends a
/// world until the flight to the next one it is away, and the spot that it belongs to, its parent, serves nobody.
class DefenceCircle : public Component {
private:
    void OnCreate() override;
    void OnStart() override;
    void OnStateChanged();
    void Close(bool animated);
};
