/*
 * Tests the wallet, item stacks and shop with one potion that costs 10 coins and stacks to 5. The
 * shop takes money from the inventory and either stores the item there or uses it on the spot, so
 * balance, stack and drunk count are checked together. Refusals must leave all three as they were.
 */
#include "core/items/inventory.h"

#include "core/items/shop.h"
#include "engine/assets/fields.h"
#include "support/game_test.h"

using testing::ElementsAre;
using enum GShop::EPurchaseResult;

namespace {

struct TestPotion : GItem {
    // Reports success and keeps a count, so a test can tell potions that were used from those
    // merely taken away.
    bool Use(int quantity) override {
        drunk += quantity;
        return true;
    }

    int drunk = 0;
};
// Lets the JSON below name this class as its type.
REGISTER_ASSET(TestPotion);

class InventoryTest : public GameTest {
protected:
    InventoryTest() {
        WriteAsset("items/potion.json", R"({"$type": "TestPotion", "Name": "Potion", "MaxQuantity": 5,
            "Consumable": true, "Worth": [{"Currency": "coins", "Amount": 10}]})");
    }

    static GInventory& Inventory() { return Shortcuts::Inventory(); }
    static Ref<GCurrency> Coins() { return Shortcuts::MainCurrency(); }
    static Ref<TestPotion> Potion() { return Assets::Load<TestPotion>("potion"); }

    static GShop::EPurchaseResult Buy(int quantity) {
        std::vector<GShop::EPurchaseResult> results;
        GShop::PurchaseItem(Potion(), [&](GShop::EPurchaseResult result) { results.push_back(result); }, quantity);
        // The callback must come exactly once, before PurchaseItem returns. This check does not
        // stop the test, so at() then throws if there was no result at all.
        EXPECT_EQ(results.size(), 1u);
        return results.at(0);
    }
};

TEST_F(InventoryTest, ListenersFollowTheBalanceWhichStopsAtZero) {
    std::string heard;
    Inventory().OnGlobalWalletUpdated.Add([&] { heard += "any "; });
    const GInventory::WalletEvent::Listener onCoins = [&](const Ref<GCurrency>&, float now, float old) {
        heard += fmt::format("{}>{} ", old, now);
    };
    Inventory().RegisterOnMoneyChange(Coins(), onCoins);

    // Even a price of 0 is refused while the wallet has no coins entry.
    EXPECT_FALSE(Inventory().CanAfford({Coins(), 0}));
    Inventory().AddMoney(Coins(), 30);
    EXPECT_TRUE(Inventory().CanAfford({Coins(), 30}));
    Inventory().AddMoney(Shortcuts::HardCurrency(), 1);
    // Taking 50 from 30 stops at 0, and the listener hears 30>0.
    Inventory().RemoveMoney(Coins(), 50);
    Inventory().UnregisterOnMoneyChange(Coins(), onCoins);
    // Adding 0 still raises the global event, but the coin listener has been unregistered and
    // stays silent.
    Inventory().AddMoney(Coins(), 0);
    EXPECT_EQ(heard, "0>30 any any 30>0 any any ");
}

TEST_F(InventoryTest, BadAmountsChangeNothing) {
    Inventory().RemoveMoney(Coins(), 1);
    EXPECT_THAT(TakeWarnings(), ElementsAre("Trying to remove currency coins but it is not in wallet!"));
    Inventory().AddMoney(Coins(), 30);
    // Three bad additions and three bad removals make the six warnings. Zero is among the bad
    // amounts only for removal.
    for (const float amount : {-1.0f, std::nanf(""), Math::kInfinity})
        Inventory().AddMoney(Coins(), amount);
    for (const float amount : {0.0f, -1.0f, std::nanf("")})
        Inventory().RemoveMoney(Coins(), amount);
    EXPECT_EQ(Inventory().GetMoney(Coins()), 30);
    EXPECT_EQ(TakeWarnings().size(), 6u);
    EXPECT_FALSE(Inventory().CanAfford({Coins(), std::nanf("")}));
}

TEST_F(InventoryTest, StacksAreCappedSavedAndUsedUp) {
    Inventory().AddItem(Potion(), 4);
    // 4 + 3 exceeds 5, so the plain call is refused; with the extra true it succeeds and fills the
    // stack to 5. Using 2 after the restart leaves 3.
    EXPECT_EQ(Inventory().AddItem(Potion(), 3), GInventory::EAddItemResult::CANT_STORE);
    EXPECT_EQ(Inventory().AddItem(Potion(), 3, true), GInventory::EAddItemResult::VALID);
    RestartGame();
    EXPECT_EQ(Inventory().GetItem(Potion()).Item, Potion());
    EXPECT_TRUE(Inventory().UseItem(Potion(), 2));
    EXPECT_EQ(Inventory().GetItemQuantity(Potion()), 3);
    // Asking for more than the 3 left succeeds and empties the stack, so the next use fails.
    EXPECT_TRUE(Inventory().RemoveItem(Potion(), 9));
    EXPECT_FALSE(Inventory().UseItem(Potion()));
    EXPECT_EQ(Potion()->drunk, 2);
}

TEST_F(InventoryTest, TheShopChargesOnlyForWhatItDelivers) {
    Inventory().AddMoney(Coins(), 35);
    // Four cost 40 of 35 coins and are refused; three cost 30 and leave 5.
    EXPECT_EQ(Buy(4), CANT_AFFORD);
    EXPECT_EQ(Buy(3), VALID);
    Inventory().AddMoney(Coins(), 100);
    // 3 + 3 would pass the limit of 5, so nothing is charged and the 105 coins remain.
    EXPECT_EQ(Buy(3), CANT_STORE);
    EXPECT_EQ(Inventory().GetItemQuantity(Potion()), 3);
    EXPECT_EQ(Inventory().GetMoney(Coins()), 105);

    // Changes the loaded asset itself, which the shop then sees. Ten cost 100 of 105 coins and all
    // are drunk, so the stored 3 do not change.
    Potion()->AutoUse = true;
    EXPECT_EQ(Buy(10), VALID) << "What is drunk on the spot needs no room";
    EXPECT_EQ(Potion()->drunk, 10);
    EXPECT_EQ(Inventory().GetItemQuantity(Potion()), 3);
    EXPECT_EQ(Inventory().GetMoney(Coins()), 5);

    EXPECT_EQ(GShop::CanPurchase(Potion(), Shortcuts::HardCurrency()), CANT_AFFORD) << "It has no price in gems";
    // A negative quantity, a NaN price and an empty price list are all refused, so none of them
    // yields a free item or adds coins.
    EXPECT_EQ(Buy(-1), CANT_AFFORD);
    Potion()->Worth[0].Amount = std::nanf("");
    EXPECT_EQ(Buy(1), CANT_AFFORD);
    Potion()->Worth.clear();
    EXPECT_EQ(Buy(1), CANT_AFFORD);
}

} // namespace
