#include "combat/weapons/weapon_base.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/canvas/text.h"
#include "screens/shop/daily_deals.h"
#include "screens/shop/shop_test.h"
#include "world/worlds/world_manager.h"

#include <fmt/ranges.h>
#include <set>

namespace {

using testing::ElementsAre;
using Ids = std::set<std::string>;

constexpr const char* kShop = "IAPShopScreen";

class DailyDeals : public ShopTest {
protected:
    void Stock(const std::vector<std::string>& deals, std::string_view others = "") {
        WriteAsset("settings/daily_deals.json",
                   fmt::format(R"({{"$type": "DailyDealsList", {} "Deals": {{{}}}}})", others, fmt::join(deals, ",")));
        Boot();
    }
    static std::string CoinPack(std::string_view id, float discount = 0) {
        return fmt::format(R"("{}": {{"m_dealType": "SOFT_CURRENCY", "m_translationKey": "ui_shop_deal_coins",
                           "m_quantity": 200, "m_customPrice": 20, "m_discount": {}}})",
                           id, discount);
    }
    static std::string Weapon(std::string_view type) {
        return fmt::format(R"("{0}": {{"m_dealType": "WEAPON", "m_weaponType": "{0}", "m_discount": 0.3}})", type);
    }

    Ids OpenShop() {
        Open(kShop);
        Ids ids;
        for (const auto& record : Save().ActiveDailyDeals)
            ids.insert(record->Id);
        return ids;
    }
    static WeaponManager& Weapons() { return *Shortcuts::Get<WeaponManager>(); }
    static Ref<Object> Tile(const std::string& id) { return Part(kShop, "Deal_" + id); }
};

TEST_F(DailyDeals, ADayAvoidsYesterdaysDealsUnlessThereAreTooFew) {
    Stock({CoinPack("a"), CoinPack("b"), CoinPack("c"), CoinPack("d"), CoinPack("e")});
    const Ids first = OpenShop();
    EXPECT_EQ(first.size(), 3u);
    EXPECT_EQ(OpenShop(), first);

    Calendar::Advance(TimeSpan::FromDays(1));
    Ids both = OpenShop();
    EXPECT_EQ(both.size(), 3u);
    both.insert(first.begin(), first.end());
    EXPECT_EQ(both.size(), 5u);
    EXPECT_EQ(Part(kShop, "Deals")->Children().size(), 3u);
}

TEST_F(DailyDeals, TheCountdownIsNeverNegativeAndAnEmptyListDrawsNothing) {
    Stock({});
    const auto countdown = [] { return Part(kShop, "Countdown")->GetComponentInChildren<Text>()->GetText(); };
    Calendar::Advance(DateTime::Now().Date().AddDays(2).AddSeconds(-3.5) - DateTime::Now());
    UIViewManager::ShowView(kShop);
    EXPECT_EQ(countdown(), "00:00:03");
    for (int frame = 0; frame < 300; ++frame) {
        RunFrames();
        ASSERT_THAT(countdown(), testing::Not(testing::HasSubstr("-")));
    }
    EXPECT_THAT(countdown(), testing::StartsWith("23:59:5"));
    EXPECT_TRUE(Save().ActiveDailyDeals.empty());
}

TEST_F(DailyDeals, AWeaponIsOfferedWhileFoundAndLockedAndClosesWhenGotElsewhere) {
    Stock({Weapon("UZI"), Weapon("KATANA"), Weapon("SHOTGUN")});
    Weapons().DiscoverWeapon(WeaponType::UZI);
    Weapons().DiscoverWeapon(WeaponType::SHOTGUN);
    Weapons().UnlockWeapon(WeaponType::SHOTGUN);
    EXPECT_EQ(OpenShop(), Ids{"UZI"});
    const int usual = Weapons().GetWeaponTemplate(WeaponType::UZI)->GetUnlockCost();
    EXPECT_TRUE(Shows(std::to_string(usual * 7 / 10)) && Shows("-30%"));

    Weapons().UnlockWeapon(WeaponType::UZI);
    OpenShop();
    SetGems(1000);
    Tap("Deal_UZI");
    EXPECT_TRUE(Shows("SOLD"));
    EXPECT_EQ(Gems(), 1000);
}

TEST_F(DailyDeals, APackIsRefusedInRedUntilItCanBePaidAndThenPaysOnceByTheWorldsRate) {
    Stock({CoinPack("plain"), CoinPack("cheap", 0.125f)});
    Shortcuts::Get<WorldManager>()->CurrentWorldDefinition()->CoinMultiplier = 1.5f;
    SetGems(19);
    OpenShop();
    EXPECT_TRUE(Shows("300 COINS") && Shows("-12%"));
    EXPECT_FALSE(Tile("plain")->FindDescendant("Discount")->IsActive());
    const Ref<Text> price = Tile("plain")->FindDescendant("Gems")->GetComponent<Text>();
    EXPECT_NE(price->GetColor(), Color::White());

    ResourceEvents events;
    const float coins = Coins();
    TapAndWait("Deal_plain");
    SetGems(50);
    EXPECT_EQ(price->GetColor(), Color::White());
    Tap("Deal_plain");
    AwaitFlyIn();
    TapAndWait("Deal_plain");
    EXPECT_EQ(Gems(), 30);
    EXPECT_EQ(Coins(), coins + 300);
    EXPECT_THAT(events.Take(), ElementsAre("Source soft_currency 200 purchase dailyDealCoinPack",
                                           "Sink hard_currency 20 purchase dailyDeal"));
}

TEST_F(DailyDeals, AWeaponWithoutADealOfItsOwnIsDealtAtTheUsualDiscount) {
    Stock({Weapon("UZI")}, R"("WeaponDiscount": 0.5,)");
    for (const WeaponType type : {WeaponType::UZI, WeaponType::KATANA, WeaponType::DYNAMITE})
        Weapons().DiscoverWeapon(type);
    EXPECT_EQ(OpenShop(), (Ids{"UZI", "katana"}));
    EXPECT_TRUE(Shows("-30%") && Shows("-50%"));
}

TEST_F(DailyDeals, EveryPacksDiscountIsTrue) {
    constexpr float kCoinsForAGem = 10;
    int packs = 0;
    for (const auto& [id, deal] : Shortcuts::Get<DailyDealsList>()->Deals) {
        if (deal->DealType() == DailyDealType::WEAPON)
            continue;
        ++packs;
        EXPECT_NEAR(deal->GetPrice(), deal->Quantity() / kCoinsForAGem * (1 - deal->GetDiscount()), 0.5) << id;
    }
    EXPECT_GE(packs, 6);
}

} // namespace
