#pragma once

#include "engine/animation/tween.h"

/// Lobs a projectile from where it is to `target`, nose first, over an apex at the world height `apexHeight`.
Tween FlyCurvedPath(Object& projectile, Vec3 target, float apexHeight, float seconds);
