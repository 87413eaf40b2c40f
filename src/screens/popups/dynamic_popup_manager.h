#pragma once

#include "engine/scene/component.h"

/// Decides what follows the scheduled popup after a won level. The last resort is the coin multiplier gauge.
class DynamicPopupManager : public Component {
public:
    void CheckDynamicPopupAvailable();
    /// Offers the gauge, which knows whether it is due.
    void ShowEndOfLevelScreen();

private:
    void OnCreate() override;
};
