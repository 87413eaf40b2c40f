/*
 * Joins layers 6 and 22 in one mask, which the layer test reads: 6 gives true, 7 gives false.
 */
#pragma once

#include "engine/physics/layers.h"

/// Which physics layers hold zombies.
namespace LayerHelper {

inline constexpr int ZOMBIE_LAYER = 6;
inline constexpr int SPECIAL_ZOMBIE_LAYER = 22;
inline constexpr LayerMask ALL_ZOMBIE = LayerMask::Of(ZOMBIE_LAYER).With(SPECIAL_ZOMBIE_LAYER);

constexpr bool IsZombieLayer(int layer) {
    return ALL_ZOMBIE.Contains(layer);
}

} // namespace LayerHelper
