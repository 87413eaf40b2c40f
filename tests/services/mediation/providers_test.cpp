/*
 * Drives the ad providers, the initializer and the game clock against a local mediation SDK, then
 * checks what reaches that SDK, the waiting tasks, the listeners and the tracked events. A typical
 * test calls Start, sets which units have no fill or what revenue is paid, and then loads and
 * shows ads through the rewarded, interstitial and banner providers. A load's outcome arrives on a
 * later frame, so a test awaits the task or runs frames before it reads the result. Callbacks can
 * also be fired by hand to imitate reports that no request caused.
 */
#include "engine/base/time.h"
#include "engine/platform/preferences.h"
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/startup/identifiers.h"
#include "remote_config/startup/privacy_service.h"
#include "services/mediation/ad_records.h"
#include "services/mediation/analytics/external_analytics.h"
#include "services/mediation/application_events.h"
#include "services/mediation/max_initializer.h"
#include "services/mediation/mediation_test.h"
#include "services/mediation/single_instance_component.h"
#include "services/sdk_ads/dummy/dummy_ad_pages.h"

namespace Dasko::Sdk::MediationMax {
namespace {

using Ads::Dummy::DummyBannerAd;
using Ads::Dummy::DummyFullScreenAd;
using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::SizeIs;

constexpr const char* kOpenAdKey = "com.daskogames.analytics.app_killed_key";

using Mediated = MediationTest;

// The catalog lists rewarded before interstitial, yet the SDK must receive interstitial, rewarded
// and banner units in that order. Unit A stands in two waterfalls and is passed twice, so the list
// is not stripped of duplicates.
TEST_F(Mediated, TheSdkIsStartedOnceWithEveryUnitTheUserAndTheConsent) {
    WriteCatalog(R"("sdk-ads-rewarded-waterfall": {"Ads": [{"AdUnitId": "C"}]},
        "sdk-ads-interstitial-waterfall": {"Ads": [{"AdUnitId": "A"}, {"AdUnitId": "B"}]},
        "sdk-ads-banner-waterfall": {"Ads": [{"AdUnitId": "D"}, {"AdUnitId": "A"}]})");
    Start();
    const LocalMediationSdk::Settings& told = Mediation().GetSettings();
    EXPECT_EQ(told.StartRequests, 1);
    EXPECT_THAT(told.AdUnitIds, ElementsAre("A", "B", "C", "D", "A"));
    EXPECT_EQ(told.ExtraParameters.at("disable_b2b_ad_unit_ids"), "A,B,C,D,A");
    EXPECT_EQ(told.UserId, Identifiers::DaskoGamesId());

    using enum ConsentStatus;
    // Consent that has not been determined yet counts as given; Denied and Restricted count as
    // refused.
    const std::pair<ConsentStatus, bool> cases[] = {
        {Denied, false}, {NotDetermined, true}, {Restricted, false}, {Granted, true}};
    for (const auto& [status, hasConsent] : cases) {
        PrivacyService::ConsentStatusChanged(ConsentKind::AdsTailoring, status);
        // Tracking gets the opposite answer each time, so the check fails if that kind of consent
        // ever overwrites the one for AdsTailoring. The settings are held by reference, which is
        // why the loop sees each change.
        PrivacyService::ConsentStatusChanged(ConsentKind::Tracking, hasConsent ? Denied : Granted);
        EXPECT_EQ(told.HasUserConsent, hasConsent);
    }
}

TEST_F(Mediated, EveryCallerGetsTheOutcomeOfTheFirstStart) {
    Restart();
    const auto analytics = std::make_shared<DaskoSdkAnalytics>();
    MaxInitializer withoutConfiguration(analytics, nullptr);
    // The second round shows that a failed start is not swallowed: a later caller gets the same
    // exception instead of a task that never ends.
    for (int caller = 0; caller < 2; ++caller)
        EXPECT_THROW(Await(withoutConfiguration.Initialize()), Configuration::ConfigNotInitializedException);

    MaxInitializer initializer(analytics, Configuration::Config::Service());
    // The first task is dropped on purpose. The second call must join the start already under way,
    // so it is still unfinished here and no second start request is made.
    initializer.Initialize();
    const Task<> second = initializer.Initialize();
    EXPECT_FALSE(second.IsDone());
    RunFrames();
    EXPECT_TRUE(second.IsDone());
    EXPECT_EQ(Mediation().GetSettings().StartRequests, 1);
}

TEST_F(Mediated, EachLoadEndsWithTheReportOnItsOwnUnitOnTheNextFrame) {
    Start();
    // With the time scale at 0 the loads must still finish, and the 16 ms load time expected below
    // must still be measured, so neither may depend on scaled time.
    Time::SetScale(0);
    Mediation().UnitsWithoutFill = {"empty"};
    // The same two unit names are requested in two formats at once, so a report has to be matched
    // by format as well as by unit to finish the right task.
    const Task<bool> loads[] = {rewarded->LoadAdAsync("empty"), rewarded->LoadAdAsync("full"),
                                banner->LoadAdAsync("full", "", {}), banner->LoadAdAsync("empty", "", {})};
    EXPECT_FALSE(loads[0].IsDone());
    RunFrames();
    EXPECT_THAT((std::array{loads[0].Result(), loads[1].Result(), loads[2].Result(), loads[3].Result()}),
                ElementsAre(false, true, true, false));
    EXPECT_TRUE(rewarded->CanShowAd("full"));
    // A loaded rewarded unit says nothing about an interstitial unit of the same name.
    EXPECT_FALSE(rewarded->CanShowAd("empty") || interstitial->CanShowAd("full"));
    EXPECT_EQ(Mediation().GetUnit(AdFormat::Rewarded, "full").ExtraParameters.at("disable_auto_retries"), "true");

    EXPECT_THAT(Tracked("load_started"), SizeIs(4));
    // Successes are recorded in request order: the rewarded "full" comes first at index 0, the
    // banner "full" second at index 1.
    EXPECT_EQ(Tracked("load_succeeded").at(1)["ad_type"].ToText(), "bn");
    EXPECT_EQ(Tracked("load_failed").at(0), JsonToken::Parse(R"({"ad_type": "rv", "ad_unit": "empty",
        "load_time_ms": 16, "wf_name": "local-waterfall", "wf_test": "control", "wf_latency_ms": 0,
        "wf_error_code": 1, "wf_error_message": "No fill",
        "networks": [{"name": "local", "ad_load_state": "FailedToLoad", "latency_ms": 0, "error": "No fill"}]})"));
}

TEST_F(Mediated, AReportThatNobodyAskedForIsOnlyRecorded) {
    Start();
    // No load is waiting for "stray", so the failure must not be raised to listeners; the
    // analytics event is still tracked.
    interstitial->AdLoadFailed.Add([] { ADD_FAILURE(); });
    const MediationCallbacks& callbacks = Mediation().Callbacks(AdFormat::Interstitial);
    // The error has code 7 and a message but no waterfall. The waterfall fields then fall back to
    // 0 and the text "null", so the 7 does not appear as wf_error_code.
    callbacks.LoadFailed("stray", {7, "without a waterfall"});
    // A waterfall may hold an empty network response. It still yields an entry, with "null" for
    // the name and state but an empty string for the error.
    callbacks.Loaded("stray", {.Waterfall = WaterfallInfo{.NetworkResponses = {std::nullopt}}});
    EXPECT_EQ(Tracked("load_failed").at(0), JsonToken::Parse(R"({"ad_type": "is", "ad_unit": "stray",
        "load_time_ms": 0, "wf_name": "null", "wf_test": "null", "wf_latency_ms": 0, "wf_error_code": 0,
        "wf_error_message": "null", "networks": []})"));
    EXPECT_EQ(Tracked("load_succeeded").at(0)["networks"],
              JsonToken::Parse(R"([{"name": "null", "ad_load_state": "null", "latency_ms": 0, "error": ""}])"));
}

TEST_F(Mediated, ARequestOrAListenerThatThrowsIsLoggedAndGoesNoFurther) {
    Start();
    int failures = 0;
    // Listeners run in the order they were added. The first counts, the second throws, and the
    // third must not be reached, because an exception ends the round of calls.
    rewarded->AdLoadFailed.Add([&] { ++failures; });
    rewarded->AdLoadFailed.Add([] { throw std::runtime_error("bad listener"); });
    rewarded->AdLoadFailed.Add([] { ADD_FAILURE(); });
    // Makes the request itself throw. Both loads must then end with false rather than pass the
    // exception to the awaiting code.
    Mediation().LoadRequested.Add([] { throw std::runtime_error("no connection"); });
    EXPECT_FALSE(Await(rewarded->LoadAdAsync("a")));
    EXPECT_FALSE(Await(banner->LoadAdAsync("b", "", {})));
    // The banner failure does not reach the rewarded listeners, so the count stays at 1.
    EXPECT_EQ(failures, 1);
    // A banner whose request threw is not kept, unlike one that was requested and got no fill.
    EXPECT_FALSE(Mediation().HasBanner("b"));
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("Exception while loading a rewarded ad."), HasSubstr("bad listener"),
                                      HasSubstr("Exception while loading a banner ad.")));
}

