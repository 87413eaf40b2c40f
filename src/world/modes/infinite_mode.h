#pragma once

#include "engine/scene/component.h"

class WorldTheme;

/// The tuning of infinite mode.
// TODO: the rest of its fields, and reading it from its game parameter.
class InfiniteModeConfiguration {
public:
    std::string zombieHealthFormula;
    float zombieBaseSpeed = 0;
};

/// The survival run that goes on until the player falls.
// TODO: a run cannot be started yet.
class InfiniteMode : public Component {
public:
    /// Also safe in a scene without this mode.
    static bool IsRunning();

    Event<> OnStartInfiniteMode;
    Event<> OnEndInfiniteMode;

    bool IsInInfiniteMode() const { return m_isInInfiniteMode; }
    void SetIsInInfiniteMode(bool running) { m_isInInfiniteMode = running; }
    const Ref<WorldTheme>& ChosenTheme() const { return m_chosenTheme; }
    void OnPlayerDeath() {}

private:
    void OnCreate() override;

    bool m_isInInfiniteMode = false;
    Ref<WorldTheme> m_chosenTheme;
};
