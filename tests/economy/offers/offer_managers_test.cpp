#include "economy/offers/adaptive_iap_manager.h"
#include "economy/offers/adaptive_rv_manager.h"
#include "economy/rewards/free_use_rewards.h"
#include "screens/shop/shop_test.h"
#include "services/live_ops/user_wise_manager.h"

namespace {

using enum UserWiseEventType;

class OfferManagers : public ShopTest {
protected:
    static UserWiseManager& Events() { return *Shortcuts::Get<UserWiseManager>(); }
};

TEST_F(OfferManagers, AVideoOfferWaitsOnlyWithRewards) {
    AdaptiveRVManager& offers = *Shortcuts::Get<AdaptiveRVManager>();
    Events().MarkEventLoaded(RvVsRV);
    EXPECT_FALSE(offers.CheckForAdaptiveRv());
    offers.PopupRewards = {std::make_shared<RewardP2Bot>(), std::make_shared<RewardP2Bot>()};
    EXPECT_TRUE(offers.CheckForAdaptiveRv());
}

TEST_F(OfferManagers, ATimedOfferIsDueOnlyIfItsOwnKindIsLoadedAndSwitchedOn) {
    const AdaptiveIAPManager& offers = *Shortcuts::Get<AdaptiveIAPManager>();
    Set(Parameters().UserwiseDisplayIAPPopup, true);
    Set(Parameters().UserwiseDisplayIAPVSRVPopup, false);
    Events().MarkEventLoaded(AdaptiveIAP);
    Events().MarkEventLoaded(AdaptiveIAPvsRV);
    Save().IAPUserWiseData = std::make_shared<AdaptiveIAPUserWiseData>();
    Save().IAPUserWiseData->UserWiseEventType = AdaptiveIAPvsRV;
    Save().IAPUserWiseData->PopupEndTime = DateTime::Now().AddDays(1);
    EXPECT_FALSE(offers.CheckForAdaptiveIAP());
    Set(Parameters().UserwiseDisplayIAPVSRVPopup, true);
    EXPECT_TRUE(offers.CheckForAdaptiveIAP());
    Events().ConsumeEvent(AdaptiveIAPvsRV);
    EXPECT_FALSE(offers.CheckForAdaptiveIAP());
}

TEST_F(OfferManagers, EveryFallCountsAlsoWhenARevivalFollows) {
    StartLevel(1);
    for (const EGameState state : {GAMEOVER, INGAME, GAMEOVER, LOBBY})
        Enter(state);
    EXPECT_EQ(Save().LevelFailTimes, 2);
}

} // namespace