TEST_F(Mediated, AShowCarriesCustomDataAndIsTimedInTheForeground) {
    Start();
    Mediation().Revenue = 0.25;
    DaskoGames::Vireo::Config::POLYTRIAL_ID.SetValue(R"(["fast"])");
    std::vector<AdRevenueData> revenues;
    interstitial->AdRevenuePaid.Add([&](const AdRevenueData& data) { revenues.push_back(data); });
    // The clicked round comes first so that the second proves the click mark is cleared for each
    // show.
    for (const bool clicked : {true, false}) {
        ASSERT_TRUE(Await(interstitial->LoadAdAsync("unit")));
        interstitial->ShowAd("unit", "é\"");
        // Showing uses the ad up; the unit has to be loaded again, as the next round does.
        EXPECT_FALSE(interstitial->CanShowAd("unit"));
        // The placement's quote must be escaped, and polytrialid is a string that contains JSON,
        // so its inner quotes are escaped too. Values that are not set appear as null.
        EXPECT_THAT(Mediation().GetUnit(AdFormat::Interstitial, "unit").CustomData,
                    testing::MatchesRegex(R"(\{"placement":"é\\"","impression_id":null,"polytrialid":"\[\\"fast\\"\]",)"
                                          R"("segment_bit_array":null,"total_playtime":[0-9]+\.[0-9]+,"level":1,)"
                                          R"("app_version":"[0-9.]+"\})"));
        if (clicked)
            Mediation().Callbacks(AdFormat::Interstitial).Clicked("unit", {});
        RunSeconds(0.5);
        // The ad is open for 0.5 s in front and 1 s paused. Only the first part counts, so the
        // duration is 0.5 and not 1.5.
        Engine::Get().NotifyPause(true);
        RunSeconds(1);
        Engine::Get().NotifyPause(false);
        const Ref<DummyFullScreenAd> page = Scenes::FindFirst<DummyFullScreenAd>();
        page->Closed();
        // Removes the closed page so that the next round's search finds the new one.
        page->Owner().Destroy();
        EXPECT_NEAR(Tracked("ad_duration").back()["duration"].ToDouble(), 0.5, 0.02);
        EXPECT_EQ(Tracked("ad_duration").back()["was_clicked"].ToBool(), clicked);
    }
    ASSERT_THAT(revenues, SizeIs(2));
    EXPECT_EQ(std::tie(revenues[0].Revenue, revenues[0].AdUnitId, revenues[0].AdPlacamentName, revenues[0].Currency),
              std::tuple(0.25, "unit", "é\"", "USD"));
}

