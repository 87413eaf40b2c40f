#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

class Barricade;
class SpawnAlertIcon;
class ZombieInfo;

/// A place from which zombies enter. It takes part in levels exactly while it is enabled, and goes with its barricade.
class ZombieSpawner : public Component {
public:
    bool isTracked = false; ///< A threat arrow follows it already.

    /// `wave` counts from 1 in levels, and is 0 elsewhere.
    virtual void SpawnZombie(EZombieType zombieType, int wave);

    const Ref<Barricade>& GetBarricade() const { return m_barricade; }
    const Ref<SpawnAlertIcon>& AlertIcon() const { return m_alertIcon; }
    /// Those released since the level began. Whoever reads the list drops the dead from it.
    std::vector<std::shared_ptr<ZombieInfo>>& TrackableZombies() { return m_trackableZombies; }

protected:
    void Describe(Fields& fields) override;
    std::shared_ptr<ZombieInfo> ReleaseAt(Vec3 position, EZombieType zombieType, int wave);

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnDisableBarricade();
    void OnGameEnd() { m_trackableZombies.clear(); }

    Ref<Barricade> m_barricade;
    Ref<SpawnAlertIcon> m_alertIcon;
    std::vector<std::shared_ptr<ZombieInfo>> m_trackableZombies;
};

/// A spawner that spreads its zombies over an arc in front of it, and raises its alert icon for each.
class ZombieSpawnerArc : public ZombieSpawner {
public:
    void SpawnZombie(EZombieType zombieType, int wave) override;

private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    float m_radius = 0;
    float m_angle = 0;       ///< Of the arc's middle, in degrees clockwise from the world's +Z.
    float m_anglesRange = 0; ///< The arc's width in degrees.
    Vec3 m_newSpawnPosition{0};
    bool m_modifySpawnPosition = false;
};
