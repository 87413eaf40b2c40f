#pragma once

#include "core/shortcuts.h"
#include "engine/scene/component.h"

/// The floating bubble that offers a reward for a video.
// TODO: there is no bubble yet, and nothing creates or registers this.
class BubbleRV : public Component {
public:
    enum class RewardType { SOFT_CURRENCY, HARD_CURRENCY, TANK, LIFE };

    /// What a place that takes coins asks for as the player steps in.
    static void OfferCoins() {
        if (const Ref<BubbleRV> bubble = Shortcuts::Get<BubbleRV>())
            bubble->TryShow(RewardType::SOFT_CURRENCY, -1, false);
    }

    /// Not to those who have the tank's button.
    static void OfferTank(bool /*forceShow*/) {}

    /// With an `overrideAmount` of -1, the bubble works out its own.
    void TryShow(RewardType /*rewardType*/, int /*overrideAmount*/, bool /*forceShow*/) {}
    void ForceShowSpecialBubble() {}
    void Hide() {}
};
