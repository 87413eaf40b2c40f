#pragma once

#include "engine/physics/rigidbody.h"
#include "engine/physics/shape.h"

#include <BulletCollision/BroadphaseCollision/btDispatcher.h>
#include <BulletDynamics/Dynamics/btRigidBody.h>

#include <optional>

class PhysicsWorld;

/// Physics components wake before the game's, whose create hooks may already push and query.
inline constexpr int kPhysicsOrder = -100000;

inline btVector3 ToBullet(Vec3 v) {
    return {v.x, v.y, v.z};
}
inline Vec3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
inline btTransform ToBullet(const RigidPose& pose) {
    const Quat& q = pose.rotation;
    return btTransform(btQuaternion(q.x, q.y, q.z, q.w), ToBullet(pose.position));
}
inline std::span<btPersistentManifold*> ManifoldsOf(btDispatcher& dispatcher) {
    return {dispatcher.getInternalManifoldPointer(), std::size_t(dispatcher.getNumManifolds())};
}
inline RigidPose PoseOf(const Object& object) {
    return {object.Position(), object.Rotation()};
}

/// 1 for each axis along which a body may move.
inline Vec3 FreeAxes(BodyLock lock) {
    return lock == BodyLock::All ? Vec3(0) : Vec3(1, lock == BodyLock::Plane ? 0 : 1, 1);
}

/// Keeps one Bullet body in step with an object: a `Rigidbody` with its colliders, or one collider that stands alone.
/// Changes only mark it, and `Sync` catches up with all of them before the next step or query, so a pooled object that
/// is switched on, placed, scaled and pushed is set up once. For the physics' own use.
class PhysicsBody {
public:
    PhysicsBody(Object& object, const Ref<Rigidbody>& driver);
    PhysicsBody(const PhysicsBody&) = delete;
    PhysicsBody& operator=(const PhysicsBody&) = delete;
    ~PhysicsBody();

    static PhysicsBody& Of(const btCollisionObject& native) {
        return *static_cast<PhysicsBody*>(native.getUserPointer());
    }

    btRigidBody& Native() { return m_native; }
    const Ref<Rigidbody>& Driver() const { return m_driver; }
    bool IsOn(const Object& object) const { return m_object == &object; }
    bool IsInWorld() const { return m_inWorld; }
    bool IsDynamic() const { return m_dynamic; }
    bool IsAsleep() const { return m_dynamic && !m_native.isActive(); }
    /// Where Bullet's body, the centre of mass, sits on the object.
    const RigidPose& MassFrame() const { return m_massFrame; }
    /// Changes whenever joints to this body must be made anew.
    unsigned Revision() const { return m_revision; }
    /// The collider behind a part of Bullet's shape.
    Ref<Collider> SolidCollider(int part) const;
    /// On its solid colliders; nothing when it has none or `point` is inside.
    std::optional<Vec3> ClosestPoint(Vec3 point) const;

    void Attach(Collider& collider);
    void Detach(Collider& collider);
    void Invalidate();
    void InvalidateSettings();
    /// Forgets its motion, to start afresh from where its object is.
    void Reset();
    void Halt();

    void Sync();
    /// Takes over the result of a step.
    void AfterStep();
    /// Puts the object between the last two steps.
    void Interpolate(float blend);

private:
    friend class PhysicsWorld;

    struct Solid {
        Ref<Collider> collider;
        PhysicsShape shape;
    };

    /// Returns whether the object was moved rather than only turned.
    bool ReadPose();
    /// Returns whether the solid shapes changed.
    bool ReadColliders();
    void BuildShape();
    void ApplySettings();
    void Enter();
    void Leave();
    void Show(const RigidPose& pose);

    btRigidBody m_native;
    PhysicsWorld& m_world;
    Ref<Object> m_object;
    Ref<Rigidbody> m_driver;
    std::vector<Collider*> m_colliders; ///< The enabled ones; each leaves before it is freed.

    RigidPose m_pose; ///< Of the object, as the simulation has it.
    RigidPose m_previous;
    RigidPose m_shown; ///< The transform as last seen; a difference is someone else's doing.
    RigidPose m_massFrame;

    std::vector<Solid> m_solids;
    std::size_t m_solidCount = 0; ///< Those beyond it are kept, so that a pooled body gets its shape back as it was.
    std::vector<std::unique_ptr<btCollisionShape>> m_shapes;
    std::size_t m_builtCount = 0;
    int m_layer = 0;
    int m_depth = 0; ///< Of its object in the scene.
    unsigned m_revision = 0;

    bool m_dynamic = false;
    bool m_inWorld = false;
    bool m_stale = false;
    bool m_queued = false;
    bool m_settingsStale = true;
    bool m_restart = true;
    bool m_showing = false;
    bool m_moving = false;
};
