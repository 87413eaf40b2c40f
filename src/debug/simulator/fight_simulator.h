#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "engine/scene/component.h"

/// A part of the simulator's arrangement.
class ISimulationEntity {
public:
    virtual ~ISimulationEntity() = default;

    virtual void OnSimulationStart() = 0;
};

/// A sandbox for trying a weapon, a skin and a rate of fire on dummies, without playing a level. It runs once, in the
/// scene "FightSimulator".
class FightSimulator : public Component {
public:
    void StartSimulation();
    /// The dummies that still stand.
    std::vector<ZombiePtr>& Zombies() { return m_zombies; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;

    Ref<Object> m_arrangement;
    Ref<Scene> m_scene;
    std::vector<ZombiePtr> m_zombies;
};

/// A dummy. Bullets hurt and kill it like any zombie, but it stands still and its death is not counted.
class SimulationZombie : public Component, public ISimulationEntity {
public:
    void OnSimulationStart() override;

private:
    void OnUpdate() override;

    ZombiePtr m_zombieInfo;
};
