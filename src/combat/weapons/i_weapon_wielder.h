#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "engine/base/ref.h"
#include "engine/math/math.h"

class Animator;
class Object;

/// Anything that holds a weapon. An implementer also derives from `Referable`, as every component does.
class IWeaponWielder {
public:
    virtual ~IWeaponWielder() = default;

    /// Where beams, streams and blades strike from.
    virtual Vec3 GetPosition() const = 0;
    /// Its forward direction is their aim.
    virtual Quat GetRotation() const = 0;
    /// Melee and thrown weapons drive its upper-body layer. Empty for a wielder without a body.
    virtual Ref<Animator> GetAnimator() const = 0;
    /// What slash effects hang on.
    virtual Ref<Object> GetAnchor() const = 0;
    virtual float GetFireRate() const = 0;
    /// The zombie that it would aim at next, if any.
    virtual ZombiePtr GetNextTarget() const = 0;
};
