#pragma once

/// The lives that losing a level may cost.
// TODO: only what the game-over screen calls is here.
class LifeManager {
public:
    static void ConsumeLife(int /*amount*/) {}
};
