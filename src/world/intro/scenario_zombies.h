#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "core/save/game_enums.h"
#include "engine/scene/component.h"

class ScenarioWaypoint;

/// Makes a zombie of the intro run straight at one waypoint. It goes when the zombie returns to its pool.
class ScenarioZombie : public Component {
public:
    void Init(ZombiePtr zombie, const Ref<ScenarioWaypoint>& waypoint);

private:
    void OnPhysicsStep() override;
    void OnDisable() override { DestroyComponent(); }

    ZombiePtr m_zombieInfo;
    Ref<ScenarioWaypoint> m_currentWaypoint;
};

/// Where one zombie of the intro starts. It belongs to no level, and its death counts for nothing.
class ScenarioZombieSpawn : public Component {
public:
    const ZombiePtr& LastSpawnZombie() const { return m_lastSpawnZombie; }
    void SpawnZombie();

private:
    void Describe(Fields& fields) override;

    EZombieType m_zombieType = EZombieType::NORMAL;
    float m_baseSpeed = 0;
    float m_baseHealth = 0;
    Ref<ScenarioWaypoint> m_firstWaypoint;
    ZombiePtr m_lastSpawnZombie;
};

/// The horde of the intro: all the spawns below this object.
class ScenarioZombieCluster : public Component {
public:
    void Spawn();
    /// Those that are still in play.
    std::vector<ZombiePtr> GetSpawnedZombies() const;

private:
    void Describe(Fields& fields) override;
};