TEST(MediatedRevenue, AMissingFigureCountsAsNothing) {
    // A reported revenue of -1 means no figure and becomes 0 with precision "error". The match has
    // a small tolerance: 0.00005 to either side still counts, while -1.0002 is passed on
    // unchanged.
    for (const auto& [reported, revenue, precision] : {std::tuple(-1.0, 0.0, "error"),
                                                       {-1.00005, 0, "error"},
                                                       {-0.99995, 0, "error"},
                                                       {-1.0002, -1.0002, "exact"}}) {
        const AdRevenueData data =
            ApplovinMaxAdRevenue::CreateAdRevenueData({.Revenue = reported, .RevenuePrecision = "exact"});
        EXPECT_EQ(data.Revenue, revenue);
        EXPECT_EQ(data.Precision, precision);
    }
}

TEST_F(Mediated, AnAdLeftOpenIsReportedOnceAtTheNextStart) {
    Start();
    ASSERT_TRUE(Await(interstitial->LoadAdAsync("open")));
    interstitial->ShowAd("open", "");
    // Read straight after the show with no frame between, because the event must carry this very
    // time.
    const std::string shownAt = DateTime::UtcNow().ToString() + "Z";
    // A failed display of another unit in another format must not erase the record of the ad that
    // is still open.
    Mediation().Callbacks(AdFormat::Rewarded).DisplayFailed("another", {}, {});
    // Starting again without closing the ad imitates a killed game; the record left in the
    // preferences becomes the event.
    Start();
    EXPECT_THAT(
        Tracked("app_killed_during_ad"),
        ElementsAre(JsonToken(JsonMap{{"ad_type", "is"}, {"ad_unit", "open"}, {"ad_open_timestamp", shownAt}})));

    // The key must be absent both because the last start consumed the record and because showing
    // an ad that is not loaded writes none.
    rewarded->ShowAd("not loaded", "");
    EXPECT_FALSE(Preferences::Has(kOpenAdKey));
    // A timestamp that cannot be parsed gives an error naming the key and no event; the start
    // itself goes on.
    Preferences::SetString(kOpenAdKey, R"({"AdType": 2, "Timestamp": "never"})");
    Start();
    EXPECT_THAT(Tracked("app_killed_during_ad"), IsEmpty());
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr(kOpenAdKey)));
}

