/*
 * Builds collider shapes from the object's scale and keeps an enabled collider attached to the
 * right `PhysicsBody`. A setter changes its field and calls `Invalidate`, which tells the body
 * only while the collider is attached. `ScaledShape` gives the form around the origin,
 * `ShapeOnObject` moves it to the centre, and `WorldShape` places it at the object's pose.
 * `Reattach` chooses the body on enabling and after a change of parent.
 */
#include "engine/physics/collider.h"

#include "engine/assets/fields.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/physics_body.h"
#include "engine/physics/rigidbody.h"

REGISTER_COMPONENT(BoxCollider, kPhysicsOrder);
REGISTER_COMPONENT(SphereCollider, kPhysicsOrder);
REGISTER_COMPONENT(CapsuleCollider, kPhysicsOrder);

void Collider::SetTrigger(bool isTrigger) {
    m_isTrigger = isTrigger;
    Invalidate();
}

void Collider::SetCentre(Vec3 centre) {
    m_centre = centre;
    Invalidate();
}

Ref<Rigidbody> Collider::AttachedBody() const {
    return m_attached ? m_body->Driver() : nullptr;
}

Bounds Collider::WorldBounds() const {
    const ShapeBounds bounds = WorldShape().Bounds();
    return {bounds.min, bounds.max};
}

void Collider::Describe(Fields& fields) {
    fields.Optional("centre", m_centre);
    fields.Optional("isTrigger", m_isTrigger);
}

PhysicsShape Collider::WorldShape() const {
    return ShapeOnObject().PlacedAt(PoseOf(Owner()));
}

// Sizes take the scale without its signs, but the centre keeps them, so that mirroring an object
// mirrors the offset: centre x 1 under scale x -2 gives a size factor of 2 and an offset of -2.
PhysicsShape Collider::ShapeOnObject() const {
    const Vec3 scale = Owner().WorldScale();
    PhysicsShape shape = ScaledShape(glm::abs(scale));
    shape.pose.position = m_centre * scale;
    return shape;
}

void Collider::Invalidate() {
    if (m_attached)
        m_body->Invalidate();
}

void Collider::OnEnable() {
    Owner().WatchTransform();
    m_attached = true;
    Reattach();
}

void Collider::OnDisable() {
    // `m_body` is kept for the next enabling, when `Reattach` calls `Detach` on it once more. With
    // `m_serial` at 0, `ColliderIndex::Put` deals out a new one.
    m_body->Detach(*this);
    m_attached = false;
    m_serial = 0;
}

void Collider::Reattach() {
    if (!m_attached)
        return;
    if (m_body)
        m_body->Detach(*this);

    const Ref<Rigidbody> driver = GetComponentInParent<Rigidbody>();
    if (driver) {
        m_body = driver->Body();
        m_carrier = &driver->Owner();
    } else {
        if (!m_body || !m_body->IsOn(Owner()))
            m_body = std::make_shared<PhysicsBody>(Owner(), nullptr);
        // Colliders at or below one character share its object as carrier, so its moves skip them;
        // a null carrier counts as scenery there.
        const Ref<CharacterMover> character = GetComponentInParent<CharacterMover>();
        m_carrier = character ? &character->Owner() : nullptr;
    }
    m_body->Attach(*this);
}

void BoxCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    fields.Optional("size", m_size);
}

PhysicsShape BoxCollider::ScaledShape(Vec3 scale) const {
    return PhysicsShape::Box({}, m_size * scale / 2.0f);
}

void SphereCollider::SetRadius(float radius) {
    m_radius = radius;
    Invalidate();
}

void SphereCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    fields.Optional("radius", m_radius);
}

PhysicsShape SphereCollider::ScaledShape(Vec3 scale) const {
    return PhysicsShape::Sphere(Vec3(0), m_radius * std::max({scale.x, scale.y, scale.z}));
}

void CapsuleCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    fields.Optional("radius", m_radius);
    fields.Optional("height", m_height);
    fields.Optional("axis", m_axis);
}

PhysicsShape CapsuleCollider::ScaledShape(Vec3 scale) const {
    const int along = static_cast<int>(m_axis);
    RigidPose pose;
    if (m_axis != Axis::Y)
        pose.rotation = Math::AngleAxis(90, m_axis == Axis::X ? Math::kForward : Math::kRight);
    // The two axes across, wrapped round: for Y they are Z and X. With the default sizes, scale
    // (1, 3, 2) gives radius 0.5 * 2 = 1 and height 2 * 3 = 6.
    const float across = std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
    return PhysicsShape::Capsule(pose, m_radius * across, m_height * scale[along]);
}
