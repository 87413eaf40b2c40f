#pragma once

#include "engine/math/math.h"

/// Anything that shows a health bar in the world. An implementer also derives from `Referable`.
class IHealthEntity {
public:
    virtual ~IHealthEntity() = default;

    /// From 0 to 1.
    virtual float GetHealthPercent() const = 0;
    virtual Vec3 GetHealthBarPosition() const = 0;
    /// How many ticks the bar is divided into.
    virtual int GetHealthSegmentToDisplay() const = 0;
};
