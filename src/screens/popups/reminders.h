#pragma once

#include "ui_framework/views/ui_behaviour.h"
#include "ui_framework/views/ui_view_name.h"

class PlayerSkinChestReward;

/// Tells a player who is offline that the game is better online, and gives him three chests in a row.
class NetworkReminder : public UIBehaviour {
public:
    /// What each chest holds of a total. Together they come close to it.
    static std::array<int, 3> Shares(int total);

    void ClaimReward();

private:
    void Describe(Fields& fields) override;

    UIViewName m_smallChestViewName;
    UIViewName m_bigChestViewName;
    Ref<PlayerSkinChestReward> m_skinChestReward;
};

/// Points a player who stays offline to the shop's way of being rid of ads. The shop opens over it.
class PlaneModeReminder : public Component {
public:
    void OpenNoAdsShop();

private:
    void Describe(Fields& fields) override;
};
