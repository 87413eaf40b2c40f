#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/layers.h"

#include <optional>
#include <span>

/// What a ray or a moving shape ran into.
struct CastHit {
    Ref<Collider> collider;
    Vec3 point;
    Vec3 normal;
    float distance = 0;
};

/// Whether a query sees trigger colliders.
enum class Triggers { Include, Ignore };

/// Questions about what is where. They see every change at once and do not allocate. Those that take a buffer fill it
/// nearest first, drop what does not fit, and return the count. Directions need not be of unit length.
namespace Physics {

inline constexpr LayerMask kDefaultLayers = LayerMask::All().Without(Layers::kIgnoreRaycast);

Vec3 Gravity();

/// Lines and rays pass out of a collider that they start in without reporting it.
std::optional<CastHit> Linecast(Vec3 from, Vec3 to, LayerMask layers = kDefaultLayers,
                                Triggers triggers = Triggers::Include);
std::optional<CastHit> Raycast(Vec3 origin, Vec3 direction, float length, LayerMask layers = kDefaultLayers,
                               Triggers triggers = Triggers::Include);
int RaycastAll(Vec3 origin, Vec3 direction, float length, std::span<CastHit> hits, LayerMask layers = kDefaultLayers,
               Triggers triggers = Triggers::Include);

/// What a cast shape overlaps at its start is reported at distance 0.
int SphereCast(Vec3 origin, float radius, Vec3 direction, float length, std::span<CastHit> hits,
               LayerMask layers = kDefaultLayers, Triggers triggers = Triggers::Include);
int BoxCast(Vec3 centre, Vec3 halfSize, const Quat& rotation, Vec3 direction, float length, std::span<CastHit> hits,
            LayerMask layers = kDefaultLayers, Triggers triggers = Triggers::Include);

int OverlapSphere(Vec3 centre, float radius, std::span<Ref<Collider>> found, LayerMask layers = kDefaultLayers,
                  Triggers triggers = Triggers::Include);
int OverlapBox(Vec3 centre, Vec3 halfSize, const Quat& rotation, std::span<Ref<Collider>> found,
               LayerMask layers = kDefaultLayers, Triggers triggers = Triggers::Include);

} // namespace Physics
