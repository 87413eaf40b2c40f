#pragma once

#include "engine/canvas/sprite.h"
#include "engine/scene/component.h"

/// Shows the live-ops offers of packs.
// TODO: there are no offers yet, only the icons of the rewards that they give.
class AdaptiveIAPManager : public Component {
public:
    Sprite NoAdsRewardTexture;
    Sprite P2BotRewardTexture;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
};
