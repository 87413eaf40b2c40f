#pragma once

#include "ui_framework/views/ui_behaviour.h"

class StartButton;

/// Offers the bonus arena in place of the next level.
// TODO: there is no arena yet, so the start button has no view for this offer.
class StartBonusLevelPopup : public UIBehaviour {
public:
    Ref<StartButton> m_startButton;
};
