#pragma once

#include "core/fwd.h"
#include "engine/base/ref.h"
#include "engine/math/math.h"
#include "engine/physics/layers.h"

#include <functional>

class IZombieKiller;
class Object;
class ZombieInfo;

/// The blast of any explosive projectile: full damage to every zombie in a sphere centred on the floor.
struct Explosion {
    /// At the floor below `position`.
    Explosion(Vec3 position, float radius, LayerMask zombieLayers);

    /// Visits the living ones, at most fifty, each in its turn: an earlier one may blow up a later.
    void ForEachZombie(const std::function<void(ZombieInfo&)>& visit) const;
    /// Survivors are drawn toward the centre, which keeps them together for the next blast.
    void HitZombies(const Ref<IZombieKiller>& owner, float damage, float knockbackForce) const;
    void HitZombie(ZombieInfo& zombie, const Ref<IZombieKiller>& owner, float damage, float knockbackForce = 0) const;
    /// Plays a pooled effect, scaled to look `effectRadius` wide.
    void Show(const Ref<Object>& effectTemplate, float effectRadius) const;
    /// As `Show`, at that many times the template's scale.
    void ShowScaled(const Ref<Object>& effectTemplate, float factor) const;
    /// A pulse, and a camera shake that fades with the player's distance.
    void Rumble(const Ref<CameraShakeProfile>& profile) const;

    Vec3 source;
    Vec3 centre;
    float radius;
    LayerMask zombieLayers;
    bool isDynamite = false; ///< Its kills go on the dynamite's record.
};
