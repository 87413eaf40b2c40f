#pragma once

#include "combat/i_zombie_killer.h"
#include "combat/zombies/zombie_ptr.h"
#include "engine/physics/layers.h"
#include "engine/scene/component.h"

/// The shock wave of a revive: a sphere that grows for a second and hits each zombie that it reaches once. It kills all
/// but bosses, who lose half their health.
class KillZone : public Component, public IZombieKiller {
public:
    void StartExplosion();
    float GetTargetExplosionRadius() const;

    void OnKillZombie(ZombieInfo&) override {}

private:
    static constexpr std::size_t kMaxColliders = 200;

    void Describe(Fields& fields) override;
    void OnPhysicsStep() override;
    void Strike(ZombieInfo& zombie, Vec3 centre);

    LayerMask m_zombieLayerMask;

    float m_explosionTimer = 0; ///< Seconds of growth left.
    float m_explosionRadius = 0;
    std::array<Ref<Collider>, kMaxColliders> m_explosionColliders;
    std::vector<ZombiePtr> m_hitDuringExplosion;
};
