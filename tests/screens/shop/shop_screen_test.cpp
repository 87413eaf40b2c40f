#include "economy/weapons/weapon_manager.h"
#include "engine/base/time.h"
#include "engine/canvas/button.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/device.h"
#include "engine/platform/screen.h"
#include "screens/held_interstitials.h"
#include "screens/settings/privacy_widgets.h"
#include "screens/shop/iap_shop_screen.h"
#include "screens/shop/shop_test.h"

namespace {

constexpr const char* kShop = "IAPShopScreen";
constexpr const char* kButton = "OpenShopButtonIAP";

class ShopScreen : public ShopTest {
protected:
    void Win(int levelIndex) {
        StartLevel(levelIndex);
        RunSeconds(0.5f);
        EXPECT_FALSE(IsVisible(kButton));
        Enter(VICTORY);
        RunSeconds(0.5f);
        EXPECT_FALSE(IsVisible(kButton)) << "before the victory is shown";
        Enter(LOBBY);
        RunSeconds(0.5f);
    }
    static float TopOf(std::string_view name) {
        return RectTransform::Of(*Part(kShop, name)).ScreenRect().max.y / static_cast<float>(Screen::Size().y);
    }
};

TEST_F(ShopScreen, ItsButtonComesWithTheFifthLevelAndStaysInEveryLobby) {
    for (const auto& [won, shown] : {std::pair{2, false}, {3, true}, {4, true}, {5, true}}) {
        Win(won);
        EXPECT_EQ(IsVisible(kButton), shown) << "after index " << won;
    }
    StartLevel(6);
    RunSeconds(0.5f);
    Enter(GAMEOVER);
    EXPECT_FALSE(IsVisible(kButton));
    Enter(INGAME);
    RunSeconds(0.5f);
    EXPECT_FALSE(IsVisible(kButton)) << "revived";
}

TEST_F(ShopScreen, ItsButtonComesWithTheFirstDefeatToo) {
    Win(1);
    EXPECT_FALSE(IsVisible(kButton));
    StartLevel(2);
    Enter(GAMEOVER);
    EXPECT_FALSE(IsVisible(kButton));
    Enter(LOBBY);
    RunSeconds(0.5f);
    EXPECT_TRUE(IsVisible(kButton));
    Win(2);
    EXPECT_TRUE(IsVisible(kButton));
}

TEST_F(ShopScreen, TheMarkerComesBackMoreThanNineHoursAfterAVisit) {
    Open(kButton);
    const Ref<Object> marker = Part(kButton, "Badge");
    EXPECT_TRUE(marker->IsActive());
    TapAndWait("OpenShop");
    EXPECT_FALSE(marker->IsActive());
    for (const auto& [hours, marked] : {std::pair{8.9, false}, {0.2, true}, {16, true}}) {
        Calendar::Advance(TimeSpan::FromHours(hours));
        Open(kButton);
        EXPECT_EQ(marker->IsActive(), marked) << hours;
    }
}

TEST_F(ShopScreen, AnOpenerBringsItsSectionToTheTopWhereTheShopStays) {
    const Ref<Object> opener = Spawn(R"json({"ShopOpener": {}, "ShopSectionComponent": {"ShopSection": "NO_ADS"},
                                         "Button": {"onClick": "ShopOpener.OpenShop(.)"}})json");
    opener->GetComponent<Button>()->OnClick();
    EXPECT_NEAR(TopOf("NoAdsSection"), 0.82, 0.02) << "the shop's top flashes up";
    RunSeconds(1);
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_NEAR(TopOf("NoAdsSection"), 0.82, 0.02);
    Open(kShop);
    EXPECT_NEAR(TopOf("NoAdsSection"), 0.82, 0.02);
    Shortcuts::Get<IAPShopScreen>()->OpenShopAtSection(EShopSection::GEMS_PACKS);
    RunSeconds(1);
    EXPECT_NEAR(TopOf("GemsSection"), 0.82, 0.02);
}

