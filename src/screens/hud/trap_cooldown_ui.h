#pragma once

#include "engine/scene/component.h"

class Image;
class Trap;

/// A dial by a trap that fills while the trap recharges, and is away otherwise.
class TrapCooldownUI : public Component {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override { Refresh(); }

    void Refresh();

    Ref<Trap> m_attachedTrap;
    Ref<Image> m_cooldownImage;
};
