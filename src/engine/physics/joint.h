#pragma once

#include "engine/physics/shape.h"
#include "engine/scene/component.h"

class Rigidbody;

/// Pins this object's body to another, as a ragdoll's bone hangs from the one above it. The pin and the limits refer to
/// the pose that both had when the joint was created, at whatever scale they are later given.
class Joint : public Component {
public:
    Joint();
    ~Joint() override;

    /// Moves the pin to where this object now stands on the other, for a skeleton whose proportions have changed.
    void Repin();

private:
    friend class PhysicsWorld;
    struct Link;

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    /// Makes the link anew if either body has changed.
    void Sync();

    Ref<Rigidbody> m_connectedBody; ///< The nearest body above when left out.
    Vec3 m_anchor{0};
    /// How far it may turn about its own axes, in degrees. Y, the twist of an upright limb, stays within 80.
    Vec3 m_minAngles{-45, -20, -45};
    Vec3 m_maxAngles{45, 20, 45};

    Ref<Rigidbody> m_body;
    RigidPose m_onConnected; ///< The pin in the connected object's own space.
    std::unique_ptr<Link> m_link;
};
