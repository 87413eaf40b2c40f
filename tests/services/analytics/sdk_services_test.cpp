#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "remote_config/startup/privacy_service.h"
#include "services/ads/ads_test.h"
#include "services/analytics/analytics.h"
#include "services/analytics/analytics_database.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/attribution/attribution_ad_view.h"
#include "services/analytics/attribution/attribution_events.h"
#include "services/analytics/event_sampler.h"
#include "services/analytics/events/game_events.h"
#include "services/analytics/gameplay_clock.h"
#include "services/analytics/session_analytics.h"
#include "services/analytics/stored_numbers.h"
#include "services/analytics/vendors/facebook_implementation.h"
#include "services/analytics/vendors/local_vendor_sdks.h"
#include "services/mediation/platform/local_mediation_sdk.h"

namespace Dasko::Sdk {
namespace {

using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

class SdkReports : public AdsTest {
protected:
    using Texts = std::vector<std::string>;

    ~SdkReports() override {
        ApplicationInfo::IsEditor = false;
        DaskoBridge::UseManualInitialization = false;
    }

    /// "name arguments" of the calls whose name begins so.
    static Texts Heard(const LocalVendorSdk& vendor, std::string_view prefix) {
        Texts calls;
        for (const auto& call : vendor.Calls()) {
            if (call.Name.starts_with(prefix))
                calls.push_back(call.Name + " " + call.Arguments.Dump());
        }
        return calls;
    }
    static Texts Game(std::string_view prefix) { return Heard(LocalGameAnalyticsSdk::Get(), prefix); }
    static Texts App(std::string_view prefix) { return Heard(LocalAppAnalyticsSdk::Get(), prefix); }
    static Texts Attribution(std::string_view prefix) { return Heard(LocalAttributionSdk::Get(), prefix); }