TEST_F(ShopScreen, ATileInItsWindowLeadsToThatSkinOrWeaponInTheInventory) {
    Save().FirstInventoryFTUE = true;
    const auto visit = [this](const char* tile) {
        Open(kShop);
        Shortcuts::Get<IAPShopScreen>()->FocusOnTransform(*Part(kShop, "Collections"));
        RunSeconds(0.5f);
        TapAndWait(tile);
        EXPECT_FALSE(IsVisible(kShop));
        EXPECT_TRUE(IsVisible("Inventory"));
    };
    visit("Showcase_NINJA");
    EXPECT_TRUE(Shows("NINJA"));
    EXPECT_TRUE(PressablePoint("UnlockSkin"));

    visit("Showcase_THUNDER_HAMMER");
    EXPECT_TRUE(Shows("THUNDER HAMMER") && Shows("Find it in world 6"));
    Shortcuts::Get<WeaponManager>()->DiscoverWeapon(WeaponType::THUNDER_HAMMER);
    visit("Showcase_THUNDER_HAMMER");
    EXPECT_TRUE(PressablePoint("Unlock"));
}

TEST_F(ShopScreen, TheInventoryOpensOverThePopupBeneathTheShopAndItsOwnOffersOverThat) {
    Save().FirstInventoryFTUE = true;
    SetGems(0);
    Open("CoinsRVPopup");
    Open(kShop);
    Shortcuts::Get<IAPShopScreen>()->FocusOnTransform(*Part(kShop, "Collections"));
    RunSeconds(0.5f);
    TapAndWait("Showcase_NINJA");
    EXPECT_TRUE(IsVisible("CoinsRVPopup"));
    TapAndWait("UnlockSkin");
    EXPECT_TRUE(IsVisible("GemsRVPopup"));
    TapAndWait("Close");
    EXPECT_FALSE(IsVisible("GemsRVPopup"));
    TapAndWait("Close");
    EXPECT_FALSE(IsVisible("Inventory"));
    TapAndWait("Close");
    EXPECT_FALSE(IsVisible("CoinsRVPopup"));
}

TEST_F(ShopScreen, APriceInItsWindowTurnsWhiteOnceThereAreGemsForIt) {
    SetGems(0);
    Open(kShop);
    const Text& price = *Part(kShop, "Showcase_NINJA")->FindDescendant("Gems")->GetComponent<Text>();
    EXPECT_NE(price.GetColor(), Color::White());
    SetGems(500);
    EXPECT_EQ(price.GetColor(), Color::White());
}

TEST_F(ShopScreen, PacksThatAreAllOwnedTakeOneLineUntilItIsOpened) {
    Open(kShop);
    const Ref<Object> vip = Part(kShop, "VipSection");
    EXPECT_FALSE(vip->IsActive());
    Shortcuts::Get<IAPShopScreen>()->FocusOnTransform(*Part(kShop, "Products"));
    RunSeconds(1);
    TapAndWait("Fold");
    EXPECT_TRUE(vip->IsActive());
    RunSeconds(1);
    EXPECT_NEAR(TopOf("Products"), 0.82, 0.02) << "what was opened is in view";
    Open(kShop);
    EXPECT_TRUE(vip->IsActive());
    TapAndWait("Fold");
    EXPECT_FALSE(vip->IsActive());
}

TEST_F(ShopScreen, InterstitialsComeOnlyWhenSwitchedOnPastTheFirstLevelsAndOutsideAFight) {
    HeldInterstitials network;
    AdManager& ads = *Shortcuts::Get<AdManager>();
    ads.SetAdHandler(&network);
    HoldNothing();
    const auto adsOfAVisit = [&](int levelIndex, bool onEnter, bool onExit) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        Set(Parameters().EnableInterstitialOnShopEnter, onEnter);
        Set(Parameters().EnableInterstitialOnShopExit, onExit);
        int count = 0;
        for (const bool show : {true, false}) {
            ads.InterstitialAdsDisabled = false;
            ads.ResetInterstitialTimer(-1000);
            UIViewManager::ChangeViewVisibility(kShop, show, true);
            if (std::exchange(network.shown, 0) > 0) {
                count += show ? 1 : 10;
                network.Close();
            }
            RunFrames(2);
        }
        return count;
    };
    EXPECT_EQ(adsOfAVisit(2, false, false), 0);
    EXPECT_EQ(adsOfAVisit(1, true, true), 0);
    EXPECT_EQ(adsOfAVisit(2, true, false), 1);
    EXPECT_EQ(adsOfAVisit(2, false, true), 10);
    StartLevel(2);
    EXPECT_EQ(adsOfAVisit(2, true, true), 0);
}

