/*
 * Keeps a Bullet rigid body in step with an object and its colliders, in both directions.
 * Invalidate marks the body stale and queues it; Sync then reads the pose and colliders, rebuilds
 * what differs and moves the body into or out of the world. AfterStep carries Bullet's result back
 * to the collider index and the object, and Interpolate shows a blend of the last two steps. The
 * simulated pose, the one before it and the one last shown are kept apart, so that a move from
 * outside can be told from the body's own.
 */
#include "engine/physics/physics_body.h"

#include "engine/physics/collider.h"
#include "engine/physics/physics_world.h"

#include <BulletCollision/CollisionShapes/btEmptyShape.h>

namespace {

constexpr float kTolerance = 1e-4f; ///< Smaller differences are rounding in the transforms.
constexpr float kSmallestSize = 1e-3f;
constexpr float kRollingFriction = 0.02f; ///< Without it, round things would roll on and never sleep.
constexpr float kSleepSpeed = 0.15f;
constexpr float kSleepSpin = 0.6f;

bool IsNear(Vec3 a, Vec3 b) {
    return Math::SqrLength(a - b) < kTolerance * kTolerance;
}

bool IsAlike(const PhysicsShape& a, const PhysicsShape& b) {
    return a.kind == b.kind && std::abs(a.radius - b.radius) < kTolerance && IsNear(a.halfSize, b.halfSize) &&
           IsNear(a.pose.position, b.pose.position) &&
           std::abs(glm::dot(a.pose.rotation, b.pose.rotation)) > 1 - kTolerance / 100;
}

/// False of a shape that has been scaled down to a point or a line, or whose size is not a number.
bool HasExtent(const PhysicsShape& shape) {
    if (shape.kind != PhysicsShape::Kind::Box)
        return shape.radius > kSmallestSize && std::isfinite(shape.radius);
    const Vec3& half = shape.halfSize;
    // A box may be flat along one axis: halves of (5, 0, 5) pass, but (5, 0, 0) is a line and does
    // not. NaN fails the comparison.
    return int(half.x > kSmallestSize) + int(half.y > kSmallestSize) + int(half.z > kSmallestSize) >= 2;
}

std::unique_ptr<btCollisionShape> MakeNative(const PhysicsShape& shape) {
    if (shape.kind == PhysicsShape::Kind::Sphere)
        return std::make_unique<btSphereShape>(shape.radius);
    // Bullet's capsule height runs between the centres of the caps and leaves out the radius.
    if (shape.kind == PhysicsShape::Kind::Capsule)
        return std::make_unique<btCapsuleShape>(shape.radius, 2 * shape.halfSize.y);
    // Gives a flat box, which HasExtent lets through, a little thickness.
    return std::make_unique<btBoxShape>(ToBullet(glm::max(shape.halfSize, kSmallestSize)));
}

btCollisionShape* NoShape() {
    static btEmptyShape empty;
    return &empty;
}

} // namespace

PhysicsBody::PhysicsBody(Object& object, const Ref<Rigidbody>& driver)
    : m_native(0, nullptr, NoShape()), m_world(PhysicsWorld::Get()), m_object(object), m_driver(driver) {
    m_native.setUserPointer(this);
    m_native.setSleepingThresholds(kSleepSpeed, kSleepSpin);
    // Otherwise Bullet would replace the gravity that ApplySettings chose when the body is added
    // to the world.
    m_native.setFlags(BT_DISABLE_WORLD_GRAVITY);
}

PhysicsBody::~PhysicsBody() {
    Leave();
    m_world.Forget(*this);
}

// A single solid is used without a compound, so the part number says nothing and is ignored. With
// several, the children were added in the order of m_solids. A negative part turns into a huge
// index and gives null.
Ref<Collider> PhysicsBody::SolidCollider(int part) const {
    const std::size_t index = m_solidCount == 1 ? 0 : static_cast<std::size_t>(part);
    return index < m_solidCount ? m_solids[index].collider : nullptr;
}

// The point is measured as a sphere of radius 0. A point inside or touching a solid has a gap of 0
// or less and gives no result, as does a body without solids.
std::optional<Vec3> PhysicsBody::ClosestPoint(Vec3 point) const {
    std::optional<ShapeGap> nearest;
    for (std::size_t i = 0; i < m_solidCount; ++i) {
        const ShapeGap gap = PhysicsShape::Sphere(point, 0).GapTo(m_solids[i].shape.PlacedAt(m_pose));
        if (!nearest || gap.distance < nearest->distance)
            nearest = gap;
    }
    return nearest && nearest->distance > 0 ? std::optional(nearest->point) : std::nullopt;
}

