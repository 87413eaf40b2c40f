#pragma once

#include "core/save/game_enums.h"
#include "engine/canvas/sprite.h"
#include "engine/scene/component.h"

class RewardBase;

/// The rewards of one offer.
struct AdaptiveRvConfiguration {
    std::vector<std::shared_ptr<RewardBase>> PopupRewards;
};

/// Keeps the live-ops offer of rewards for a video from its arrival until the popup chain asks for it, and then opens
/// the popup of its form. It also counts the levels that were lost.
class AdaptiveRVManager : public Component {
public:
    /// Of the offer that waits.
    std::vector<std::shared_ptr<RewardBase>> PopupRewards;

    /// Whether an offer waits. Its form is noted for `ShowRvPopupWithDelay`.
    bool CheckForAdaptiveRv();
    /// Uses the offer up when its turn in the lobby comes.
    void ShowRvPopupWithDelay();

    const Sprite& PowerupRewardTexture() const { return m_powerupRewardTexture; }
    const Sprite& WofRewardTexture() const { return m_wofRewardTexture; }
    const Sprite& ArenaRewardTexture() const { return m_arenaRewardTexture; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnGameOver();
    const std::string& ViewName() const;
    void ShowRvPopup();

    std::string m_adaptiveRvViewName;
    std::string m_RvVsRvViewName;
    std::string m_GetOneVsGetAllViewName;
    Sprite m_powerupRewardTexture;
    Sprite m_wofRewardTexture;
    Sprite m_arenaRewardTexture;

    UserWiseEventType m_currentEventType = UserWiseEventType::AdaptiveRV;
};
