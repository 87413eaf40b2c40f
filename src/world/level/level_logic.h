#pragma once

#include "engine/scene/component.h"

/// Runs a level from its start to victory or defeat.
// TODO: the level flow; nothing creates or registers this yet.
class LevelLogic : public Component {
public:
    bool IsInAlternateMode() const { return false; }
};
