#include "combat/player/player_controller.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "screens/drone/drone_module_merchant_reward_layout.h"
#include "screens/drone/drone_module_merchant_trigger.h"
#include "screens/resource_events.h"
#include "screens/screen_test.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_reward.h"
#include "world/worlds/world_manager.h"

namespace {

using enum EDroneModuleType;
using testing::ElementsAre;

/// In world two, whose merchant waits for the drone.
class DroneMerchantTest : public ScreenTest {
protected:
    static constexpr std::string_view kView = "BuyDroneModuleScreen";

    DroneMerchantTest() {
        Shortcuts::LevelManager().SetCurrentLevelIndex(10);
        Save().SectionData["Z2-2"].Unlocked = true;
        RestartGame();
        Boot();
        m_merchant = World().GetComponentInChildren<DroneModuleMerchantTrigger>(Inactive::Include);
    }

    static GameSaveData& Save() { return Shortcuts::SaveData(); }
    static WorldManager& Worlds() { return *Shortcuts::Get<WorldManager>(); }
    static Object& World() { return Worlds().CurrentWorldInstance()->Owner(); }
    static int Parts(EDroneModuleType type) { return DroneManager::ModuleData(type).Quantity; }

    static DroneModuleSellableInfo ForCoins(EDroneModuleType type, int quantity = 1, int price = 10) {
        return {type, quantity, price, Shortcuts::MainCurrency()};
    }

    static void SetBalance(const Ref<GCurrency>& currency, float amount) {
        Shortcuts::Inventory().RemoveMoney(currency, Shortcuts::Inventory().GetMoney(currency));
        Shortcuts::Inventory().AddMoney(currency, amount);
    }

    static std::vector<EDroneModuleType> Offered() {
        std::vector<EDroneModuleType> types;
        for (const auto& offer : Save().LastDroneModuleSellableInfos)
            types.push_back(offer->ModuleType);
        return types;
    }

    void Stock(std::vector<DroneModuleSellableInfo> offers) {
        Worlds().CurrentWorldDefinition()->DroneModuleSellables = std::move(offers);
        m_merchant->RefreshSellableModules(true);
    }

    void Visit() {
        Shortcuts::Get<DroneManager>()->UnlockDrone();
        RunSeconds(0.6);
        Player().Teleport(m_merchant->Position());
        ASSERT_TRUE(RunUntil([] { return IsVisible(kView); }, 1));
        RunSeconds(0.5);
    }

    const Object& Counter() const { return m_merchant->RewardLayout()->Owner(); }

