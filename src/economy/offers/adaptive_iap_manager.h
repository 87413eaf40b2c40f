#pragma once

#include "core/save/game_enums.h"
#include "engine/canvas/sprite.h"
#include "engine/scene/component.h"

/// Opens the popup of the timed live-ops offer in the save, once for each time that its event loads.
class AdaptiveIAPManager : public Component {
public:
    Sprite NoAdsRewardTexture;
    Sprite P2BotRewardTexture;

    /// Whether the saved offer is of a kind that is loaded and may be displayed.
    bool CheckForAdaptiveIAP() const;
    /// When its turn in the lobby comes.
    void ShowIAPPopupWithDelay();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void ShowIAPPopup();
    void ShowSavedOffer(UserWiseEventType kind);

    std::string m_adaptiveIAPViewName;
    std::string m_adaptiveIAPVSRVViewName;
};
