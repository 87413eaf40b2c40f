#pragma once

#include "engine/assets/described.h"

/// Something that can be granted to the player. Each kind is registered with `REGISTER_TYPE`, so that it can be
/// authored and saved.
// TODO: the reward's kind tag, its display and its claim.
class RewardBase : public Described {};
