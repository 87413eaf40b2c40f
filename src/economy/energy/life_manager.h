#pragma once

/// The lives that losing a level may cost.
// TODO: only what the game-over screen and the bubble call is here.
class LifeManager {
public:
    static void AddLife(int /*amount*/) {}
    static void ConsumeLife(int /*amount*/) {}
};
