/*
 * Delivers live events as JSON and checks how they become rewards, are kept in the save, come up
 * after a victory and are paid. An event is loaded on delivery, a win brings up its popup after a
 * short wait, and claiming, watching videos or declining ends it. A timed offer also keeps its
 * end, its watched videos and a possible successor in the save, which the tests read and sometimes
 * set directly. Moving the calendar makes offers run out, and restarting shows what outlives a
 * session.
 */
#include "economy/rewards/reward_base.h"
#include "engine/canvas/rect_transform.h"
#include "screens/popups/adaptive_iap_popup.h"
#include "screens/popups/live_ops_rv_popup.h"
#include "screens/popups/popup_test.h"
#include "screens/popups/reward_slots.h"
#include "services/live_ops/event_data.h"
#include "services/live_ops/user_wise_manager.h"

namespace {

using enum UserWiseEventType;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* kVideoOffer = "AdaptiveIAPVSRVPopup";

// Writes each reward as type and amount with a space after it, so ten gems read "GEM10 ". No list
// at all reads "dropped", which keeps a rejected event apart from an accepted one with an empty
// list, which reads "".
std::string Describe(const std::optional<RewardList>& rewards) {
    if (!rewards)
        return "dropped";
    std::string text;
    for (const auto& reward : *rewards)
        text += fmt::format("{}{} ", EnumName(reward->rewardType), reward->GetAmount({}));
    return text;
}

class LiveOps : public PopupTest {
protected:
    LiveOps() { Save().ShownWheelOfFortune = true; }

    static UserWiseManager& Events() { return *Shortcuts::Get<UserWiseManager>(); }

    // The values are passed in the order of the placeholders, not of the parameters, and doubled
    // braces stand for single ones in the JSON. Tests change the gems to make a different offer;
    // the same numbers again mean the same offer.
    static void DeliverOffer(std::int64_t days = 2, int videos = 3, int gems = 9) {
        Deliver("iap_vs_rv", fmt::format(R"({{"items": {{"item_type": "gem", "item_amount": {}}}, "offer_time": {},
                                             "reward_video_count": {}, "real_price": {{}}}})",
                                         gems, days, videos)
                                 .c_str());
    }

    void WinAndAwaitPopup() {
        Win();
        RunSeconds(2.6);
    }
};

TEST_F(LiveOps, RewardCodesAreBuiltSkippedOrSpoilTheEvent) {
    // The second expectation defaults to the first, so a case names it only where the two
    // converters disagree. A bot is left out for a video but granted by an offer, while noAds is
    // left out for a video and spoils the whole offer.
    const struct {
        ItemList items;
        const char* forVideo;
        const char* forOffer = forVideo;
    } cases[] = {
        {{{"coins", 0}, {"gems", 10}, {"x", 1}}, "GEM10 "},
        {{{"pu_", 2}, {"wof", 3}, {"arn", 4}, {"coi", 5}}, "POWERUPS2 WOFSPINS3 ARENALEVELS4 COIN5 "},
        {{{"wp_desert_eagle", 5}, {"wp_uzi", 100}, {"sk_ninja", 0}}, "WEAPON5 WEAPON1 SKIN1 "},
        {{{"wp_rifle", 5}, {"gem", 1}}, "dropped"},
        {{{"wp_uzi", 0}, {"wp_rifle", -1}, {"gem", 1}}, "GEM1 "},
        {{{"sk_default", 1}}, "dropped"},
        {{{"sk_nobody", 1}}, "dropped"},
        {{{"wp_dynamite", 5}}, "dropped"},
        {{{"wp_laserturret", 100}}, "dropped"},
        {{{"bot", 1}}, "", "P2BOT1 "},
        {{{"noAds", 1}, {"gem", 1}}, "GEM1 ", "dropped"},
    };
    // Zero coins and the unknown "x" are skipped, leaving "GEM10 ". A weapon amount of 5 is kept,
    // but 100 gives WEAPON1. "wp_rifle" with 5 drops the whole list, even the gem beside it,
    // whereas with -1 it is merely skipped.
    for (const auto& each : cases) {
        EXPECT_EQ(Describe(ConvertToAdaptiveReward(each.items)), each.forVideo) << each.items[0].ItemType;
        EXPECT_EQ(Describe(ConvertToIAPReward(each.items)), each.forOffer) << each.items[0].ItemType;
    }
}

