#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// The streak's bar on the victory screen.
// TODO: there is no win streak yet, so the victory view has no bar.
class WinStreakUI : public UIBehaviour {
public:
    void Setup() {}
    void PlayPopupAnimation() {}
};

/// The broken streak on the game-over screen.
// TODO: there is no win streak yet, so the game-over view has none of these.
class StreakBreakUI : public UIBehaviour {
public:
    void Setup() {}
};
