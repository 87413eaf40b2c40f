#pragma once

#include <map>
#include <string>

#include "engine/scene/component.h"

/// Turns remote variables into game behaviour, once a run, while the loading screen holds the game scene back: it
/// copies them into the game parameters and fills three tables. A table that has no entry leaves its reader to use its
/// own default.
class GameParameterABApplier : public Component {
public:
    /// Raised once, when everything has been applied.
    static inline Event<> OnPolytrialParsed;

    static void RunOnStart();

    /// By level index: a factor of the level's difficulty.
    static const std::map<int, float>& DifficultyFactor();
    /// By world index: the zombies' health as a formula of [zombie_level].
    static const std::map<int, std::string>& ZombieHealths();
    /// By level index: the level's wave string.
    static const std::map<int, std::string>& ZombieWaves();

private:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnReady() { m_ready = true; }

    bool m_ready = false;
    bool m_isSetup = false;
};
