#pragma once

#include "engine/canvas/sprite.h"
#include "engine/scene/component.h"

/// Shows the live-ops offers of rewards for videos.
// TODO: there are no offers yet, only the icons of the rewards that they give.
class AdaptiveRVManager : public Component {
public:
    const Sprite& PowerupRewardTexture() const { return m_powerupRewardTexture; }
    const Sprite& WofRewardTexture() const { return m_wofRewardTexture; }
    const Sprite& ArenaRewardTexture() const { return m_arenaRewardTexture; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Sprite m_powerupRewardTexture;
    Sprite m_wofRewardTexture;
    Sprite m_arenaRewardTexture;
};