TEST_F(LiveOps, EveryShippedEventLoadsWithItsLevelAndIsReportedOnce) {
    for (const LiveOpsEvent& event : Shortcuts::Get<LiveOpsSettings>()->Events) {
        for (const bool isRetry : {false, true}) {
            // LevelProgression counts from one and the index from zero, hence the subtraction.
            Shortcuts::LevelManager().SetCurrentLevelIndex(event.LevelProgression - 1);
            Events().AssignAttributesAfterLevel();
            RunSeconds(0.3);
            int loaded = 0;
            for (const UserWiseEventType kind : EnumValues<UserWiseEventType>())
                loaded += Events().IsEventLoaded(kind);
            // Coming to the same level a second time must load nothing, so the retry expects 0.
            EXPECT_EQ(loaded, isRetry ? 0 : 1) << event.LevelProgression;
            // Both kinds are used up after each round, so an event left loaded cannot be counted
            // in the next one.
            Events().ConsumeEvent(AdaptiveRV);
            Events().ConsumeEvent(AdaptiveIAPvsRV);
        }
    }
    EXPECT_THAT(TakeWarnings(), testing::Not(testing::Contains(HasSubstr("Unknown"))));
}

TEST_F(LiveOps, AnEventThatCannotBeUsedChangesNothing) {
    Deliver("sale", "{}");
    Deliver("rv_vs_rv", R"({"items_1": 3})");
    // The first event has a type nobody handles, and the second gives a number where an object is
    // needed. The ones below are judged by their effect: nothing loaded and nothing saved.
    EXPECT_THAT(TakeErrors(),
                ElementsAre("UserWiseManager: Event Type sale Not Handled", HasSubstr("Error Converting Json: ")));
    // This choice lacks its second item, and the offer after it has neither a video count nor a
    // price.
    Deliver("rv_vs_rv", R"({"items_1": {"item_type": "gem", "item_amount": 1}})");
    Deliver("iap_vs_rv", R"({"items": {"item_type": "gem", "item_amount": 1}, "offer_time": 1})");
    // Its switch is off.
    Deliver("iap_offer_popup", R"({"item_rewards": [], "offer_time": 1, "real_price": {}})");
    // These ends lie over 8,000 years ahead and over 5 million years back; neither may be loaded
    // or saved.
    DeliverOffer(3'000'000);
    DeliverOffer(-2'000'000'000);
    for (const UserWiseEventType kind : EnumValues<UserWiseEventType>())
        EXPECT_FALSE(Events().IsEventLoaded(kind)) << EnumName(kind);
    EXPECT_FALSE(Save().IAPUserWiseData);
}

TEST_F(LiveOps, RetentionCountsDaysAcrossMonths) {
    // The start is set to 23:54 on the day 40 days ago. At noon today only 39 full periods of 24
    // hours have passed, so the result of 40 needs calendar dates to be compared, not elapsed
    // time.
    Save().FirstGameStartDateTime = DateTime::Now().Date().AddDays(-40).AddHours(23.9);
    Play(kQuietLevel);
    EXPECT_EQ(std::get<int>(LiveOpsEventsSdk::Get().PlayerAttributes().at("retention")), 40);
}

TEST_F(LiveOps, TheRunningOfferKeepsItsEndAndVideosWhenItComesAgain) {
    DeliverOffer();
    const DateTime end = Save().IAPUserWiseData->PopupEndTime;
    Save().IAPUserWiseData->RVSwatched = 2;
    Save().IAPUserWiseData->IsIAPPopupShown = true;
    RestartGame();
    Boot();
    // An end counted afresh from this delivery would be 300 minutes later, far outside the one
    // minute allowed below.
    Calendar::Advance(TimeSpan::FromHours(5));
    DeliverOffer();
    EXPECT_NEAR((Save().IAPUserWiseData->PopupEndTime - end).TotalMinutes(), 0, 1);
    EXPECT_EQ(Save().IAPUserWiseData->RVSwatched, 2);

    DeliverOffer(2, 3, 10);
    EXPECT_EQ(Save().IAPUserWiseData->RVSwatched, 2) << "another offer waits until this one is over";
    // Two more days take the running offer past its end. The next return to the lobby puts the
    // waiting one in its place, with no videos watched and an end of its own more than a day
    // ahead.
    Calendar::Advance(TimeSpan::FromDays(2));
    Play(kQuietLevel);
    Enter(GAMEOVER);
    Enter(LOBBY);
    RunFrames();
    EXPECT_EQ(Save().IAPUserWiseData->RVSwatched, 0);
    EXPECT_TRUE(Save().IAPUserWiseData->IsIAPPopupShown);
    EXPECT_GT(Save().IAPUserWiseData->PopupEndTime, DateTime::Now().AddDays(1));

    DeliverOffer(2, 3, 11);
    EXPECT_FALSE(Save().NextOffer) << "no video has been watched for this one";
}

TEST_F(LiveOps, APopupPaysOnceAndNotAsItHides) {
    const char* gift =
        R"({"item_rewards": [{"item_type": "pu_", "item_amount": 2}, {"item_type": "gem", "item_amount": 7}]})";
    Deliver("rewarded_video_popup", gift);
    WinAndAwaitPopup();
    AdaptiveRvPopup& popup = In<AdaptiveRvPopup>("AdaptiveRvPopup");
    popup.OnNoThanksClicked();
    // Claimed directly after declining, while the popup is on its way out: nothing may be paid.
    popup.Claim();
    EXPECT_EQ(Save().FreePowerups, 0);
    EXPECT_FALSE(IsInputBlocked());

    Deliver("rewarded_video_popup", gift);
    WinAndAwaitPopup();
    const float gems = Gems();
    ResourceEvents reported;
    // Claimed twice at once and again after the gems have flown in, yet paid once: 2 powerups, 7
    // gems and a single report. The popup stays up until the flight is over.
    popup.Claim();
    popup.Claim();
    EXPECT_TRUE(IsVisible("AdaptiveRvPopup"));
    AwaitFlyIn();
    popup.Claim();
    EXPECT_EQ(Save().FreePowerups, 2);
    EXPECT_EQ(Gems(), gems + 7);
    EXPECT_THAT(reported.Take(), ElementsAre("Source hard_currency 7 reward RvPopup"));
    EXPECT_FALSE(IsVisible("AdaptiveRvPopup") || IsGaugeUp() || IsInputBlocked());
}

TEST_F(LiveOps, TheCardsOfAGiftStandInTheMiddleHoweverManyThereAre) {
    std::string items;
    for (int count = 1; count <= 3; ++count) {
        // Adds one more gem entry in each round, so the array holds one, then two, then three.
        items += (count > 1 ? ", " : "") + std::string(R"({"item_type": "gem", "item_amount": 7})");
        Deliver("rewarded_video_popup", fmt::format(R"({{"item_rewards": [{}]}})", items).c_str());
        WinAndAwaitPopup();
        const Ref<Object> well = In<AdaptiveRvPopup>("AdaptiveRvPopup").Owner().FindDescendant("Rewards");
        const auto slots = well->GetComponentsInChildren<AdaptiveRVRewardSlot>();
        ASSERT_EQ(std::ssize(slots), count);
        // The point halfway between the first and last card is the middle of the row for any
        // count; with one card it is that card's own centre.
        const float middle = (RectTransform::Of(slots.front()->Owner()).ScreenRect().Centre().x +
                              RectTransform::Of(slots.back()->Owner()).ScreenRect().Centre().x) /
                             2;
        EXPECT_NEAR(middle, RectTransform::Of(*well).ScreenRect().Centre().x, 2) << count;
        TapAndWait("NoThanks");
    }
}

TEST_F(LiveOps, AChoiceWithTooFewRewardsIsSkipped) {
    // The item with amount 0 is skipped, which leaves one reward where a choice needs two. The
    // victory then goes on to the gauge as if no event had come.
    Deliver(
        "rv_vs_rv",
        R"({"items_1": {"item_type": "gem", "item_amount": 0}, "items_2": {"item_type": "gem", "item_amount": 1}})");
    WinAndAwaitPopup();
    EXPECT_FALSE(IsVisible("RvVsRvPopup") || IsInputBlocked());
    EXPECT_TRUE(IsGaugeUp());
}

TEST_F(LiveOps, TheVideoButtonActsOnlyForItsOfferAndAnEmptyClaimCloses) {
    // A record without an offer behind it: the popup opens, but watching must not count.
    Save().IAPUserWiseData = std::make_shared<AdaptiveIAPUserWiseData>();
    Open(kVideoOffer);
    EXPECT_FALSE(IsInputBlocked());
    TapAndWait("Watch");
    EXPECT_EQ(Save().IAPUserWiseData->RVSwatched, 0);
    TapAndWait("Close");

    // One video and 0 gems: the single watch completes an offer that has nothing to pay, and it
    // must still close and release the input.
    DeliverOffer(2, 1, 0);
    WinAndAwaitPopup();
    EXPECT_TRUE(Shows("0/1"));
    TapAndWait("Watch");
    EXPECT_FALSE(IsVisible(kVideoOffer) || IsInputBlocked());
    EXPECT_FALSE(Save().IAPUserWiseData->IsIAPPopupShown);
}

TEST_F(LiveOps, AnOfferThatNeedsNoVideoIsPaidAsItOpens) {
    DeliverOffer(2, 0);
    Win();
    // Read after the win and before the popup, so the difference of 9 comes from the offer alone.
    const float gems = Gems();
    RunSeconds(2.1);
    AwaitFlyIn();
    EXPECT_EQ(Gems(), gems + 9);
    EXPECT_FALSE(IsVisible(kVideoOffer) || IsVisible("OpenIAPPopupButton"));
}

TEST_F(LiveOps, ThePlainOfferGrantsEverythingOnceThoughItsFirstRewardClosesIt) {
    // Without this switch the event would be ignored on delivery.
    Set(Parameters().UserwiseDisplayIAPPopup, true);
    Deliver("iap_offer_popup", R"({"offer_time": 1, "discount_percentage": 0.755, "real_price": {}, "item_rewards": [
        {"item_type": "bot"}, {"item_type": "wof", "item_amount": 3}]})");
    WinAndAwaitPopup();
    // The value is the share still to be paid: 1 - 0.755 is 0.245, shown as 25 percent.
    EXPECT_TRUE(Shows("-25%"));
    // The last showing's slots are still in the container.
    AdaptiveIAPPopup& popup = In<AdaptiveIAPPopup>("AdaptiveIAPPopup");
    popup.Show();
    // The bot closes the popup, but the spins after it must be granted too. The second claim finds
    // the rewards emptied, so there are 3 spins and not 6.
    popup.ClaimRewards();
    popup.ClaimRewards();
    EXPECT_TRUE(Save().IsBotFree);
    EXPECT_EQ(Save().FreeWheelOfFortuneSpins, 3);
    EXPECT_TRUE(Save().IAPUserWiseData->rewards.empty());
    EXPECT_FALSE(IsInputBlocked());
}

