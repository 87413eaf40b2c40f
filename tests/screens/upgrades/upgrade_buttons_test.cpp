#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "economy/products/product_holdings.h"
#include "economy/upgrades/upgrade_system.h"
#include "screens/screen_test.h"
#include "world/base/barricade.h"
#include "world/base/barricade_manager.h"

namespace {

void SetCoins(float coins) {
    GInventory& inventory = Shortcuts::Inventory();
    inventory.RemoveMoney(Shortcuts::MainCurrency(), inventory.GetMoney(Shortcuts::MainCurrency()));
    inventory.AddMoney(Shortcuts::MainCurrency(), coins);
}

UpgradeSystem& Upgrades() {
    return *Shortcuts::Get<UpgradeSystem>();
}

/// Watches the speed upgrade, whose first level costs 20.
class UpgradeButtons : public ScreenTest {
protected:
    static Ref<Object> SpeedButton() { return Part("UpgradeScreen", "Speed")->FindDescendant("Upgrade"); }
    static int Level() { return Upgrades().GetUpgradeLevel(EUpgradeType::PLAYER_SPEED); }

    /// The names of those of its four panels that show.
    static std::string Face() {
        std::string names;
        for (const Ref<Object>& panel : SpeedButton()->Children())
            names += panel->IsActiveSelf() ? panel->Name() : "";
        return names;
    }
    void Reopen() {
        UIViewManager::HideView("UpgradeScreen", true);
        UIViewManager::ShowView("UpgradeScreen", true);
        // Whichever way it opens, it ignores touches at first.
        RunSeconds(0.5);
    }
    void Press() {
        for (const Canvases::ButtonOnScreen& button : Canvases::Buttons()) {
            if (button.object == SpeedButton())
                Touch(button.point);
        }
        RunSeconds(0.5);
    }
    bool OffersVideoInNextLobby(int levelIndex) {
        StartLevel(levelIndex);
        Enter(LOBBY);
        SetCoins(0);
        Reopen();
        return Face() == "Video";
    }
};

TEST_F(UpgradeButtons, SellWhatCanBeAffordedUpToTheWorldsCap) {
    SetCoins(19);
    Reopen();
    EXPECT_FALSE(Shows("TRAPS"));
    Press();
    EXPECT_EQ(Level(), 0);
    EXPECT_EQ(Coins(), 19);

    SetCoins(20);
    Press();
    EXPECT_EQ(Level(), 1);
    EXPECT_EQ(Coins(), 0);
    EXPECT_TRUE(Shows("LEVEL 2"));

    SetCoins(10000);
    for (int i = 0; i < 8; ++i)
        Press();
    EXPECT_EQ(Level(), Upgrades().GetUpgradeMaxLevel(EUpgradeType::PLAYER_SPEED));
    EXPECT_EQ(Face(), "Max");
}

TEST_F(UpgradeButtons, OfferAVideoInSomeLobbiesFromTheFourthLevelOn) {
    int early = 0;
    int later = 0;
    Reopen();
    for (int lobby = 0; lobby < 100; ++lobby) {
        early += lobby < 20 && OffersVideoInNextLobby(2);
        later += OffersVideoInNextLobby(3);
    }
    EXPECT_EQ(early, 0);
    EXPECT_NEAR(later, 40, 15);

    for (int lobby = 0; lobby < 50 && Face() != "Video"; ++lobby)
        OffersVideoInNextLobby(3);
    RunSeconds(1);
    Press();
    EXPECT_EQ(Level(), 1);
    EXPECT_EQ(Coins(), 0);
    EXPECT_EQ(Face(), "Price");
}

TEST_F(UpgradeButtons, AreBlockedByTheLockAndRecoverWhenItLiftsUnderTheOpenPanel) {
    SetCoins(100);
    Upgrades().isUpgradeLocked = true;
    Reopen();
    EXPECT_EQ(Face(), "Blocked");
    Press();
    EXPECT_EQ(Level(), 0);

    Upgrades().isUpgradeLocked = false;
    Reopen();
    EXPECT_EQ(Face(), "Price");
    Press();
    EXPECT_EQ(Level(), 1);
}

/// Back in the lobby with a broken barricade, and every condition of the button met.
class RepairButton : public ScreenTest {
protected:
    RepairButton() {
        Set(Parameters().BarricadeRepairAuto, false);
        Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
        for (const char* id : {"a", "b", "c", "d"})
            Shortcuts::SaveData().SectionData[id];
        Upgrades().SetUpgradeLevel(EUpgradeType::BARRICADE_HEALTH, 3);
        StartLevel(1);
        Barricades().Barricades.front()->TakeDamage(1000);
        Enter(LOBBY);
        RunSeconds(1);
    }
    static BarricadeManager& Barricades() { return *Shortcuts::Get<BarricadeManager>(); }
    bool ShowsAgain() {
        UIViewManager::HideView("RepairButton", true);
        UIViewManager::ShowView("RepairButton");
        RunFrames(2);
        return IsVisible("RepairButton");
    }
};

TEST_F(RepairButton, RepairsForItsPriceAndThenLeaves) {
    SetCoins(15);
    EXPECT_TRUE(Shows("16"));
    Tap("Repair");
    EXPECT_TRUE(Barricades().BarricadeNeedFix());

    SetCoins(17);
    Tap("Repair");
    EXPECT_FALSE(Barricades().BarricadeNeedFix());
    EXPECT_EQ(Coins(), 1);
    EXPECT_TRUE(RunUntil([] { return !IsVisible("RepairButton"); }, 1));
}

TEST_F(RepairButton, CanCostOneGemInstead) {
    Set(Parameters().RepairUseGems, true);
    SetCoins(0);
    const float gems = Gems();
    Tap("Repair");
    EXPECT_EQ(Gems(), gems - 1);
    EXPECT_TRUE(RunUntil([] { return !IsVisible("RepairButton"); }, 1));
}

TEST_F(RepairButton, IsNotForSubscribersOrSmallBases) {
    EXPECT_TRUE(ShowsAgain());
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, true);
    EXPECT_FALSE(ShowsAgain());
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
    auto& records = Shortcuts::SaveData().SectionData;
    records.erase(std::next(records.begin(), 3), records.end());
    EXPECT_FALSE(ShowsAgain());
}

} // namespace
