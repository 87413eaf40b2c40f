#pragma once

#include "ui_framework/views/ui_behaviour.h"

/// The popup of a live-ops pack.
// TODO: there is no such popup yet.
class AdaptiveIAPPopup : public UIBehaviour {
public:
    /// The ally has become free for good.
    static inline Event<> OnBotPurchased;
};
