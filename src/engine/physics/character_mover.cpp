#include "engine/physics/character_mover.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/physics/physics_body.h"
#include "engine/physics/physics_world.h"

REGISTER_COMPONENT(CharacterMover, kPhysicsOrder);

namespace {
constexpr float kGroundSlope = 0.7f; ///< The least upward part of the normal of a surface that can be stood on.
constexpr float kShortestMove = 1e-6f;
constexpr int kMaxSlides = 4;
} // namespace

void CharacterMover::Move(Vec3 motion) {
    if (!IsActiveAndEnabled() || !Math::IsFinite(motion))
        return;
    PhysicsShape capsule = WorldShape();
    const Vec3 start = capsule.pose.position;
    FindObstacles(capsule, glm::length(motion) + capsule.radius);
    StepOutOfScenery(capsule);

    // Walking and falling are kept apart, so that gravity never drags it down a slope.
    Slide(capsule, Math::Flat(motion));
    if (std::abs(motion.y) >= kShortestMove)
        m_grounded = Slide(capsule, {0, motion.y, 0});

    const Vec3 moved = capsule.pose.position - start;
    m_velocity = Time::Delta() > 0 ? moved / Time::Delta() : Vec3(0);
    Owner().SetPosition(Position() + moved);
}

void CharacterMover::FindObstacles(const PhysicsShape& capsule, float reach) {
    PhysicsWorld& world = PhysicsWorld::Get();
    world.Flush();
    const ShapeBounds bounds = capsule.Bounds();
    m_obstacles.clear();
    world.Colliders().ForEachNear({bounds.min - reach, bounds.max + reach}, Layers::CollidingWith(Layer()),
                                  [&](const Collider& other, const PhysicsShape& shape) {
                                      if (!other.IsTrigger() && other.m_carrier != m_carrier)
                                          m_obstacles.push_back({shape, other.m_carrier == nullptr});
                                  });
}

void CharacterMover::StepOutOfScenery(PhysicsShape& capsule) const {
    // Bodies that press into the capsule are the solver's to push out; otherwise a crowd would carry it off.
    for (const Obstacle& obstacle : m_obstacles) {
        if (!obstacle.isScenery)
            continue;
        const ShapeGap gap = capsule.GapTo(obstacle.shape);
        if (gap.distance < 0)
            capsule.pose.position -= gap.normal * gap.distance;
    }
}

bool CharacterMover::Slide(PhysicsShape& capsule, Vec3 motion) const {
    const Vec3 wanted = motion;
    const bool walking = motion.y == 0;
    for (int slide = 0; slide < kMaxSlides && glm::dot(motion, wanted) > 0; ++slide) {
        const float length = glm::length(motion);
        if (length < kShortestMove)
            break;
        const Vec3 direction = motion / length;
        std::optional<ShapeGap> first;
        for (const Obstacle& obstacle : m_obstacles) {
            const auto hit = capsule.Sweep(direction, length, obstacle.shape);
            if (hit && (!first || hit->distance < first->distance))
                first = hit;
        }
        capsule.pose.position += first ? direction * first->distance : motion;
        if (!first)
            break;

        const bool isGround = first->normal.y >= kGroundSlope;
        if (isGround && !walking)
            return true;
        // Anything too steep to stand on is a wall to a walker, however it leans.
        const Vec3 normal = walking && !isGround ? Math::Normalized(Math::Flat(first->normal)) : first->normal;
        motion = direction * (length - first->distance);
        motion -= normal * glm::dot(motion, normal);
    }
    return false;
}