TEST_F(ShopScreen, NoButtonGivesAnythingForNothing) {
    Shortcuts::Get<AdManager>()->RewardedAdsDisabled = false;
    Save().LastFirstFreeGemsRVTime = DateTime::Now();
    Save().TotalFreeGemsRV = Parameters().MaxGemsRVBeforeRecharge;
    Save().FixedStarterPack = false;
    for (auto& [type, skin] : Save().PlayerSkinData)
        skin.Unlocked = false;
    for (auto& [type, weapon] : Save().AllWeaponData)
        weapon.Unlocked = false;
    HoldNothing();
    SetGems(0);
    const float coins = Coins();

    int pressed = 0;
    for (const char* view :
         {kShop, "IAPSubsFullscreen", "IAPStarterPackFullscreen", "IAPPremiumPackFullscreen", "IAPProPackFullscreen"}) {
        Open(view);
        for (const Ref<Button>& button : UIViewManager::GetView(view)->Owner().GetComponentsInChildren<Button>()) {
            button->OnClick();
            ++pressed;
        }
    }
    RunSeconds(4);
    EXPECT_GE(pressed, 17);
    EXPECT_EQ(Coins(), coins);
    EXPECT_EQ(Gems(), 0);
    EXPECT_TRUE(std::ranges::none_of(Save().PlayerSkinData, [](const auto& entry) { return entry.second.Unlocked; }));
    EXPECT_TRUE(std::ranges::none_of(Save().AllWeaponData, [](const auto& entry) { return entry.second.Unlocked; }));
}

TEST_F(ShopScreen, TheAdWidgetsFollowInterstitialsAndTheCostOfALevel) {
    const struct {
        bool interstitials, payToPlay, lives;
        const char* text;
    } cases[] = {{true, false, true, "OK"},
                 {true, true, false, "Coins"},
                 {true, true, true, "Gems"},
                 {false, true, false, "SHOP"},
                 {false, false, true, "VIP"}};
    for (const auto& [interstitials, payToPlay, lives, text] : cases) {
        SCOPED_TRACE(text);
        Set(Parameters().EnableInterstitial, interstitials);
        const Ref<Object> root = Spawn(fmt::format(R"({{"template": "ui/label", "NoAdsEnergyLifeTextChanger": {{
            "m_noAdsKey": "ui_ok", "m_noAdsAndEnergyKey": "ui_coins", "m_noAdsAndHeartKey": "ui_gems", "m_energyKey": "ui_shop",
            "m_heartKey": "ui_shop_vip", "m_payToPlay": {0}, "m_enableLifeSystem": {1}}}, "children": [
            {{"DisableNoAdsObject": {{}}}}, {{"DisableNoAdsObject": {{"m_inverse": true}}}},
            {{"DisableIfNoAdsAndPayToPlay": {{"m_payToPlay": {0}}}}},
            {{"DisableIfNoAdsAndPayToPlay": {{"m_payToPlay": {0}, "m_inverse": true}}}}]}})",
                                                   payToPlay, lives));
        RunFrames();
        EXPECT_STRCASEEQ(root->GetComponent<Text>()->GetText().c_str(), text);
        const bool both = interstitials && payToPlay;
        const bool active[] = {interstitials, !interstitials, !both, both};
        for (int i = 0; i < 4; ++i)
            EXPECT_EQ(root->Child(i)->IsActive(), active[i]) << i;
    }
}

TEST_F(ShopScreen, ThePrivacyButtonLeavesNoGapWhereNoConsentIsNeededAndALinkOpensItsAddress) {
    Open("SettingScreen");
    EXPECT_FALSE(PressablePoint("Privacy"));
    const auto bottom = [](const char* name) {
        return RectTransform::Of(*Part("SettingScreen", name)).ScreenRect().min.y;
    };
    EXPECT_NEAR(bottom("Well"), bottom("Content"), 1);

    Spawn(R"({"OpenURL": {"m_url": "https://example.org/terms"}})")->GetComponent<OpenURL>()->OpenUrl();
    EXPECT_EQ(Device::LastOpenedAddress(), "https://example.org/terms");
}

} // namespace
