#pragma once

#include "core/states/game_state.h"
#include "engine/scene/component.h"

/// Offers a choice of powerups at the start of a level.
// TODO: there are no powerups yet, and nothing creates or registers this manager.
class PowerupsManager : public Component {
public:
    /// Calls back once the player has chosen, or at once when the level offers no choice.
    Routine ProcessPowerups(std::function<void(EGameState)> onComplete, EGameState oldState) {
        onComplete(oldState);
        co_return;
    }
};
