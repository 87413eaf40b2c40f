#include "core/save/game_save_data.h"
#include "engine/canvas/text.h"
#include "screens/resource_events.h"
#include "screens/screen_test.h"
#include "screens/shop/currency_rv_popups.h"
#include "screens/shop/gem_tiles.h"
#include "ui_framework/widgets/input_blocker.h"

namespace {

using testing::ElementsAre;

class VideoOffers : public ScreenTest {
protected:
    static std::string ClaimLabel(std::string_view view) {
        return Part(view, "Claim")->GetComponentInChildren<Text>()->GetText();
    }

    Ref<Object> OpenFreeGems() {
        UIViewManager::ShowView("IAPShopScreen");
        RunSeconds(0.5f);
        return Part("IAPShopScreen", "FreeGems");
    }

    void WaitForTheGems() {
        ASSERT_TRUE(RunUntil([] { return !Shortcuts::Get<InputBlocker>()->IsInputBlocked(); }, 5));
    }
};

TEST_F(VideoOffers, EachPopupPaysAtOnceAndCloses) {
    ResourceEvents events;
    const float gems = Gems();
    const float coins = Coins();
    Tap("MoreGems");
    RunSeconds(0.5f);
    EXPECT_EQ(ClaimLabel("GemsRVPopup"), "+10 <sprite=1>");
    EXPECT_TRUE(Shows("Watch a short video and get 10 gems!"));
    Tap("Claim");
    EXPECT_EQ(Gems(), gems + 10);
    EXPECT_EQ(Shortcuts::SaveData().TotalFreeGemsRV, 0);
    RunSeconds(0.5f);

    Shortcuts::Get<CoinsRVPopup>()->Show();
    RunSeconds(0.5f);
    EXPECT_EQ(ClaimLabel("CoinsRVPopup"), "+10 <sprite=4>");
    Tap("Claim");
    EXPECT_EQ(Coins(), coins + 10);
    RunSeconds(0.5f);
    EXPECT_FALSE(IsVisible("GemsRVPopup") || IsVisible("CoinsRVPopup"));
    EXPECT_THAT(events.Take(), ElementsAre("Source hard_currency 10 reward getGemsRVPopup",
                                           "Source main_currency 10 reward getCoinsRVPopup"));
}

TEST_F(VideoOffers, TheTileGivesThreeTimesInAPeriodThatStartsWithTheFirst) {
    Set(Parameters().GemsRVRechargeDuration, 3600);
    const Ref<Object> tile = OpenFreeGems();
    ASSERT_TRUE(RunUntil([&] { return tile->GetComponent<RewardedAdButton>()->IsReady(); }, 20));
    ResourceEvents events;
    const float gems = Gems();
    for (int claim = 0; claim < 4; ++claim) {
        Tap("FreeGems");
        WaitForTheGems();
        Calendar::Advance(TimeSpan::FromMinutes(10));
    }
    RunFrames(2);
    EXPECT_EQ(Gems(), gems + 30);
    EXPECT_EQ(events.Take(), std::vector<std::string>(3, "Source hard_currency 10 reward getGemsRVShop"));
    EXPECT_THAT(Canvases::VisibleTexts(), testing::Contains(testing::StartsWith("00:19:")));
    EXPECT_FALSE(tile->Find("Badge")->IsActive());
    Shortcuts::Get<GemsRVPopup>()->Show();
    EXPECT_FALSE(IsVisible("GemsRVPopup"));

    Calendar::Advance(TimeSpan::FromMinutes(30));
    RunFrames(2);
    EXPECT_TRUE(tile->Find("Strip/Video")->IsActive() && tile->Find("Badge")->IsActive());
    Tap("FreeGems");
    EXPECT_LT((DateTime::Now() - Shortcuts::SaveData().LastFirstFreeGemsRVTime).TotalSeconds(), 1);
}

TEST_F(VideoOffers, GemsInTheAirSurviveACrashOnce) {
    const float gems = Gems();
    OpenFreeGems()->GetComponent<BuyGemButton>()->BuyGems();
    EXPECT_EQ(Gems(), gems);
    EXPECT_TRUE(Shortcuts::Get<InputBlocker>()->IsInputBlocked());
    CrashAndRestartGame();
    Boot();
    EXPECT_EQ(Gems(), gems + 10);
}

} // namespace
