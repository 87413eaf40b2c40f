/*
 * Translates the game's pushes and settings into changes to one Bullet body, which is made on
 * demand and shared through `Body`. Pushes of every mode become a change of velocity and end in
 * `SetVelocity` or `SetAngularVelocity`, where locks, limits and the check for finite values
 * apply. Settings are only marked as changed, so code that reads mass properties or shapes from
 * Bullet calls `Sync` first.
 */
#include "engine/physics/rigidbody.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_body.h"

REGISTER_COMPONENT(Rigidbody, kPhysicsOrder);

namespace {

Vec3 OverOneStep(Vec3 push, ForceMode mode) {
    // Lasting pushes are scaled to what they achieve in one step: with a step of 0.02 seconds, a
    // force of 50 would count as an impulse of 1.
    return mode == ForceMode::Force || mode == ForceMode::Acceleration ? push * Time::kPhysicsStep : push;
}

bool HeedsMass(ForceMode mode) {
    return mode == ForceMode::Force || mode == ForceMode::Impulse;
}

} // namespace

Vec3 Rigidbody::Velocity() const {
    return m_body ? FromBullet(m_body->Native().getLinearVelocity()) : Vec3(0);
}

void Rigidbody::SetVelocity(Vec3 velocity) {
    // One value that is not a number would spread to every body that this one touches.
    if (!IsDynamic() || !Math::IsFinite(velocity))
        return;
    // Locked axes are zeroed here, so a body locked to the plane loses the upward part of any
    // push.
    m_body->Native().setLinearVelocity(ToBullet(velocity * FreeAxes(m_lock)));
    WakeUp();
}

Vec3 Rigidbody::AngularVelocity() const {
    return m_body ? FromBullet(m_body->Native().getAngularVelocity()) : Vec3(0);
}

void Rigidbody::SetAngularVelocity(Vec3 velocity) {
    // Every lock other than `None` also forbids turning, `Plane` included.
    if (!IsDynamic() || m_lock != BodyLock::None || !Math::IsFinite(velocity))
        return;
    m_body->Native().setAngularVelocity(ToBullet(Math::ClampLength(velocity, m_maxAngularVelocity)));
    WakeUp();
}

void Rigidbody::AddForce(Vec3 force, ForceMode mode) {
    // An impulse of 6 on a mass of 2 adds 3 to the velocity; as a `VelocityChange` it adds the
    // full 6.
    SetVelocity(Velocity() + OverOneStep(force, mode) / (HeedsMass(mode) ? m_mass : 1));
}

void Rigidbody::AddTorque(Vec3 torque, ForceMode mode) {
    if (!IsDynamic())
        return;
    Vec3 change = OverOneStep(torque, mode);
    if (HeedsMass(mode)) {
        // The inertia depends on the mass and shape, which may have changed since the last sync.
        m_body->Sync();
        change = FromBullet(m_body->Native().getInvInertiaTensorWorld() * ToBullet(change));
    }
    SetAngularVelocity(AngularVelocity() + change);
}

void Rigidbody::AddExplosionForce(float force, Vec3 centre, float radius, float lift, ForceMode mode) {
    if (!IsDynamic())
        return;
    m_body->Sync();
    const Vec3 middle = FromBullet(m_body->Native().getCenterOfMassPosition());
    // Without solid colliders, or with the blast inside one, the push acts on the centre of mass
    // and so causes no spin.
    const Vec3 struck = m_body->ClosestPoint(centre).value_or(middle);
    // Measured from the true centre, without the lift: at radius 4, a point 1 away receives 0.75
    // of the force.
    const float fade = radius > 0 ? Math::Clamp01(1 - glm::distance(struck, centre) / radius) : 1;
    const Vec3 away = Math::Normalized(struck - centre + Math::kUp * lift);
    // A zero direction means the blast sits exactly on the struck point; the body is then thrown
    // straight up.
    const Vec3 push = (away == Vec3(0) ? Math::kUp : away) * force * fade;
    AddForce(push, mode);
    AddTorque(glm::cross(struck - middle, push), mode);
}

void Rigidbody::Sleep() {
    if (!IsDynamic())
        return;
    // Pending changes go in first, as they would otherwise be applied to a body already put to
    // sleep.
    m_body->Sync();
    m_body->Halt();
    m_body->Native().setActivationState(ISLAND_SLEEPING);
}

void Rigidbody::WakeUp() {
    if (IsDynamic())
        m_body->Native().activate();
}

bool Rigidbody::IsSleeping() const {
    return IsDynamic() && m_body->IsAsleep();
}

template <class T>
void Rigidbody::Change(T& setting, T value) {
    // `exchange` stores the value in any case; only a real difference marks the body. Without a
    // body there is nothing to mark, since a new one starts with its settings stale.
    if (std::exchange(setting, value) != value && m_body)
        m_body->InvalidateSettings();
}

void Rigidbody::SetKinematic(bool kinematic) {
    Change(m_isKinematic, kinematic);
    if (kinematic && m_body)
        m_body->Halt();
}

void Rigidbody::SetLock(BodyLock lock) {
    Change(m_lock, lock);
}
void Rigidbody::SetDetectCollisions(bool detect) {
    Change(m_detectCollisions, detect);
}
void Rigidbody::SetFriction(float friction) {
    Change(m_friction, friction);
}

void Rigidbody::Describe(Fields& fields) {
    fields.Optional("mass", m_mass);
    fields.Optional("drag", m_drag);
    fields.Optional("angularDrag", m_angularDrag);
    fields.Optional("friction", m_friction);
    fields.Optional("bounciness", m_bounciness);
    fields.Optional("maxAngularVelocity", m_maxAngularVelocity);
    fields.Optional("lock", m_lock);
    fields.Optional("useGravity", m_useGravity);
    fields.Optional("gravityScale", m_gravityScale);
    fields.Optional("isKinematic", m_isKinematic);
    fields.Optional("detectCollisions", m_detectCollisions);
    fields.Optional("interpolate", m_interpolate);
    fields.Optional("continuous", m_continuous);
}

void Rigidbody::OnLoaded() {
    // `AddForce` divides by the mass.
    if (m_mass <= 0)
        throw std::invalid_argument("\"mass\" must be above 0");
}

void Rigidbody::OnCreate() {
    Owner().WatchTransform();
    // Added to an object that is already about, it takes over the colliders that stood there alone.
    for (const auto& collider : GetComponentsInChildren<Collider>())
        collider->Reattach();
}

void Rigidbody::OnEnable() {
    m_running = true;
    Body()->Reset();
}

void Rigidbody::OnDisable() {
    m_running = false;
    // Relies on the body that `OnEnable` made. It is kept while switched off, to be used again.
    m_body->Reset();
}

void Rigidbody::OnTransformChanged() {
    // Moves made while switched off need no tracking, because `OnEnable` resets the body to where
    // its object is.
    if (m_running)
        m_body->Invalidate();
}

const std::shared_ptr<PhysicsBody>& Rigidbody::Body() {
    if (!m_body)
        m_body = std::make_shared<PhysicsBody>(Owner(), this);
    return m_body;
}