TEST_F(LiveOps, AnOfferThatEndsWhileItStandsOpenCanStillBeEarned) {
    DeliverOffer(1, 2);
    WinAndAwaitPopup();
    // Some seconds have gone since the delivery, so one day already reads as 23 hours.
    EXPECT_TRUE(Shows("0D 23H"));
    TapAndWait("Watch");
    // The end passes after the first of two videos. The open popup stays as it is, and the second
    // video still earns the 9 gems.
    Calendar::Advance(TimeSpan::FromDays(2));
    RunSeconds(1);
    EXPECT_TRUE(IsVisible(kVideoOffer));
    EXPECT_TRUE(Shows("0D 23H")) << "set as it opened";
    const float gems = Gems();
    TapAndWait("Watch");
    AwaitFlyIn();
    EXPECT_EQ(Gems(), gems + 9);
    EXPECT_FALSE(IsVisible(kVideoOffer) || IsVisible("OpenIAPPopupButton"));
}

TEST_F(LiveOps, AnOfferThatEndedBeforeItsVictoryIsNotShown) {
    DeliverOffer();
    // The offer lasts 2 days by default, so it is a day over when the victory comes.
    Calendar::Advance(TimeSpan::FromDays(3));
    Win();
    EXPECT_TRUE(IsGaugeUp());
}

} // namespace
