#include "combat/player/player_controller.h"
#include "economy/offers/adaptive_rv_manager.h"
#include "economy/rewards/free_use_rewards.h"
#include "engine/canvas/button.h"
#include "engine/canvas/rect_transform.h"
#include "remote_config/tuning/player_segmentation.h"
#include "screens/shop/pack_offers.h"
#include "screens/shop/pack_panels.h"
#include "screens/shop/shop_test.h"
#include "services/live_ops/user_wise_manager.h"

namespace {

using testing::ElementsAre;
using enum EPlayerSkinType;

constexpr const char* kShop = "IAPShopScreen";
constexpr const char* kStarter = "IAPStarterPackFullscreen";
constexpr const char* kPremium = "IAPPremiumPackFullscreen";
constexpr const char* kPro = "IAPProPackFullscreen";
constexpr const char* kVip = "IAPSubsFullscreen";

class Origins : public ResourceEvents {
public:
    std::vector<std::string> reported;

private:
    void TrackDesignEvent(const std::string& name) override {
        if (name.starts_with("IAPOrigin"))
            reported.push_back(name);
    }
};

class PackOffers : public ShopTest {
protected:
    /// Gives the popup chain a video offer to open after this victory, so that it shows when it runs.
    void LoadVideoOffer() {
        UIViewManager::HideView("AdaptiveRvPopup", true);
        Enter(VICTORY);
        Enter(LOBBY);
        RunFrames();
        UIViewManager::HideView("RVCoins", true);
        Shortcuts::Get<AdaptiveRVManager>()->PopupRewards = {std::make_shared<RewardP2Bot>()};
        Shortcuts::Get<UserWiseManager>()->MarkEventLoaded(UserWiseEventType::AdaptiveRV);
    }
    bool HasChainRun() {
        return RunUntil([] { return IsVisible("AdaptiveRvPopup"); }, 3);
    }
    static bool IsOn(std::string_view view, std::string_view part) { return Part(view, part)->IsActive(); }
};

TEST_F(PackOffers, OnlyAnArmedPopupHandsOverToTheChainAndOnlyOnce) {
    In<FullScreenPopup>(kVip).CheckPopupAfterClose();
    for (const bool armed : {true, false}) {
        LoadVideoOffer();
        Open(kVip);
        TapAndWait("Close");
        EXPECT_FALSE(IsVisible(kVip));
        EXPECT_EQ(HasChainRun(), armed);
    }
}

TEST_F(PackOffers, AHolderIsShownWhatWasGivenAndOthersThatNothingIsOnSale) {
    const auto count = [](const char* text) { return std::ranges::count(Canvases::VisibleTexts(), text); };
    const auto cards = [](const char* state) {
        return std::ranges::count_if(Part(kShop, "Products")->GetComponentsInChildren<RectTransform>(),
                                     [&](const auto& part) { return part->Owner().Name() == state; });
    };
    for (const bool holder : {true, false}) {
        SCOPED_TRACE(holder);
        for (const char* view : {kVip, kStarter, kPremium, kPro}) {
            Open(view);
            EXPECT_EQ(count("Owned"), holder) << view;
            EXPECT_EQ(count("Not on sale"), !holder) << view;
            if (view != kVip) {
                EXPECT_EQ(IsOn(view, "Gems"), !holder || view == kStarter) << view;
                EXPECT_EQ(IsOn(view, "AdIcon"), !holder) << view;
                EXPECT_EQ(IsOn(view, "Timer"), !holder) << view;
            }
            UIViewManager::HideView(view, true);
        }
        Open(kShop);
        Part(kShop, "Products")->GetComponent<ProductFold>()->SetOpen(true);
        EXPECT_EQ(cards("Owned"), holder ? 6 : 1);
        EXPECT_EQ(cards("NotOnSale"), holder ? 0 : 5);
        EXPECT_EQ(Part(kShop, "ProPack")->FindDescendant("Gems")->IsActive(), !holder);
        UIViewManager::HideView(kShop, true);
        HoldNothing();
    }
}

TEST_F(PackOffers, AtTheEndOfItsCountdownTheStarterOfferClosesWhileThePremiumOneStays) {
    HoldNothing();
    Save().FirstGameStartDateTime = DateTime::Now().AddHours(-1).AddSeconds(5 * 60 + 9.9);
    UIViewManager::ShowView(kStarter, true);
    RunFrames(2);
    EXPECT_TRUE(Shows("47:05:09"));

    LoadVideoOffer();
    In<FullScreenPopup>(kStarter).CheckPopupAfterClose();
    Calendar::Advance(TimeSpan::FromHours(72));
    EXPECT_TRUE(RunUntil([] { return !IsVisible(kStarter); }, 2));
    EXPECT_TRUE(HasChainRun());
    Open(kPremium);
    EXPECT_TRUE(IsVisible(kPremium) && !IsOn(kPremium, "Timer"));
    Open(kShop);
    EXPECT_FALSE(IsOn(kShop, "StarterPack"));
}

TEST_F(PackOffers, TheStarterGrantPaysOnceAndReportsWhereItWasOpened) {
    Origins events;
    Save().FixedStarterPack = false;
    const int packCoins = Parameters().StarterPackCoinAmount, packGems = Parameters().StarterPackGemAmount;
    const float coins = Coins(), gems = Gems();
    Open(kStarter);
    In<StarterPackPopup>(kStarter).ClaimRewards();
    AwaitFlyIn();
    EXPECT_FALSE(IsVisible(kStarter));
    EXPECT_EQ(Save().CurrentWeapon, WeaponType::LASERGUN);

    Open(kShop);
    Part(kShop, "StarterPack")->GetComponent<Button>()->OnClick();
    RunSeconds(0.5f);
    ASSERT_TRUE(IsVisible(kStarter));
    In<StarterPackPopup>(kStarter).ClaimRewards();
    RunSeconds(4);
    EXPECT_FALSE(IsVisible(kStarter) || IsInputBlocked());
    EXPECT_EQ(Coins(), coins + packCoins);
    EXPECT_EQ(Gems(), gems + packGems);
    EXPECT_THAT(events.Take(), ElementsAre(fmt::format("Source hard_currency {} purchase starterPack", packGems),
                                           fmt::format("Source soft_currency {} purchase starterPack", packCoins)));
    EXPECT_THAT(events.reported, ElementsAre("IAPOrigin:StarterPack:UNKNOWN", "IAPOrigin:StarterPack:SHOP"));
}

TEST_F(PackOffers, TheOtherGrantsEquipWhatTheyGive) {
    Origins events;
    const auto worn = [] { return std::pair{Save().CurrentWeapon, Save().CurrentPlayerSkin}; };
    Set(Parameters().PremiumPackGemAmount, 40);
    Set(Parameters().ProPackGemAmount, 60);
    SetGems(0);
    Open(kPremium);
    In<PremiumPackScreen>(kPremium).ClaimRewards();
    AwaitFlyIn();
    EXPECT_EQ(worn(), std::pair(WeaponType::LASERGUN, CYBORG));
    Open(kPro);
    In<ProPackScreen>(kPro).ClaimRewards();
    AwaitFlyIn();
    EXPECT_EQ(worn(), std::pair(WeaponType::QUAD_ROCKET_LAUNCHER, RAMBO));
    EXPECT_FALSE(IsVisible(kPremium) || IsVisible(kPro));
    EXPECT_EQ(Gems(), 100);
    In<BananaPack>(kShop).OnOwned();
    EXPECT_EQ(worn(), std::pair(WeaponType::BANANA, MONKEY));

    const Ref<Object> merchant = Instantiate(Assets::Template("base/vip_merchant"));
    merchant->SetPosition({3, 0, 0});
    Player().Teleport(merchant->Position());
    RunSeconds(0.5f);
    ASSERT_TRUE(IsVisible(kVip));
    In<UnlockVipButton>(kVip).UnlockVip();
    EXPECT_EQ(Save().CurrentPlayerSkin, VIP);
    EXPECT_THAT(events.Take(), ElementsAre("Source hard_currency 40 purchase premiumPack",
                                           "Source hard_currency 60 purchase proPack"));
    EXPECT_THAT(events.reported,
                ElementsAre("IAPOrigin:PremiumPack:UNKNOWN", "IAPOrigin:ProPack:UNKNOWN", "IAPOrigin:VIP:MERCHANT"));
}

TEST_F(PackOffers, ACompleteCollectionShowsOnlyToItsHolder) {
    Open(kShop);
    EXPECT_TRUE(IsOn(kShop, "Heroes") && IsOn(kShop, "Weapons"));
    In<CharacterPack>(kShop).UnlockSkins();
    In<WeaponPack>(kShop).UnlockWeapons();
    RunFrames();
    EXPECT_FALSE(IsOn(kShop, "Heroes") || IsOn(kShop, "Weapons"));
    EXPECT_FALSE(Save().PlayerSkinData[NINJA].Seen);
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kCharacterPackOne, true);
    RunFrames();
    EXPECT_TRUE(IsOn(kShop, "Heroes") && !IsOn(kShop, "Weapons"));
}

TEST_F(PackOffers, VariantsFollowTheirParameterTheLevelAndTheSegment) {
    const struct {
        int variant, levelIndex;
        const char* shown;
    } cases[] = {{1, 28, "Sign2"}, {5, 28, "Sign1"}, {-1, 28, ""}, {0, 29, "Sign3"}};
    for (const auto& [variant, levelIndex, shown] : cases) {
        Set(Parameters().NoAdsVariant, variant);
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        PlayerSegmentation::OnPlayerSegmented();
        for (const std::string_view sign : {"Sign1", "Sign2", "Sign3"})
            EXPECT_EQ(IsOn(kShop, sign), sign == shown) << variant << " " << sign;
    }

    HoldNothing();
    Open(kStarter);
    Save().SegmentationTreatment.StarterPackVariant = 1;
    PlayerSegmentation::OnPlayerSegmented();
    EXPECT_TRUE(IsOn(kStarter, "Rays2") && !IsOn(kStarter, "Rays1") && !IsOn(kStarter, "AdIcon"));
}

} // namespace
