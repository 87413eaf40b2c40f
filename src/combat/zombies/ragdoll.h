#pragma once

#include "engine/scene/component.h"

class Animator;
class Joint;
class ModelRenderer;
class Rigidbody;
class ZombieInfo;

/// The body that a killed zombie leaves: it is thrown as its killer chooses, lies for a while, dissolves and goes back
/// to its pool.
///
///     Ragdoll::Spawn(zombie, Ragdoll::RagdollMaterial::DEFAULT)->ApplyImpulse(direction * 4.0f);
class Ragdoll : public Component {
public:
    /// All but the first dissolve at once.
    enum class RagdollMaterial { DEFAULT, FIRE, LIGHTNING, LASER, LIGHTSABER };

    /// Takes one from the pool where the zombie stands or died, and sets it up.
    static Ref<Ragdoll> Spawn(const ZombieInfo& zombieInfo, RagdollMaterial material = RagdollMaterial::DEFAULT);

    void InitRagdoll(const ZombieInfo& zombieInfo, RagdollMaterial material);
    /// Pushes and spins add up, and reach every bone alike in the next frame.
    void ApplyImpulse(Vec3 impulse) { m_impulseNextFrame += impulse; }
    void ApplyTorque(Vec3 torque) { m_torqueNextFrame += torque; }
    /// Sends it up and away from an explosion, spinning. `outward` is about the factor on its way from the centre.
    void ThrowFromBlast(Vec3 centre, float outward = 1);
    /// Starts the dissolve now, unless it has started.
    void ForceDespawn();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnLoadNewWorld();
    void ReturnToPool();

    std::vector<Ref<Rigidbody>> m_bodies;
    Ref<ModelRenderer> m_meshRenderer;
    Ref<Animator> m_animator;
    std::vector<Ref<Joint>> m_joints;

    float m_despawnTime = 0; ///< When the dissolve starts.
    float m_dissolveTime = 1;
    Vec3 m_impulseNextFrame{0};
    Vec3 m_torqueNextFrame{0};
    bool m_hasJustBeenInitialized = false;
};
