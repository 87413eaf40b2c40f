#pragma once

#include "engine/physics/shape.h"
#include "engine/scene/component.h"

#include <memory>

class PhysicsBody;
class Rigidbody;

/// The start of a touch between two solid colliders, as one of them sees it.
struct Contact {
    Ref<Collider> other;
    Vec3 point;
    Vec3 normal; ///< Away from `other`.
};

/// Gives an object a form that blocks bodies or, as a trigger, notices them. It moves with the nearest `Rigidbody` at
/// or above it; without one it stands wherever its object is put. Sizes are in the object's own space.
class Collider : public Component {
public:
    bool IsTrigger() const { return m_isTrigger; }
    void SetTrigger(bool isTrigger);
    Vec3 Centre() const { return m_centre; }
    void SetCentre(Vec3 centre);

    int Layer() const { return Owner().Layer(); }
    Ref<Rigidbody> AttachedBody() const;

    /// These follow the transform, and also work while the collider is disabled.
    Vec3 WorldCentre() const { return Owner().TransformPoint(m_centre); }
    Bounds WorldBounds() const;

protected:
    void Describe(Fields& fields) override;

    /// Its form around the origin, under a scale without signs.
    virtual PhysicsShape ScaledShape(Vec3 scale) const = 0;
    PhysicsShape WorldShape() const;
    void Invalidate();

private:
    friend class CharacterMover;
    friend class ColliderIndex;
    friend class PhysicsBody;
    friend class PhysicsEvents;
    friend class Rigidbody;

    void OnEnable() override;
    void OnDisable() override;
    void OnTransformChanged() override { Invalidate(); }
    void OnLayerChanged() override { Invalidate(); }
    void OnParentChanged() override { Reattach(); }

    /// Moves over to whichever body it now belongs to.
    void Reattach();
    /// Its form relative to its object's position and rotation.
    PhysicsShape ShapeOnObject() const;

    Vec3 m_centre{0};
    bool m_isTrigger = false;

    std::shared_ptr<PhysicsBody> m_body;
    bool m_attached = false;
    PhysicsShape m_onBody;
    const Object* m_carrier = nullptr; ///< The body's or character's object that it rides on. Only compared.
    std::uint32_t m_serial = 0;        ///< New each time it is switched on, and 0 while it is off.
    int m_indexLayer = -1;             ///< Where `ColliderIndex` keeps it.
    int m_indexSlot = -1;
};

class BoxCollider : public Collider {
public:
    Vec3 Size() const { return m_size; }

private:
    void Describe(Fields& fields) override;
    PhysicsShape ScaledShape(Vec3 scale) const override;

    Vec3 m_size{1};
};

/// Stays round under uneven scale: the largest axis counts.
class SphereCollider : public Collider {
public:
    void SetRadius(float radius);

private:
    void Describe(Fields& fields) override;
    PhysicsShape ScaledShape(Vec3 scale) const override;

    float m_radius = 0.5f;
};

class CapsuleCollider : public Collider {
public:
    enum class Axis { X, Y, Z };

protected:
    void Describe(Fields& fields) override;

private:
    PhysicsShape ScaledShape(Vec3 scale) const override;

    float m_radius = 0.5f;
    float m_height = 2; ///< From tip to tip.
    Axis m_axis = Axis::Y;
};