void PhysicsBody::Attach(Collider& collider) {
    m_colliders.push_back(&collider);
    Invalidate();
}

void PhysicsBody::Detach(Collider& collider) {
    std::erase(m_colliders, &collider);
    // ReadColliders goes through m_colliders and would no longer come across this one, so it
    // leaves the index here.
    m_world.Colliders().Remove(collider);
    Invalidate();
}

void PhysicsBody::Invalidate() {
    // Show moves the object itself, and that must not count as a change from outside.
    if (m_showing)
        return;
    m_stale = true;
    m_world.Queue(*this);
}

void PhysicsBody::InvalidateSettings() {
    m_settingsStale = true;
    Invalidate();
}

// Stops the body and makes the next ReadPose take the object's pose whole, even where it has not
// changed.
void PhysicsBody::Reset() {
    Halt();
    m_native.activate();
    m_restart = true;
    InvalidateSettings();
}

void PhysicsBody::Halt() {
    m_native.setLinearVelocity({0, 0, 0});
    m_native.setAngularVelocity({0, 0, 0});
}

void PhysicsBody::Sync() {
    // Clearing the flag first makes a second call without a new change do nothing.
    if (!std::exchange(m_stale, false))
        return;
    if (!m_object)
        return Leave();

    const bool dynamic = m_driver && m_driver->IsDynamic();
    // A body that is not simulated, or was not until now, has no pose of its own to keep, so it
    // takes the object's.
    m_restart |= !dynamic || !m_dynamic;
    // Comes before ReadColliders, which places the colliders at m_pose.
    const bool moved = ReadPose();
    // Kept for comparison, as ReadColliders may replace m_layer.
    const int layer = m_layer;
    const bool reshaped = ReadColliders();
    // A dynamic body moves even without a solid collider; a fixed one without any would have no
    // effect.
    const bool belongs = dynamic || m_solidCount > 0;

    // Bullet takes no change of shape, filter or mass while a body is in its world.
    if (reshaped || layer != m_layer || dynamic != m_dynamic || !belongs)
        Leave();
    // Set after Leave, which clears it, and before ApplySettings, which reads it.
    m_dynamic = dynamic;
    if (!belongs)
        return;
    if (reshaped)
        BuildShape();
    // The exchange stands first so that the flag is cleared even when the body is out of the
    // world. Each entry applies the settings again, since inertia depends on the shape.
    if (std::exchange(m_settingsStale, false) || !m_inWorld)
        ApplySettings();

    m_native.setCenterOfMassTransform(ToBullet(m_pose * m_massFrame));
    if (!m_inWorld)
        return Enter();
    if (moved && dynamic)
        m_native.activate();
    if (!m_native.isActive())
        m_world.Native().updateSingleAabb(&m_native);
}

// Compares the object with what was last shown, not with m_pose. If the simulation is at 2 and the
// object shows a blend at 1.5, an object still at 1.5 has not moved and m_pose stays 2; one put at
// 5 sets all three poses to 5. Position and rotation are taken separately, so turning an object
// does not pull its position back to the blend.
bool PhysicsBody::ReadPose() {
    const RigidPose seen = PoseOf(*m_object);
    // Leaves the last good pose in place, and m_restart set for the next try.
    if (!Math::IsFinite(seen.position))
        return false;
    const bool moved = m_restart || !IsNear(seen.position, m_shown.position);
    if (moved)
        m_pose.position = m_previous.position = m_shown.position = seen.position;
    if (m_restart || seen.rotation != m_shown.rotation)
        m_pose.rotation = m_previous.rotation = m_shown.rotation = seen.rotation;
    m_restart = false;
    return moved;
}

