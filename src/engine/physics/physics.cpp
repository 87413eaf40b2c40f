/*
 * Finds the colliders that a ray, a moving shape or a resting shape meets. The functions in
 * Physics describe the question as a PhysicsShape, a ray being a sphere of radius 0, and hand it
 * through Sweep or Overlap to Cast. Cast flushes the world, measures the candidates from the
 * collider index and sorts the nearest to the front, as many as the caller's buffer holds. Its
 * findings sit in one static vector, so queries must run one at a time, and the callers copy the
 * results out at once.
 */
#include "engine/physics/physics.h"

#include "engine/physics/physics_settings.h"
#include "engine/physics/physics_world.h"

namespace {

constexpr float kLongestCast = 10000;

enum class StartOverlap { Report, Skip };

struct Found {
    Collider* collider = nullptr;
    ShapeGap hit;
    float fromCentre = 0; ///< Ranks those that are equally far along the cast.
    // Settles full ties by order of discovery, as partial_sort is not stable.
    std::size_t order = 0;

    // Overlaps all have distance 0, so among them the collider whose pose lies nearest the query's
    // centre comes first.
    auto Rank() const { return std::tuple(hit.distance, fromCentre, order); }
};

/// Every query is a cast, and an overlap is one that goes nowhere. The result lasts until the next query.
std::span<const Found> Cast(const PhysicsShape& shape, Vec3 direction, float length, LayerMask layers,
                            Triggers triggers, StartOverlap start, std::size_t limit) {
    static std::vector<Found> found;
    found.clear();
    direction = Math::Normalized(direction);
    // A negative or NaN length becomes 0 and an infinite one 10000, which keeps the swept bounds
    // finite.
    length = length > 0 ? std::min(length, kLongestCast) : 0;
    if (!Math::IsFinite(shape.pose.position))
        return {};

    PhysicsWorld& world = PhysicsWorld::Get();
    // Changed bodies merely queue themselves, so without this the index could still hold their old
    // shapes.
    world.Flush();
    const ShapeBounds bounds = shape.Bounds().SweptBy(direction * length);
    world.Colliders().ForEachNear(bounds, layers, [&](Collider& collider, const PhysicsShape& other) {
        if (triggers == Triggers::Ignore && collider.IsTrigger())
            return;
        const ShapeGap gap = shape.GapTo(other);
        std::optional<ShapeGap> hit;
        // With Skip, a collider that the shape already overlaps matches neither branch and is left
        // out. A gap wider than the cast is long rules a collider out without a sweep: 3 units
        // cannot be closed by moving 2.
        if (gap.distance <= 0 && start == StartOverlap::Report)
            hit = ShapeGap{0, gap.normal, gap.point};
        else if (gap.distance >= 0 && gap.distance <= length)
            hit = shape.Sweep(direction, length, other);
        if (hit)
            found.push_back(
                {&collider, *hit, Math::SqrLength(other.pose.position - shape.pose.position), found.size()});
    });

    // With 10 found and room for 4, the nearest 4 are put in order and the rest are cut off.
    const auto end = found.begin() + std::ptrdiff_t(std::min(limit, found.size()));
    std::ranges::partial_sort(found, end, {}, &Found::Rank);
    return {found.begin(), end};
}

int Sweep(const PhysicsShape& shape, Vec3 direction, float length, std::span<CastHit> hits, LayerMask layers,
          Triggers triggers, StartOverlap start) {
    const auto found = Cast(shape, direction, length, layers, triggers, start, hits.size());
    std::ranges::transform(found, hits.begin(), [](const Found& one) {
        return CastHit{one.collider, one.hit.point, one.hit.normal, one.hit.distance};
    });
    return static_cast<int>(found.size());
}

int Overlap(const PhysicsShape& shape, std::span<Ref<Collider>> colliders, LayerMask layers, Triggers triggers) {
    // At length 0 a gap of 0 or less is what counts, so touching is overlapping.
    const auto found = Cast(shape, Vec3(0), 0, layers, triggers, StartOverlap::Report, colliders.size());
    std::ranges::transform(found, colliders.begin(), &Found::collider);
    return static_cast<int>(found.size());
}

} // namespace

namespace Physics {

Vec3 Gravity() {
    return PhysicsSettings::Get().gravity;
}

std::optional<CastHit> Linecast(Vec3 from, Vec3 to, LayerMask layers, Triggers triggers) {
    // Cast normalises the direction, so the length has to go along separately.
    return Raycast(from, to - from, glm::distance(from, to), layers, triggers);
}

std::optional<CastHit> Raycast(Vec3 origin, Vec3 direction, float length, LayerMask layers, Triggers triggers) {
    CastHit hit;
    // Room for one hit makes Cast keep the nearest.
    return RaycastAll(origin, direction, length, {&hit, 1}, layers, triggers) > 0 ? std::optional(hit) : std::nullopt;
}

int RaycastAll(Vec3 origin, Vec3 direction, float length, std::span<CastHit> hits, LayerMask layers,
               Triggers triggers) {
    return Sweep(PhysicsShape::Sphere(origin, 0), direction, length, hits, layers, triggers, StartOverlap::Skip);
}

int SphereCast(Vec3 origin, float radius, Vec3 direction, float length, std::span<CastHit> hits, LayerMask layers,
               Triggers triggers) {
    return Sweep(PhysicsShape::Sphere(origin, radius), direction, length, hits, layers, triggers, StartOverlap::Report);
}

int BoxCast(Vec3 centre, Vec3 halfSize, const Quat& rotation, Vec3 direction, float length, std::span<CastHit> hits,
            LayerMask layers, Triggers triggers) {
    return Sweep(PhysicsShape::Box({centre, rotation}, halfSize), direction, length, hits, layers, triggers,
                 StartOverlap::Report);
}

int OverlapSphere(Vec3 centre, float radius, std::span<Ref<Collider>> found, LayerMask layers, Triggers triggers) {
    return Overlap(PhysicsShape::Sphere(centre, radius), found, layers, triggers);
}

int OverlapBox(Vec3 centre, Vec3 halfSize, const Quat& rotation, std::span<Ref<Collider>> found, LayerMask layers,
               Triggers triggers) {
    return Overlap(PhysicsShape::Box({centre, rotation}, halfSize), found, layers, triggers);
}

} // namespace Physics
