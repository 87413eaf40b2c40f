/*
 * Hangs one rigid body from another by a Bullet constraint with a fixed pin and limited angles.
 * OnCreate finds the two bodies and the pin between them, and Sync makes or drops the constraint
 * to suit the state of both. A link holds the sum of the bodies' revisions from when it was made,
 * so a body that has since left or entered the world makes the next Sync build another.
 */
#include "engine/physics/joint.h"

#include "engine/assets/fields.h"
#include "engine/physics/physics_body.h"
#include "engine/physics/physics_world.h"

REGISTER_COMPONENT(Joint, kPhysicsOrder + 1);

namespace {

constexpr int kFirstAngularAxis = 3;
constexpr float kStiffness = 0.5f; ///< How much of a joint's error each step mends.
/// Joints rub a little, so that a ragdoll comes to rest instead of swinging on. Newton metres per kilogram.
constexpr float kFriction = 0.1f;

// Bullet measures a constraint's frames from the centre of mass, hence the mass frame's inverse.
// The pose carries no scale, so an anchor of (0, 1, 0) on an object scaled by 2 ends up 2 units
// out.
btTransform PinOn(const PhysicsBody& body, const Object& object, const RigidPose& pin) {
    return ToBullet(body.MassFrame().Inverse() * RigidPose{pin.position * object.WorldScale(), pin.rotation});
}

} // namespace

/// A constraint in Bullet's world, which keeps both its bodies alive.
struct Joint::Link {
    Link(std::shared_ptr<PhysicsBody> ownBody, std::shared_ptr<PhysicsBody> otherBody, const btTransform& onOwn,
         const btTransform& onOther)
        : own(std::move(ownBody)), other(std::move(otherBody)), revisions(Revisions()),
          constraint(own->Native(), other->Native(), onOwn, onOther) {
        world.Native().addConstraint(&constraint, true);
    }
    ~Link() { world.Native().removeConstraint(&constraint); }

    unsigned Revisions() const { return own->Revision() + other->Revision(); }

    PhysicsWorld& world = PhysicsWorld::Get();
    // Declared ahead of the revisions and the constraint, which are initialised from the bodies,
    // and so destroyed after them.
    std::shared_ptr<PhysicsBody> own;
    std::shared_ptr<PhysicsBody> other;
    unsigned revisions;
    btGeneric6DofSpring2Constraint constraint;
};

Joint::Joint() = default;
Joint::~Joint() = default;

void Joint::Describe(Fields& fields) {
    fields.Optional("connectedBody", m_connectedBody);
    fields.Optional("anchor", m_anchor);
    fields.Optional("minAngles", m_minAngles);
    fields.Optional("maxAngles", m_maxAngles);
}

void Joint::OnCreate() {
    m_body = GetComponent<Rigidbody>();
    if (!m_connectedBody && Owner().Parent())
        m_connectedBody = Owner().Parent()->GetComponentInParent<Rigidbody>();
    if (!m_body || !m_connectedBody)
        throw std::logic_error("A joint needs a body of its own and one to hang from");
    const Object& connected = m_connectedBody->Owner();
    // With this rotation the pin's two frames coincide at creation, so the angles start at 0.
    m_onConnected = {connected.InverseTransformPoint(Owner().TransformPoint(m_anchor)),
                     glm::conjugate(connected.Rotation()) * Owner().Rotation()};
}

// The rotation stays as OnCreate set it, so the limits still count from the first pose. The next
// Sync uses the new pin.
void Joint::Repin() {
    m_onConnected.position = m_connectedBody->Owner().InverseTransformPoint(Owner().TransformPoint(m_anchor));
    m_link.reset();
}

void Joint::OnEnable() {
    PhysicsWorld::Get().Add(*this);
}

void Joint::OnDisable() {
    PhysicsWorld::Get().Remove(*this);
    m_link.reset();
}

void Joint::Sync() {
    const bool wanted = m_body && m_connectedBody && m_body->Body()->IsInWorld() &&
                        m_connectedBody->Body()->IsInWorld() && (m_body->IsDynamic() || m_connectedBody->IsDynamic());
    if (m_link && (!wanted || m_link->revisions != m_link->Revisions()))
        m_link.reset();
    if (m_link || !wanted)
        return;

    const auto& own = m_body->Body();
    const auto& other = m_connectedBody->Body();
    m_link = std::make_unique<Link>(own, other, PinOn(*own, Owner(), {.position = m_anchor}),
                                    PinOn(*other, m_connectedBody->Owner(), m_onConnected));
    btGeneric6DofSpring2Constraint& constraint = m_link->constraint;
    constraint.setAngularLowerLimit(ToBullet(m_minAngles * Math::kDegToRad));
    constraint.setAngularUpperLimit(ToBullet(m_maxAngles * Math::kDegToRad));
    for (int axis = 0; axis < 3; ++axis) {
        // Axes 0 to 2 are the linear ones, which Bullet locks by default.
        constraint.setParam(BT_CONSTRAINT_STOP_ERP, kStiffness, axis);
        // With its target speed left at 0 the motor acts as a brake: a body of 5 kilograms resists
        // with up to 0.5 newton metres. An axis whose limits are equal cannot turn and needs none.
        constraint.enableMotor(kFirstAngularAxis + axis, m_minAngles[axis] < m_maxAngles[axis]);
        constraint.setMaxMotorForce(kFirstAngularAxis + axis, kFriction * m_body->Mass());
    }
}