bool PhysicsBody::ReadColliders() {
    ColliderIndex& index = m_world.Colliders();
    const bool detects = !m_driver || m_driver->m_detectCollisions;
    bool reshaped = false;
    // The slots keep their old shapes, against which the new ones are compared below.
    m_solidCount = 0;
    for (Collider* collider : m_colliders) {
        PhysicsShape shape = collider->ShapeOnObject();
        // Another object's transform goes with what is shown, so its offset is taken from m_shown;
        // m_pose may be ahead of it.
        if (!IsOn(collider->Owner()))
            shape = shape.PlacedAt(m_shown.Inverse() * PoseOf(collider->Owner()));
        collider->m_onBody = shape;

        if (!detects)
            collider->m_serial = 0;
        if (!detects || !HasExtent(shape)) {
            index.Remove(*collider);
            continue;
        }
        index.Put(*collider, shape.PlacedAt(m_pose));
        // Triggers are in the index for queries, but take no part in Bullet's shape.
        if (collider->IsTrigger())
            continue;

        // The first solid decides the layer of the whole body.
        if (m_solidCount == 0)
            m_layer = collider->Layer();
        if (m_solidCount == m_solids.size())
            m_solids.emplace_back();
        Solid& solid = m_solids[m_solidCount++];
        solid.collider = collider;
        // The slot changes only past the tolerance, so small differences add up against the stored
        // shape instead of slipping by one at a time.
        if (!IsAlike(solid.shape, shape)) {
            solid.shape = shape;
            reshaped = true;
        }
    }
    // Out of the world a body needs no shape, and it keeps the old one for its return.
    const bool needsShape = m_solidCount > 0 || (m_driver && m_driver->IsDynamic());
    // The count shows a solid that has gone while the remaining ones kept their shapes.
    return reshaped || (needsShape && m_solidCount != m_builtCount);
}

// The body must be out of the world, since clearing m_shapes destroys the shape that the native
// body points to until the last line.
void PhysicsBody::BuildShape() {
    const std::span solids(m_solids.data(), m_solidCount);
    m_builtCount = m_solidCount;
    m_shapes.clear();
    for (const Solid& solid : solids)
        m_shapes.push_back(MakeNative(solid.shape));

    // A single solid needs no compound: its pose, rotation included, becomes the mass frame.
    m_massFrame = solids.size() == 1 ? solids[0].shape.pose : RigidPose{};
    // The centre of mass is the plain average of the solids' positions, whatever their sizes.
    // Solids at x = 0 and x = 4 put it at 2, and become children at -2 and 2.
    if (solids.size() > 1) {
        for (const Solid& solid : solids)
            m_massFrame.position += solid.shape.pose.position / float(solids.size());
        auto compound = std::make_unique<btCompoundShape>(false);
        for (std::size_t i = 0; i < solids.size(); ++i)
            compound->addChildShape(ToBullet(m_massFrame.Inverse() * solids[i].shape.pose), m_shapes[i].get());
        // Goes in last, because the body uses the last shape. The compound does not own its
        // children, so they stay in m_shapes beside it.
        m_shapes.push_back(std::move(compound));
    }
    m_native.setCollisionShape(m_shapes.empty() ? NoShape() : m_shapes.back().get());
}

void PhysicsBody::ApplySettings() {
    if (!m_dynamic) {
        // Bullet multiplies the values of two surfaces, so with these the moving body's own hold.
        m_native.setMassProps(0, {0, 0, 0});
        m_native.setFriction(1);
        m_native.setRestitution(1);
        m_native.setRollingFriction(0);
        m_native.setSpinningFriction(0);
        return;
    }
    const Rigidbody& driver = *m_driver;
    const bool turns = driver.m_lock == BodyLock::None;
    // Without solids the inertia about each axis equals the mass. Bullet takes 0 as infinite, so a
    // locked body cannot be turned.
    btVector3 inertia = ToBullet(Vec3(turns ? driver.m_mass : 0));
    if (turns && m_solidCount > 0)
        m_native.getCollisionShape()->calculateLocalInertia(driver.m_mass, inertia);
    m_native.setMassProps(driver.m_mass, inertia);
    m_native.setLinearFactor(ToBullet(FreeAxes(driver.m_lock)));
    m_native.setAngularFactor(turns ? 1 : 0);
    // The factors act on later pushes, so speed already gained along a locked axis has to be
    // removed here.
    m_native.setLinearVelocity(m_native.getLinearVelocity() * m_native.getLinearFactor());
    m_native.setAngularVelocity(m_native.getAngularVelocity() * m_native.getAngularFactor());
    m_native.setGravity(m_world.Native().getGravity() * (driver.m_useGravity ? driver.m_gravityScale : 0));
    // Bullet keeps (1 - damping) of the speed per second, so this gives exponential decay: a drag
    // of 1 leaves about 37 percent after one second.
    m_native.setDamping(1 - std::exp(-driver.m_drag), 1 - std::exp(-driver.m_angularDrag));
    m_native.setFriction(driver.m_friction);
    m_native.setRestitution(driver.m_bounciness);
    const bool rolls = turns && m_solidCount > 0 && m_solids[0].shape.kind != PhysicsShape::Kind::Box;
    m_native.setRollingFriction(rolls ? kRollingFriction : 0);
    m_native.setSpinningFriction(rolls ? kRollingFriction : 0);

    // Bullet sweeps a body that moves further than this in a step, and 0 turns that off. A box
    // with radius 0 and halves of (0.5, 0.2, 1) gets a threshold of 0.2 and a swept sphere of 0.1.
    float core = 0;
    if (driver.m_continuous && m_solidCount > 0) {
        const PhysicsShape& shape = m_solids[0].shape;
        core = shape.radius + std::min({shape.halfSize.x, shape.halfSize.y, shape.halfSize.z});
    }
    m_native.setCcdMotionThreshold(core);
    m_native.setCcdSweptSphereRadius(core / 2);
}