TEST_F(Mediated, ABannerWhoseLoadFailedStaysUntilItIsDestroyedOrReplaced) {
    Start();
    Mediation().UnitsWithoutFill = {"strip"};
    EXPECT_FALSE(Await(banner->LoadAdAsync("strip", "", {})));
    // After a failed load the banner still exists and counts as showable, so it has to be
    // destroyed or loaded again to be rid of it.
    EXPECT_TRUE(banner->CanShowAd("strip") && Mediation().HasBanner("strip"));
    banner->DestroyAd("strip");
    EXPECT_FALSE(banner->CanShowAd("strip") || Mediation().HasBanner("strip"));
    // Once destroyed, the unit is unknown, and showing it throws instead of being ignored.
    EXPECT_THROW(banner->ShowAd("strip"), std::out_of_range);

    // Fails once more and then loads the same unit without destroying it first, which must replace
    // the failed banner.
    EXPECT_FALSE(Await(banner->LoadAdAsync("strip", "", {})));
    Mediation().UnitsWithoutFill.clear();
    EXPECT_TRUE(Await(banner->LoadAdAsync("strip", "", {})));
}

TEST_F(Mediated, ANewBannerLoadReplacesTheOldBannerAndAnyLoadUnderWay) {
    Start();
    // Being overtaken is not a failure: the task of the second load ends as cancelled and no
    // listener hears of it.
    banner->AdLoadFailed.Add([] { ADD_FAILURE(); });
    ASSERT_TRUE(Await(banner->LoadAdAsync("strip", "first", {})));
    const Task<bool> overtaken = banner->LoadAdAsync("strip", "second", {});
    ASSERT_TRUE(Await(banner->LoadAdAsync("strip", "third", {.Position = BannerPosition::Top})));
    EXPECT_THROW(overtaken.Result(), Cancelled);
    ASSERT_THAT(Scenes::FindAll<DummyBannerAd>(), SizeIs(1));

    // Until it is shown, a loaded banner reports an empty rectangle.
    EXPECT_EQ(banner->GetAdRect("strip"), PixelRect());
    banner->ShowAd("strip");
    RunFrames();
    const Ref<DummyBannerAd> strip = Scenes::FindFirst<DummyBannerAd>();
    // The y axis runs upwards from the bottom, so a banner at the top lies above half the height.
    EXPECT_GT(strip->GetAdRect().y, Screen::Height() / 2);
    EXPECT_EQ(banner->GetAdRect("strip"), strip->GetAdRect());
    Names clicks;
    banner->AdClicked.Add([&](const IAdInfo& info) { clicks.push_back(info.PlacementName); });
    strip->BannerClicked();
    // The click names the placement of the latest load, not that of the banner it replaced.
    EXPECT_THAT(clicks, ElementsAre("third"));
}