    void Restart() {
        CrashAndRestartGame();
        ASSERT_TRUE(RunUntil([] { return DaskoTolva::Bridge().IsInitialized(); }, 1));
    }
    void Reinstall() {
        Preferences::RemoveAll();
        Restart();
    }
    static void StayAway(double seconds) {
        Engine::Get().NotifyPause(true);
        Calendar::Advance(TimeSpan::FromSeconds(seconds));
        Engine::Get().NotifyPause(false);
    }
    void WatchVideo() {
        WaitForAds();
        Ads().ShowRewardedAd([](Rewarded) {}, "gift");
        EndAd("grant-reward-button");
    }
};

TEST_F(SdkReports, TwoVideosReachEveryServiceAndAreCountedAcrossARestart) {
    Preferences::RemoveAll();
    RestartEngine();
    BootGame();
    WatchVideo();
    WatchVideo();
    EXPECT_THAT(Game("Rewarded:FirstWatched").size(), 2u);
    EXPECT_THAT(Game("Rewarded:Taken"),
                ElementsAre("Rewarded:Taken:No_Placement:1 0.0", "Rewarded:Taken:No_Placement:1 0.0"));
    EXPECT_THAT(App("Rewarded_Taken"), Contains(R"(Rewarded_Taken_No_Placement_1 {"post_score":0.0})").Times(2));
    EXPECT_THAT(App("ad_impression"), Contains(HasSubstr(R"("ad_format":"rewarded_video")")).Times(2));
    EXPECT_THAT(Attribution("TrackAdRevenue"), Contains(HasSubstr("applovin_max_sdk")).Times(2));
    EXPECT_THAT(Attribution("af_ad_view"), Contains(HasSubstr(R"("revenue":"0","currency":"USD")")).Times(2));
    EXPECT_EQ(Attribution("rv_watched").size(), 2u);
    EXPECT_EQ(Attribution("count_2rv_watched").size(), 1u);
    EXPECT_EQ(LocalAppAnalyticsSdk::Get().CrashKeys.Find("Current Active Scene")->ToText(), "MainScene");

    BootGame();
    EXPECT_EQ(Analytics::Ads().RewardedAdsWatched(), 2);
    WatchVideo();
    EXPECT_THAT(Game("Rewarded:FirstWatched"), ElementsAre(HasSubstr("FirstWatchedSession:No_Placement")));

    // The segmentation measures them in the lobby of the tenth level.
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    Shortcuts::GameStateManager().SetState(EGameState::VICTORY);
    Shortcuts::LevelManager().SetCurrentLevelIndex(9);
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
    EXPECT_EQ(Shortcuts::SaveData().RVWatched, 3);
    EXPECT_FALSE(std::filesystem::exists(Files::DataFolder() / "Dasko" / "DaskoAnalytics"));
    EXPECT_THAT(TakeWarnings(), IsEmpty());
}

TEST_F(SdkReports, OnlyALongAbsenceEndsASessionAndOneLoopWatchesTheNetwork) {
    Reinstall();
    Engine::Get().NotifyPause(false);
    StayAway(0);
    StayAway(600);
    EXPECT_THAT(Game("GameLaunched"), ElementsAre("GameLaunched 0.0"));
    EXPECT_THAT(Game("Session"), ElementsAre("Session:1:Started 0.0"));

    // A loop left over from before the pause would look 5 s after it.
    RunSeconds(5);
    StayAway(660);
    EXPECT_THAT(Game("Session"),
                ElementsAre("Session:1:Started 0.0", "Session:1:Played 5.0", "Session:2:Started 11.0"));
    RunSeconds(9);
    EXPECT_THAT(Game("NetworkReachability"), IsEmpty());
    RunSeconds(2);
    EXPECT_THAT(Game("NetworkReachability"), ElementsAre("NetworkReachability:Reachable 0.0"));

    Audio::SetMasterVolume(0);
    Audio::SetMasterVolume(0);
    EXPECT_THAT(Game("Audio"), ElementsAre("Audio:Unmuted 0.0", "Audio:Muted 0.0"));

    Preferences::SetInt(AnalyticsHelper::SESSION_NUMBER_KEY, 99);
    StayAway(660);
    EXPECT_THAT(Game("Session:100"), IsEmpty());
    EXPECT_EQ(Preferences::GetInt(AnalyticsHelper::SESSION_NUMBER_KEY), 100);
}

TEST_F(SdkReports, DamagedStoredValuesCountAsAbsent) {
    for (const char* damage : {"soon", "-9223372036854775808"}) {
        Preferences::RemoveAll();
        for (const char* key :
             {GameplayClock::CurrentGameplayTimeKey, AnalyticsHelper::LAST_APPLICATION_PAUSE_TIMESTAMP_KEY,
              AttributionEventCounter::DATA_STORAGE_KEY, AttributionEventCounter::INSTALL_DATE_STORAGE_KEY})
            Preferences::SetString(key, damage);
        Restart();
        EXPECT_THAT(Game("Session"), ElementsAre("Session:1:Started 0.0"));
        EXPECT_EQ(Analytics::GameplayClock().GetTotalGameplaySeconds(), 0);
    }
    AnalyticsData data;
    EXPECT_THROW(data.Populate(R"({"AdsHistory": {"RewardedAdsWatched": 3}, "LevelHistory": 4})"), JsonException);
    EXPECT_EQ(data.AdsHistory.RewardedAdsWatched, 0);
}

TEST_F(SdkReports, AMilestoneIsSentOnceInAnInstallation) {
    Reinstall();
    Preferences::SetString(AttributionEventCounter::DATA_STORAGE_KEY, "3|12|40|25|0");
    Preferences::SetString(AttributionEventCounter::INSTALL_DATE_STORAGE_KEY,
                           DateTime::Now().AddDays(-9).ToString().substr(0, 10));
    Restart();
    EXPECT_THAT(Attribution("Retention"), ElementsAre(HasSubstr("Retention_D7")));
    AttributionEventCounter::SetValue(AttributionEventCounter::SessionTime, 20);
    EXPECT_THAT(Attribution("Session_time"), IsEmpty());
    EXPECT_EQ(Preferences::GetString(AttributionEventCounter::DATA_STORAGE_KEY), "9|12|40|25|0");
    EXPECT_THROW(AttributionEventCounter::IncrementValue(AttributionEventCounter::Retention), std::invalid_argument);
}

TEST_F(SdkReports, AdViewsAddUpToTheCadenceEvenWhenItHasBeenLowered) {
    WriteCatalog(
        R"("sdk-attribution-ad-view": {"BannerSettings": null, "InterstitialSettings": {"Cadence": 3, "RevenueThreshold": 0.01}})");
    Reinstall();
    AttributionAdViewEventManager manager(Configuration::Config::GetHandle<AttributionConfig>());
    const auto show = [&manager](const char* adType, double revenue, int times, const char* currency = "USD") {
        AdRevenueData data;
        data.AdType = adType;
        data.Currency = currency;
        data.Revenue = revenue;
        for (int i = 0; i < times; ++i)
            manager.OnAdRevenue(data);
    };
    show("interstitial", 0.001, 3);
    show("interstitial", 0.004, 3);
    Preferences::SetInt("dasko_interstitial_accumulated_display", 7);
    Preferences::SetString("dasko_interstitial_accumulated_revenue", "much");
    show("interstitial", 0.5, 1);
    show("banner", 1e-7, 1);
    EXPECT_THAT(Attribution("af_ad_view"),
                ElementsAre(HasSubstr(R"("0.012")"), HasSubstr(R"("0.5")"), HasSubstr(R"("0.0000001")")));

    show("interstitial", 0.25, 2);
    show("interstitial", 1, 3, "EUR");
    const std::vector<std::string> reports = Attribution("af_ad_view");
    ASSERT_EQ(reports.size(), 5u);
    EXPECT_THAT(reports[3], HasSubstr(R"("0.5","currency":"USD")")) << "The sum in the old currency was lost";
    EXPECT_THAT(reports[4], HasSubstr(R"("3","currency":"EUR")"));
    EXPECT_EQ(DecimalText(-1.25e20), "-125000000000000000000");
    EXPECT_EQ(DecimalText(1e300), "79228162514264337593543950335");
}

TEST_F(SdkReports, TheFirstPatternThatCompilesAndMatchesDecidesButRevenueAlwaysPasses) {
    WriteCatalog(R"("sdk-attribution-sampling": {"DefaultSampling": -1},
        "sdk-analytics-sampling": {"Overrides": [{"EventMatchRegex": "(", "Sampling": -1}, {"Sampling": -1},
            {"EventMatchRegex": "kept", "Sampling": 1}, {"EventMatchRegex": "^x_", "Sampling": -1}]})");
    Restart();
    for (const char* name : {"x_kept", "x_dropped", "xylophone"}) {
        Analytics::DesignEvent(name);
        DaskoTolva::Bridge().TrackAttributionEvent(name);
    }
    AdRevenueData revenue;
    revenue.AdPlatform = "Holdfast Ads";
    DaskoTolva::Bridge().TrackAdRevenue(revenue);
    EXPECT_THAT(Game("x"), ElementsAre("x_kept 0.0", "xylophone 0.0"));
    EXPECT_THAT(Attribution("x"), IsEmpty());
    EXPECT_THAT(Attribution("TrackAdRevenue"), ElementsAre(HasSubstr("holdfast_sdk")));
    RunFrames(2);
    EXPECT_THAT(TakeWarnings(), Contains(HasSubstr("sampling pattern")));
}

TEST_F(SdkReports, LevelsAndItemsHaveTheirOwnFormsInTheGameAnalytics) {
    Restart();
    AnalyticsEventTracker::Track<LevelFailed>(4);
    AnalyticsEventTracker::Track<LevelFirstCompletion>(4, 30.f, 2);
    AnalyticsEventTracker::Track<ItemConsumed>("key");
    EXPECT_THAT(Game("Level"),
                ElementsAre(R"(Level_4 {"status":3,"score":0})", "Levels:Duration:4 30.0", "Levels:Attempts:4 2.0"));
    EXPECT_THAT(Game("NewResourceEvent"), ElementsAre(HasSubstr(R"("flow":2,"currency":"item")")));
    EXPECT_THAT(Game("SetEnabledEventSubmission"), ElementsAre("SetEnabledEventSubmission true"));
}

TEST_F(SdkReports, AWithdrawnConsentReachesTheServicesThatItConcerns) {
    Restart();
    const auto social = [](std::string_view prefix) { return Heard(LocalSocialNetworkSdk::Get(), prefix); };
    const auto grantedThenWithdrawn = ElementsAre(testing::EndsWith(" true"), testing::EndsWith(" false"));

    PrivacyService::ConsentStatusChanged(ConsentKind::Tracking, ConsentStatus::Denied);
    EXPECT_THAT(Game("SetEnabledEventSubmission"), grantedThenWithdrawn);
    EXPECT_THAT(App("SetAnalyticsCollectionEnabled"), grantedThenWithdrawn);
    EXPECT_THAT(social("SetAutoLogAppEventsEnabled"), grantedThenWithdrawn);
    EXPECT_THAT(social("SetAdvertiserTrackingEnabled"), ElementsAre(testing::EndsWith(" true")));
    EXPECT_EQ(Attribution("TrackThirdPartySharing").size(), 2u);

    PrivacyService::ConsentStatusChanged(ConsentKind::AdsTailoring, ConsentStatus::Restricted);
    EXPECT_THAT(social("SetAdvertiserTrackingEnabled"), grantedThenWithdrawn);
    EXPECT_THAT(social("SetAdvertiserIdCollectionEnabled"), grantedThenWithdrawn);
    EXPECT_THAT(Game("SetEnabledEventSubmission"), grantedThenWithdrawn);
}

TEST_F(SdkReports, ARefusalReachesAServiceThatIsSlowToStart) {
    WriteCatalog(R"("dasko-privacy-config": {"RegionRequiresConsent": true})");
    for (const char* key : {"consent_tracking", "consent_ads_tailoring"})
        Preferences::SetInt(key, static_cast<int>(ConsentStatus::Denied));
    DaskoBridge::UseManualInitialization = true;
    CrashAndRestartGame();
    LocalAppAnalyticsSdk::Get().DependencyCheckSeconds = 1;
    DaskoTolva::Bridge().Initialize();
    ASSERT_TRUE(RunUntil([] { return DaskoTolva::Bridge().IsInitialized(); }, 3));
    EXPECT_THAT(App("SetAnalyticsCollectionEnabled"), ElementsAre("SetAnalyticsCollectionEnabled false"));
}

TEST_F(SdkReports, ACrashReportKnowsOfAScreenThatABannerHasOpened) {
    EmptyHoldings();
    BootGame();
    Ads().LoadBanner();
    ASSERT_TRUE(RunUntil(IsBannerUp));
    RunFrames(2);
    const auto adType = [] {
        return LocalAppAnalyticsSdk::Get().CrashKeys.Find("Current full screen ad type")->ToText();
    };
    Tap("banner");
    EXPECT_THAT(Game("Banners"), ElementsAre("Banners:Clicked 0.0"));
    EXPECT_EQ(adType(), "None");

    MediationMax::LocalMediationSdk::Get().BannersOpenAScreen = true;
    Tap("banner");
    EXPECT_EQ(adType(), "From banner");
    ASSERT_TRUE(RunUntil([] { return PressablePoint("close-button").has_value(); }, 5));
    Tap("close-button");
    EXPECT_EQ(adType(), "None");
}

TEST_F(SdkReports, AnAuthorsRunHasDummyAdsNoOutsideServiceAndNoSampling) {
    ApplicationInfo::IsEditor = true;
    WriteCatalog(R"("sdk-analytics-sampling": {"DefaultSampling": -1},
        "sdk-attribution-sampling": {"DefaultSampling": -1, "DisableSamplingInEditor": false})");
    RestartEngine();
    BootGame();
    WatchVideo();
    EXPECT_EQ(Sdk().SourceName(), "dummy");
    EXPECT_EQ(Analytics::Ads().RewardedAdsWatched(), 1);
    EXPECT_THAT(Game(""), IsEmpty());
    EXPECT_THAT(App(""), IsEmpty());
    EXPECT_THAT(Attribution(""), IsEmpty());
    EXPECT_EQ(SdkServices::Analytics.size(), 1u) << "The publisher's own pipeline";

    using Configuration::Config;
    EXPECT_FALSE(EventSampler(Config::GetHandle<AnalyticsSamplingConfig>(), 1).IsEventDiscarded("x"));
    EXPECT_TRUE(EventSampler(Config::GetHandle<AttributionSamplingConfig>(), 1).IsEventDiscarded("x"));
}

using SocialNetwork = EngineTest;

TEST_F(SocialNetwork, TheLatestConsentKeptBeforeTheStartHolds) {
    LocalSocialNetworkSdk& vendor = LocalSocialNetworkSdk::Get();
    vendor.AnswersAtOnce = false;
    FacebookImplementation service;
    service.Initialize();
    service.SetAnalyticsTrackingConsentGranted(true);
    service.SetAnalyticsTrackingConsentGranted(false);
    EXPECT_THAT(vendor.Calls(), IsEmpty());
    vendor.FinishInit();
    ASSERT_EQ(vendor.Calls().size(), 3u);
    EXPECT_FALSE(vendor.Calls().back().Arguments.ToBool());
}

} // namespace

} // namespace Dasko::Sdk