void PhysicsBody::Enter() {
    m_inWorld = true;
    // Tells joints that their constraint has to be made anew.
    ++m_revision;
    m_native.activate();
    // Without solids m_layer may be left from earlier, so the body is given no partners.
    const LayerMask partners = m_solidCount > 0 ? Layers::CollidingWith(m_layer) : LayerMask();
    m_world.Add(*this, LayerMask::Of(m_layer), partners);
}

void PhysicsBody::Leave() {
    if (!std::exchange(m_inWorld, false))
        return;
    ++m_revision;
    m_world.Remove(*this);
    // Makes a body that comes back later start from its object's pose. When Sync takes it out just
    // to rebuild it, the flag is set again at once and the simulated pose holds.
    m_dynamic = false;
}

void PhysicsBody::AfterStep() {
    m_previous = m_pose;
    if (!m_native.isActive()) {
        // Interpolation left it short of where it came to rest.
        if (std::exchange(m_moving, false))
            Show(m_pose);
        return;
    }
    m_moving = true;

    const btTransform& transform = m_native.getWorldTransform();
    if (m_driver->m_lock == BodyLock::None) {
        // Undoes the m_pose * m_massFrame that Sync gave to Bullet, rotation first because the
        // position needs it. With the centre of mass 1 above the origin of an upright object, a
        // centre at y = 3 puts the object at 2.
        const btQuaternion q = transform.getRotation();
        m_pose.rotation = Quat(q.w(), q.x(), q.y(), q.z()) * glm::conjugate(m_massFrame.rotation);
        const Vec3 spin = FromBullet(m_native.getAngularVelocity());
        m_native.setAngularVelocity(ToBullet(Math::ClampLength(spin, m_driver->m_maxAngularVelocity)));
    }
    m_pose.position = FromBullet(transform.getOrigin()) - m_pose.rotation * m_massFrame.position;
    for (Collider* collider : m_colliders)
        m_world.Colliders().Move(*collider, collider->m_onBody.PlacedAt(m_pose));
    Show(m_pose);
}

// A blend of 0 shows the step before and 1 the latest: between x = 1 and x = 3, 0.25 gives 1.5.
// The collider index and m_pose are left alone, so queries do not see the blend.
void PhysicsBody::Interpolate(float blend) {
    if (!m_moving || !m_driver->m_interpolate)
        return;
    const bool turns = m_driver->m_lock == BodyLock::None;
    Show({glm::mix(m_previous.position, m_pose.position, blend),
          turns ? Math::Lerp(m_previous.rotation, m_pose.rotation, blend) : m_pose.rotation});
}

// m_shown is read back from the object, not copied from the pose, because ReadPose compares
// rotations exactly and would take rounding for a change. Under a lock the object's rotation is
// left as it is.
void PhysicsBody::Show(const RigidPose& pose) {
    Object& object = *m_object;
    m_showing = true;
    if (m_driver->m_lock == BodyLock::None)
        object.SetPositionAndRotation(pose.position, pose.rotation);
    else
        object.SetPosition(pose.position);
    m_showing = false;

    // A transform reports a change only if it has been read since the last one.
    m_shown = PoseOf(object);
    // Colliders may sit on other objects, whose transforms have to be read as well.
    for (const Collider* collider : m_colliders)
        collider->Owner().WorldMatrix();
}
