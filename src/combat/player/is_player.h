#pragma once

#include "engine/physics/collider.h"
#include "engine/scene/object.h"

/// Whether this is the player himself. His allies share his layer, but not his tag.
inline bool IsPlayer(const Object& object) {
    return object.Tag() == "Player";
}

inline bool IsPlayer(const Collider& collider) {
    return IsPlayer(collider.Owner());
}