TEST_F(Mediated, BannersFollowThePlayersVariantAndSegments) {
    using Store = DaskoGames::Vireo::Config;
    Start();
    for (const char* unit : {"a", "b"})
        ASSERT_TRUE(Await(banner->LoadAdAsync(unit, unit, {})));
    // Setting the variant updates existing banners at once, whereas the segments below are a plain
    // field and need IdentifiersChanged to be raised.
    Store::POLYTRIAL_ID.SetValue("[]");
    EXPECT_EQ(Mediation().GetUnit(AdFormat::Banner, "a").CustomData,
              R"({"placement":"a","impression_id":null,"polytrialid":"[]","segment_bit_array":null})");
    Store::SegmentationIdentifiers.PlayerSegmentsId = "01";
    Store::SegmentationIdentifiers.IdentifiersChanged();
    EXPECT_EQ(Mediation().GetUnit(AdFormat::Banner, "b").CustomData,
              R"({"placement":"b","impression_id":null,"polytrialid":"[]","segment_bit_array":"01"})");
}

TEST_F(Mediated, TheGameClockCountsEachPauseOnceAndEndsWithTheEngine) {
    // One second passes after each notice. Only the second round is paused, giving 1 s in the
    // background and 3 s outside it; the repeated false must not add the pause again.
    for (const bool paused : {false, true, false, false}) {
        Engine::Get().NotifyPause(paused);
        RunSeconds(1);
    }
    EXPECT_NEAR(GameClock::BackgroundTime(), 1, 0.01);
    EXPECT_NEAR(GameClock::UnpausedUnscaledTime(), 3, 0.01);
    RestartGame();
    EXPECT_EQ(GameClock::BackgroundTime(), 0);
}

// An empty component that gives the holder a type no other test shares.
struct Lonely : SingleInstanceComponent<Lonely> {};

TEST_F(Mediated, AHolderKeepsItsOneComponentUntilTheQuit) {
    const Ref<Lonely> first = Lonely::Instance();
    const Ref<Object> second = Object::Create("B", Object::Create("A"));
    // The newcomer loses: its whole object is destroyed, not just the component, and the error
    // gives the object's path.
    second->AddComponent<Lonely>();
    EXPECT_TRUE(second->IsDestroyed());
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::ContainsRegex("Lonely already exists. Destroying \".*/A/B\"")));
    EXPECT_EQ(Lonely::Instance(), first);

    first->Owner().Destroy();
    RunFrames();
    // Losing the object does not end the holder, which still supplies an instance; after Quit it
    // supplies none.
    EXPECT_TRUE(Lonely::Instance());
    Engine::Get().Quit();
    EXPECT_FALSE(Lonely::Instance());
}

} // namespace
} // namespace Dasko::Sdk::MediationMax
