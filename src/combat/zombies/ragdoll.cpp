/*
 * Gives a killed zombie's place to a pooled body, lets it be thrown, and later fades it back into
 * the pool. InitRagdoll clears what the last use left, copies the zombie's look and holds the
 * bones still. Pushes that callers add after that are stored, and OnUpdate frees the bones before
 * it passes the pushes on. The end hangs on m_despawnTime: once it has passed, OnUpdate dissolves
 * the body for m_dissolveTime seconds and then returns it.
 */
#include "combat/zombies/ragdoll.h"

#include "combat/zombies/ragdoll_manager.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "engine/animation/animator.h"
#include "engine/animation/crowd_animator.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/physics/joint.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/model.h"
#include "engine/render/model_renderer.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(Ragdoll);

namespace {

constexpr float kMaxAngularVelocity = 10000; ///< Radians a second: a limb spins as fast as it was hit.
const ShaderProperty DISSOLVE_PROPERTY("_Dissolve");
const ShaderProperty kLastDamageTime("_LastDamageTime");

/// Indexed by `RagdollMaterial`.
constexpr float kDissolveSeconds[] = {1, 1.5f, 0.5f, 1.2f, 1.2f};
// Compared with squared lengths, so a stored push shorter than 0.00001 counts as none.
constexpr float kNegligibleSqr = 1e-10f;
constexpr float kBlastImpulse = 3;
constexpr float kBlastTorque = 4;

} // namespace

Ref<Ragdoll> Ragdoll::Spawn(const ZombieInfo& zombieInfo, RagdollMaterial material) {
    const auto ragdoll = MasterPool::SpawnObject<Ragdoll>(Shortcuts::Get<MasterPoolReference>()->ZombieRagdoll,
                                                          zombieInfo.Position(), zombieInfo.Rotation());
    ragdoll->InitRagdoll(zombieInfo, material);
    return ragdoll;
}

void Ragdoll::Describe(Fields& fields) {
    fields.Required("m_bodies", m_bodies);
    fields.Required("m_meshRenderer", m_meshRenderer);
    fields.Required("m_animator", m_animator);
}

void Ragdoll::OnCreate() {
    // The animator stays off because the physics moves the bones; InitRagdoll steps it once by
    // hand to set a pose.
    m_animator->SetEnabled(false);
    m_joints = GetComponentsInChildren<Joint>();
    for (const Ref<Rigidbody>& body : GetComponentsInChildren<Rigidbody>())
        body->SetMaxAngularVelocity(kMaxAngularVelocity);
}

void Ragdoll::OnStart() {
    // Not at creation: the pools are filled before the world manager exists.
    if (const auto worlds = Shortcuts::Get<WorldManager>())
        worlds->OnLoadNewWorld.Add(this, &Ragdoll::OnLoadNewWorld);
}

void Ragdoll::OnEnable() {
    if (const auto manager = Shortcuts::Get<RagdollManager>())
        manager->RegisterRagdoll(this);
}

void Ragdoll::OnDisable() {
    if (const auto manager = Shortcuts::Get<RagdollManager>())
        manager->UnregisterRagdoll(this);
}

