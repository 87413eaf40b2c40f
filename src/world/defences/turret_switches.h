#pragma once

#include "engine/canvas/sprite.h"
#include "engine/scene/component.h"
#include "world/defences/turret_type.h"

class Image;

/// With the turret extension on, swaps what a spot offers for another kind of turret, or for nothing.
class SwitchableTurret : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void CheckSwitching();
    void SwitchTurret();

    TurretType m_defaultTurretType = TurretType::None;
    TurretType m_newTurretType = TurretType::None;
    Ref<Object> m_DefaultSection;
    Ref<Object> m_newSection;
};

/// Makes a guard spot sell a bullet turret. If the turret table is broken, the spot keeps its shooter.
class TurretEnablerPolytry : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void SetUpTurret();

    Ref<Object> m_nPCShooterHolder;
    Ref<Object> m_turretHolder;
    Ref<Image> m_resourceImage;
    Sprite m_turretIconSprite;
};
