#include "economy/products/product_holdings.h"

#include "support/game_test.h"

namespace {

using ProductHoldingsTest = GameTest;

TEST_F(ProductHoldingsTest, ACallbackHearsRealChangesOfItsOwnProductOnly) {
    ProductHoldings& holdings = *Shortcuts::Get<ProductHoldings>();
    std::vector<bool> heard;
    const Delegate<bool> callback(this, [&heard](bool held) { heard.push_back(held); });
    holdings.RegisterCallback(Products::kVipSubscription, callback);

    holdings.SetHeld(Products::kVipSubscription, true);
    holdings.SetHeld(Products::kWeaponPackOne, true);
    holdings.SetHeld(Products::kVipSubscription, false);
    EXPECT_FALSE(holdings.HoldsNoAds());
    holdings.UnregisterCallback(Products::kVipSubscription, callback);
    holdings.SetHeld(Products::kVipSubscription, true);
    EXPECT_TRUE(holdings.HoldsNoAds());
    EXPECT_THAT(heard, testing::ElementsAre(false));
}

} // namespace
