#pragma once

#include "economy/upgrades/merchant_trigger.h"
#include "engine/base/date_time.h"

class DroneModuleMerchantRewardLayout;
struct DroneModuleSellableInfo;

/// The engineer who sells parts of drone modules. His offers live in the save, and are drawn again every few hours and
/// in every new world. He stays away until the player has the drone.
class DroneModuleMerchantTrigger : public MerchantTrigger {
public:
    /// On the local clock; below 0 when new offers are overdue.
    static TimeSpan TimeUntilRefresh();
    /// What the offer costs in the current world, in its own currency.
    static int PriceOf(const DroneModuleSellableInfo& offer);

    const Ref<DroneModuleMerchantRewardLayout>& RewardLayout() const { return m_rewardLayout; }

    /// A world's first offers are all its own; later ones come from the worlds before it too.
    void RefreshSellableModules(bool isWorldFirstRefresh);
    /// Draws new offers unless the saved ones are fresh and of this world.
    void CheckForModuleRefresh();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;
    void OnPlayerEnter() override;

    void OnDroneUnlocked();
    /// Parts of a module that can no longer rise would be worth nothing, so their offers count as sold.
    void CloseOffersOfFullModules();
    void RefreshScreen() const;

    int m_maxItemsSold = 3;
    Ref<DroneModuleMerchantRewardLayout> m_rewardLayout;
};