void Ragdoll::InitRagdoll(const ZombieInfo& zombieInfo, RagdollMaterial material) {
    const auto look = static_cast<std::size_t>(material);
    // Checked before anything changes, since the number indexes both the table here and the
    // manager's materials below.
    if (look >= std::size(kDissolveSeconds))
        throw std::out_of_range("material");

    m_hasJustBeenInitialized = true;
    // Held still while scale, model and pose change; the first OnUpdate afterwards lets go.
    for (const auto& body : m_bodies)
        body->SetKinematic(true);
    // This drops pushes left from an earlier use, and also those added before this call, so
    // callers push after it.
    m_impulseNextFrame = m_torqueNextFrame = Vec3(0);

    // It takes on the dead zombie's own body, whose limbs may hang in other places.
    const Ref<ModelRenderer> body = zombieInfo.CrowdAnimation->GetRenderer();
    Owner().SetLocalScale(zombieInfo.Scale() * body->Owner().LocalScale());
    const Ref<Model> model = body->GetModel();
    if (model != m_meshRenderer->GetModel())
        m_meshRenderer->SetModel(model);
    // A step of zero seconds poses the bones without moving the clip on. It must come before the
    // joints are pinned again, or they would hold the former pose.
    m_animator->Update(0);
    for (const auto& joint : m_joints)
        joint->Repin();

    m_meshRenderer->SetMaterial(Shortcuts::Get<RagdollManager>()->RagdollMaterials().at(look));
    m_meshRenderer->SetColor(zombieInfo.Color);
    m_meshRenderer->Values().SetFloat(kLastDamageTime, Time::Now());
    // A body that comes back from the pool ended its last use fully dissolved.
    m_meshRenderer->Values().SetFloat(DISSOLVE_PROPERTY, 0);
    m_dissolveTime = kDissolveSeconds[look];
    // FIRE, for example, gets no lifetime and 1.5 seconds of dissolve: set up at second 10, it is
    // half gone at 10.75 and returned after 11.5.
    m_despawnTime =
        Time::Now() + (material == RagdollMaterial::DEFAULT ? Shortcuts::GameParameters().RagdollLifetime.Value() : 0);
}

void Ragdoll::ThrowFromBlast(Vec3 centre, float outward) {
    const Vec3 away = Position() - centre;
    const float up = Random::Range(2.5f, 3.0f);
    // The sideways push grows with the distance from the centre, the upward one does not. At 2
    // metres along x and `outward` 1 it is 5.7 to 6.3, against 7.5 to 9 upwards.
    const float x = away.x * Random::Range(outward - 0.1f, outward + 0.1f);
    const float z = away.z * Random::Range(outward - 0.1f, outward + 0.1f);
    ApplyImpulse(Vec3(x, up, z) * kBlastImpulse);
    ApplyTorque((Vec3{Random::Value(), Random::Value(), Random::Value()} - 0.5f) * kBlastTorque);
}

void Ragdoll::ForceDespawn() {
    // The manager repeats this call every frame for surplus bodies; taking the earlier time keeps
    // a running dissolve from starting over.
    m_despawnTime = std::min(m_despawnTime, Time::Now());
}

void Ragdoll::OnUpdate() {
    if (const float dissolving = Time::Now() - m_despawnTime; dissolving > 0) {
        m_meshRenderer->Values().SetFloat(DISSOLVE_PROPERTY, Math::Clamp01(dissolving / m_dissolveTime));
        if (dissolving > m_dissolveTime)
            return ReturnToPool();
    }
    // Has to come before the pushes, because a kinematic body ignores forces.
    if (std::exchange(m_hasJustBeenInitialized, false)) {
        for (const auto& body : m_bodies)
            body->SetKinematic(false);
    }
    if (const Vec3 impulse = m_impulseNextFrame; Math::SqrLength(impulse) >= kNegligibleSqr) {
        m_impulseNextFrame = Vec3(0);
        for (const auto& body : m_bodies)
            body->AddForce(impulse, ForceMode::Impulse);
    }
    if (const Vec3 torque = m_torqueNextFrame; Math::SqrLength(torque) >= kNegligibleSqr) {
        m_torqueNextFrame = Vec3(0);
        for (const auto& body : m_bodies)
            body->AddTorque(torque, ForceMode::Impulse);
    }
}

void Ragdoll::OnLoadNewWorld() {
    // Bodies that already lie in the pool hear of the new world too, and must not be returned
    // twice.
    if (Owner().IsActiveSelf())
        ReturnToPool();
}

void Ragdoll::ReturnToPool() {
    MasterPool::ReturnObject(Shortcuts::Get<MasterPoolReference>()->ZombieRagdoll, this);
}
