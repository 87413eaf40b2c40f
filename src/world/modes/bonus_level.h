#pragma once

#include "engine/scene/component.h"

class Material;
class ParticleSystem;
class Renderer;
class ZombieSpawner;

/// The root of the arena's island. Its floor takes on the ground of the current world.
class BonusLevel : public Component {
public:
    const Ref<Object>& SpawnTransform() const { return m_spawnTransform; }
    std::vector<Ref<ZombieSpawner>>& ZombieSpawners() { return m_zombieSpawners; }
    const Ref<ParticleSystem>& EndLevelExplosionFx() const { return m_endLevelExplosionFx; }

private:
    void Describe(Fields& fields) override;
    void OnEnable() override;

    Ref<Object> m_spawnTransform;
    std::vector<Ref<ZombieSpawner>> m_zombieSpawners;
    Ref<ParticleSystem> m_endLevelExplosionFx;
    Ref<Renderer> m_groundRenderer;
};

/// The sea round the island, which is lava in the sixth world.
class BonusLevelWaterLavaSwitch : public Component {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;

    Ref<Material> m_waterMaterial;
    Ref<Material> m_lavaMaterial;
    Ref<Renderer> m_renderer;
};
