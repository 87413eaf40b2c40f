#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/views/ui_behaviour.h"

struct AdaptiveIAPUserWiseData;

/// The popup of a live-ops pack.
// TODO: there is no such popup yet.
class AdaptiveIAPPopup : public UIBehaviour {
public:
    /// The ally has become free for good.
    static inline Event<> OnBotPurchased;

    void Show(const AdaptiveIAPUserWiseData& /*offer*/, UserWiseEventType /*eventType*/) {}
};
