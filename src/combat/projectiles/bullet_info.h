#pragma once

#include "engine/base/ref.h"

class IZombieKiller;
class Object;

/// All that a weapon tells its projectile. Each kind reads only the fields that concern it.
struct BulletInfo {
    Ref<IZombieKiller> Owner{};
    float Damage = 0;
    int Penetration = 0;    ///< How many zombies a straight bullet hits; 0 means one.
    float StunDuration = 0; ///< Seconds.
    float KnockbackForce = 0;
    int Hits = 0;                 ///< A shuriken's bounces, an arc's generations, a hammer's bolts, or tiny bananas.
    float SpeedFactor = 0;        ///< 0 means 1.
    Ref<Object> SpawnTransform{}; ///< Where an electric arc is drawn from.
};
