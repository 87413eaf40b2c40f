#pragma once

#include "engine/scene/component.h"

class BonusLevel;

/// Runs the bonus arena.
// TODO: there is no arena yet.
class BonusLevelManager : public Component {
public:
    Event<const Ref<BonusLevel>&> OnBonusLevelLoaded;
    Event<> OnBonusLevelExit;

    int WaveCount() const { return 0; }
    void OnZombieKilled() {}
    void AddCoins(int /*amount*/) {}
    void AddGems(int /*amount*/) {}
    void OnPlayerDeath() {}

private:
    void OnCreate() override;
};