    Ref<DroneModuleMerchantTrigger> m_merchant;
};

TEST_F(DroneMerchantTest, HeAppearsWhenTheDroneIsClaimed) {
    StartLevel(10);
    RunSeconds(1);
    Enter(LOBBY);
    RunSeconds(1);
    EXPECT_FALSE(m_merchant->Owner().IsActive());
    Assets::Template("drones/drone_reward")->GetComponent<DroneReward>()->ClaimReward();
    RunSeconds(0.6);
    EXPECT_TRUE(m_merchant->Owner().IsActive());
    EXPECT_EQ(m_merchant->Owner().Find("Stall")->LocalPosition().y, 0) << "It sank for the level.";
    EXPECT_EQ(m_merchant->Owner().LocalScale(), Vec3(1));
    EXPECT_EQ(Counter().GetComponentsInChildren<DroneModuleReward>().size(), 3u);
}

TEST_F(DroneMerchantTest, ANewWorldSellsItsOwnOffersFirstAndTheEarlierOnesLater) {
    Stock({ForCoins(TESLA)});
    const Ref<WorldDefinition> three = Worlds().NextWorldDefinition();
    three->DroneModuleSellables = {ForCoins(SHIELD)};
    Save().SectionData["Z3-3"].Unlocked = true;
    Worlds().SwitchToNewWorld(three);
    RunSeconds(1);
    EXPECT_THAT(Offered(), ElementsAre(SHIELD));

    Calendar::Advance(TimeSpan::FromSeconds(Parameters().DroneModuleSellerRefreshInterval.Value() - 5));
    RunSeconds(1);
    EXPECT_THAT(Offered(), ElementsAre(SHIELD));
    RunSeconds(5);
    EXPECT_THAT(Offered(), ElementsAre(SHIELD, TESLA));
}

TEST_F(DroneMerchantTest, HeOffersEachRarityFirstAndNothingThatIsFull) {
    for (int round = 0; round < 8; ++round) {
        Stock({ForCoins(TESLA), ForCoins(RIFLE), ForCoins(RIFLE), ForCoins(RIFLE), ForCoins(FREEZER)});
        EXPECT_THAT(Offered(), ElementsAre(RIFLE, FREEZER, TESLA));
    }
    DroneManager::ModuleData(TESLA).Level = 3;
    Stock({ForCoins(TESLA), ForCoins(RIFLE), ForCoins(RIFLE), ForCoins(FREEZER)});
    EXPECT_THAT(Offered(), ElementsAre(RIFLE, FREEZER, RIFLE));
}

TEST_F(DroneMerchantTest, NoPartIsSoldForAModuleThatAnotherOfferFillsAndARestartBringsNoNewOffers) {
    const DroneManager& drones = *Shortcuts::Get<DroneManager>();
    DroneManager::ModuleData(TESLA).Level = 2;
    DroneManager::ModuleData(TESLA).Quantity = drones.GetDroneModuleUpgradeCumulatedCost(TESLA) - 6;
    Stock({ForCoins(TESLA, 12), ForCoins(TESLA, 12)});
    SetBalance(Shortcuts::MainCurrency(), 20);
    Visit();
    const Object& shutter = *Counter().Parent()->Find("Shutter");
    EXPECT_EQ(shutter.LocalScale().z, 0);
    Tap("Offer1");
    Tap("Offer2");
    RunSeconds(2);
    EXPECT_EQ(Coins(), 10);
    EXPECT_TRUE(drones.IsDroneModuleMaxLevel(TESLA));
    EXPECT_FALSE(Counter().Child(1)->IsActive());
    EXPECT_EQ(shutter.LocalScale().z, 1) << "All is sold.";

    RestartGame();
    Boot();
    EXPECT_THAT(Offered(), ElementsAre(TESLA, TESLA));
}

TEST_F(DroneMerchantTest, TheModelsAreSpreadEvenlyAndALoneOneLiesInTheMiddle) {
    EXPECT_LT(Counter().Child(0)->LocalPosition().x, 0);
    EXPECT_EQ(Counter().Child(0)->LocalPosition(), -Counter().Child(2)->LocalPosition());
    Stock({ForCoins(SHIELD)});
    ASSERT_EQ(Counter().ChildCount(), 1);
    EXPECT_EQ(Counter().Child(0)->LocalPosition(), Vec3(0));
}

TEST_F(DroneMerchantTest, AnOfferSellsOnceAtItsPriceAndHoldsThePlayerWhileItIsCounted) {
    Worlds().CurrentWorldDefinition()->CoinMultiplier = 2.5f;
    Stock({ForCoins(GRENADE_LAUNCHER, 6, 101), {SHIELD, 2, 7, Shortcuts::HardCurrency()}});
    SetBalance(Shortcuts::MainCurrency(), 251);
    SetBalance(Shortcuts::HardCurrency(), 7);
    Visit();
    ResourceEvents events;
    EXPECT_TRUE(Shows("252")) << "A half goes to the even neighbour";
    Tap("Offer1");
    RunSeconds(0.5);
    EXPECT_EQ(Parts(GRENADE_LAUNCHER), 0);

    SetBalance(Shortcuts::MainCurrency(), 2 * 252);
    Tap("Offer1");
    EXPECT_EQ(Parts(GRENADE_LAUNCHER), 1);
    RunSeconds(1);
    EXPECT_TRUE(Player().PreventMove.HasToken());
    Tap("Offer1");
    Tap("Offer2");
    RunSeconds(1.2);
    EXPECT_FALSE(Player().PreventMove.HasToken());
    EXPECT_EQ(Parts(GRENADE_LAUNCHER), 6);
    EXPECT_EQ(Coins(), 252);
    EXPECT_EQ(Gems(), 0);
    EXPECT_TRUE(Shows("1/15"));
    EXPECT_FALSE(Counter().Child(0)->IsActive());
    EXPECT_FALSE(Worlds().CurrentWorldDefinition()->DroneModuleSellables[0].Sold);
    EXPECT_THAT(events.Take(), testing::IsSupersetOf({"Sink soft_currency 252 droneModulePurchase grenade_launcher",
                                                      "Sink hard_currency 7 droneModulePurchase shield"}));
}

TEST_F(DroneMerchantTest, APriceInGemsFollowsTheBalance) {
    Stock({{SHIELD, 2, 7, Shortcuts::HardCurrency()}});
    SetBalance(Shortcuts::HardCurrency(), 6);
    Visit();
    const auto priceColor = [] {
        const auto labels = Part(kView, "Offer1")->GetComponentsInChildren<Text>();
        return (*std::ranges::find(labels, "7", [](const Ref<Text>& label) { return label->GetText(); }))->GetColor();
    };
    ASSERT_TRUE(Shows("7"));
    const Color tooDear = priceColor();
    SetBalance(Shortcuts::HardCurrency(), 7);
    EXPECT_NE(priceColor(), tooDear);
    SetBalance(Shortcuts::HardCurrency(), 6);
    EXPECT_EQ(priceColor(), tooDear);
}

TEST_F(DroneMerchantTest, AButtonWithoutAnOfferReturnsWhenItsSlotHasOne) {
    const auto panelHeight = [] { return RectTransform::Of(*Part(kView, "Panel")).ScreenRect().Size().y; };
    Stock({});
    Visit();
    EXPECT_TRUE(Shows("No modules for sale!"));
    EXPECT_FALSE(PressablePoint("Offer1"));
    const float heightWithoutOffers = panelHeight();

    Worlds().CurrentWorldDefinition()->DroneModuleSellables = {ForCoins(RIFLE)};
    Calendar::Advance(TimeSpan::FromDays(1));
    RunSeconds(0.5);
    EXPECT_TRUE(PressablePoint("Offer1"));
    EXPECT_FALSE(PressablePoint("Offer2"));
    EXPECT_TRUE(Shows("New offers in 05:59:59"));
    EXPECT_GT(panelHeight(), 2 * heightWithoutOffers);

    Tap("Close");
    Player().Teleport(Vec3(0));
    RunSeconds(1);
    Stock({ForCoins(RIFLE), ForCoins(SHIELD)});
    Visit();
    EXPECT_TRUE(PressablePoint("Offer2"));
}

TEST_F(DroneMerchantTest, ALastMinutePurchasePostponesTheNewOffers) {
    Stock({ForCoins(RIFLE)});
    SetBalance(Shortcuts::MainCurrency(), 10);
    Visit();
    Calendar::Advance(DroneModuleMerchantTrigger::TimeUntilRefresh() - TimeSpan::FromSeconds(5));
    Tap("Offer1");
    EXPECT_NEAR(DroneModuleMerchantTrigger::TimeUntilRefresh().TotalSeconds(), 15, 0.2);
}

TEST_F(DroneMerchantTest, NoPartIsLostWhenThePanelClosesOrTheGameIsLeftInMidCount) {
    Stock({ForCoins(GRENADE_LAUNCHER, 12), ForCoins(FREEZER, 12), ForCoins(TESLA, 12)});
    SetBalance(Shortcuts::MainCurrency(), 30);
    Visit();
    Tap("Offer1");
    Tap("Close");
    RunSeconds(2.5);
    EXPECT_EQ(Parts(GRENADE_LAUNCHER), 12);
    EXPECT_FALSE(Player().PreventMove.HasToken());

    UIViewManager::ShowView(kView);
    RunSeconds(0.5);
    Tap("Offer2");
    Engine::Get().NotifyFocus(false);
    EXPECT_EQ(Parts(FREEZER), 12);
    EXPECT_FALSE(Player().PreventMove.HasToken());
    Engine::Get().NotifyFocus(true);
    RunSeconds(2.5);
    EXPECT_EQ(Parts(FREEZER), 12);

    Tap("Offer3");
    RestartGame();
    EXPECT_EQ(Parts(TESLA), 12);
}

} // namespace
