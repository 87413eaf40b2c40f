#include "engine/platform/device.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "services/mediation/mediation_test.h"
#include "services/mediation/monitors/ad_monitor_bundles.h"
#include "services/mediation/monitors/pre_initialization.h"
#include "services/mediation/platform/local_ad_quality_sdk.h"
#include "services/mediation/platform/local_pre_bidding_sdk.h"
#include "services/sdk_ads/dummy/dummy_ad_pages.h"

namespace Dasko::Sdk::MediationMax {
namespace {

using testing::AllOf, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::Key, testing::SizeIs;

class AdMonitors : public MediationTest {
protected:
    static LocalAdQualitySdk& Quality() { return LocalAdQualitySdk::Get(); }
    static LocalPreBiddingSdk& Bidder() { return LocalPreBiddingSdk::Get(); }

    void SwitchQualityOn(const std::string& more = "") {
        WriteCatalog(R"("appharbr-sdk-config": {"Enabled": true, "AndroidApiKey": "key")" + more + "}");
    }

    static const auto& HandedOver(AdFormat format, const std::string& unit) {
        return Mediation().GetUnit(format, unit).LocalExtraParameters;
    }
};

struct Faulty final : IRewardedAdMonitor {
    explicit Faulty(const char* message) : reason(message) {}

    Task<> Initialize() override { throw std::runtime_error(reason); }
    Task<> BeforeAdLoadAsync(std::string) override { throw std::runtime_error(reason); }
    Task<bool> ValidateAdLoadAsync(std::string) override { throw std::runtime_error(reason); }
    bool ValidateAdCanShow(const std::string&) override { throw std::runtime_error(reason); }
    void AdLoadConsumed(const std::string&) override { throw std::runtime_error(reason); }

    std::string reason;
};

struct Picky final : IRewardedAdMonitor {
    Task<> BeforeAdLoadAsync(std::string) override { return Delay(0.5); }
    Task<bool> ValidateAdLoadAsync(std::string unit) override { co_return ValidateAdCanShow(unit); }
    bool ValidateAdCanShow(const std::string& unit) override {
        ++questions;
        return unit == "good";
    }

    int questions = 0;
};

TEST_F(AdMonitors, ABundleAsksEveryMonitorAndCountsAFailingOneAsConsenting) {
    const auto last = std::make_shared<Picky>();
    const RewardedAdMonitorBundle bundle(
        {std::make_shared<Faulty>("first"), std::make_shared<Picky>(), std::make_shared<Faulty>("second"), last},
        LoggerFactory::Create("test"));

    const Task<> prepared = bundle.BeforeAdLoadAsync("good");
    RunSeconds(0.4);
    EXPECT_FALSE(prepared.IsDone());
    RunSeconds(0.2);
    EXPECT_TRUE(prepared.IsDone()) << "the two waits run side by side";
    EXPECT_THAT(Errors(), ElementsAre(AllOf(HasSubstr("Error while calling IRewardedAdMonitor.BeforeAdLoadAsync"),
                                            HasSubstr("first"))));

    Await(bundle.Initialize());
    for (const std::string unit : {"good", "bad"}) {
        EXPECT_EQ(Await(bundle.ValidateAdLoadAsync(unit)), unit == "good");
        EXPECT_EQ(bundle.ValidateAdCanShow(unit), unit == "good");
    }
    bundle.AdLoadConsumed("good");
    EXPECT_EQ(last->questions, 4);
    EXPECT_THAT(Errors(), AllOf(SizeIs(12), testing::Each(HasSubstr("Exception while calling IRewardedAdMonitor."))));
}

TEST_F(AdMonitors, AsShippedTheyStartNothingAndLetEverythingPass) {
    Start();
    Quality().BlockedUnits = {"bad"};
    Bidder().BidRequested.Add([] { ADD_FAILURE(); });
    EXPECT_TRUE(Await(rewarded->LoadAdAsync("bad")));
    EXPECT_TRUE(Await(banner->LoadAdAsync("bad", "", {})));
    EXPECT_FALSE(Quality().IsStarted() || Bidder().GetSettings().AppId);
    EXPECT_THAT(Errors(), IsEmpty());
    EXPECT_THAT(TakeWarnings(), IsEmpty());
}

TEST_F(AdMonitors, ABlockedAdIsNeverShown) {
    SwitchQualityOn();
    Start();
    Quality().BlockedUnits = {"rv", "strip"};
    EXPECT_FALSE(Await(rewarded->LoadAdAsync("rv")));
    EXPECT_FALSE(Await(banner->LoadAdAsync("strip", "", {})));
    EXPECT_FALSE(Quality().IsWatching(AdFormat::Banner, "strip"));

    ASSERT_TRUE(Await(interstitial->LoadAdAsync("late")));
    Quality().BlockedUnits = {"late"};
    Names failedPlacements;
    interstitial->AdShowFailed.Add([&](const IAdInfo& info) { failedPlacements.push_back(info.PlacementName); });
    interstitial->ShowAd("late", "here");
    EXPECT_THAT(failedPlacements, ElementsAre("here"));
    EXPECT_FALSE(Scenes::FindFirst<Ads::Dummy::DummyFullScreenAd>());

    Names blocked;
    for (const JsonToken& event : Tracked("appharbr_ad_blocked"))
        blocked.push_back(event["ad_type"].ToText() + " " + event["ad_unit_id"].ToText());
    EXPECT_THAT(blocked, ElementsAre("Rewarded rv", "Banner strip", "Interstitial late"));
    EXPECT_TRUE(Await(rewarded->LoadAdAsync("rv"))) << "the next load gets a verdict of its own";
}

TEST_F(AdMonitors, ALoadThatAwaitsItsVerdictIsNotStrandedByTheNext) {
    SwitchQualityOn();
    Start();
    const Task<bool> video = rewarded->LoadAdAsync("rv");
    const Task<bool> strip = banner->LoadAdAsync("strip", "", {});
    RunFrames();
    ASSERT_FALSE(video.IsDone() || strip.IsDone());
    const Task<bool> nextStrip = banner->LoadAdAsync("strip", "", {});
    EXPECT_TRUE(Await(rewarded->LoadAdAsync("rv")));
    EXPECT_TRUE(Await(video));
    EXPECT_THROW(Await(strip), Cancelled);
    EXPECT_TRUE(Await(nextStrip));
    EXPECT_TRUE(banner->CanShowAd("strip"));
}

TEST_F(AdMonitors, AFormatThatIsOffOrAStartThatFailsHoldsNothingBack) {
    struct Case {
        const char* document;
        std::optional<std::string> startError;
        const char* error;
    };
    const Case cases[] = {
        {R"("AndroidApiKey": "key", "MonitorBannerAds": false)", {}, nullptr},
        {R"("IosApiKey": "key")", {}, "AndroidApiKey not set in AppHarbrSdkConfig."},
        {R"("AndroidApiKey": "key")", "", "AppHarbr initialization failed with error: "},
    };
    for (const auto& [document, startError, error] : cases) {
        SCOPED_TRACE(document);
        WriteCatalog(fmt::format(R"("appharbr-sdk-config": {{"Enabled": true, {}}})", document));
        Restart();
        Quality().StartError = startError;
        Quality().BlockedUnits = {"rv", "strip"};
        StartProviders();
        EXPECT_TRUE(Await(banner->LoadAdAsync("strip", "", {})));
        EXPECT_EQ(Await(rewarded->LoadAdAsync("rv")), error != nullptr);
        if (error)
            EXPECT_THAT(Errors(), ElementsAre(HasSubstr(error)));
    }
}

TEST_F(AdMonitors, ABidComesBeforeEachBannerLoadAndTheFirstLoadOfAnyOtherUnit) {
    WriteAsset("resources/dasko_data.json", R"({"applovin_amazon.s_android_app_id": "app",
        "applovin_amazon.s_android_rewarded_video_ad_unit_id": "video",
        "applovin_amazon.s_android_interstitial_ad_unit_id": "",
        "applovin_amazon.s_android_banner_ad_unit_id": "band"})");
    Start();
    EXPECT_EQ(Bidder().GetSettings().AppId, "app");
    EXPECT_EQ(Bidder().GetSettings().IsTesting, Device::IsDevelopmentBuild());
    Bidder().SlotsWithoutBid = {"band"};
    Names requests;
    Bidder().BidRequested.Add([&](const BidSlot& slot) {
        requests.push_back(fmt::format("{} {}x{}", slot.SlotId, slot.Width, slot.Height));
    });
    Mediation().LoadRequested.Add([](const std::string& unit) {
        if (unit == "rv")
            EXPECT_THAT(HandedOver(AdFormat::Rewarded, unit), ElementsAre(Key("amazon_ad_response")));
    });

    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(Await(rewarded->LoadAdAsync("rv")));
        EXPECT_TRUE(Await(interstitial->LoadAdAsync("is")));
        EXPECT_TRUE(Await(banner->LoadAdAsync("strip", "", {})));
    }
    EXPECT_THAT(requests, ElementsAre("video 320x480", "band 320x50", "band 320x50"));
    EXPECT_THAT(HandedOver(AdFormat::Banner, "strip"), ElementsAre(Key("amazon_ad_error")));
    EXPECT_THAT(HandedOver(AdFormat::Interstitial, "is"), IsEmpty());
    EXPECT_THAT(TakeWarnings(), ElementsAre(HasSubstr("Amazon Interstitial Ad Unit ID is empty. Skipping load...")));
}

struct Network final : AppLovinPreInitializationService {
    Network(std::string name, std::vector<std::string>& calls)
        : AppLovinPreInitializationService(std::move(name)), calls(calls) {}

    void BeforeInitialization() override { calls.push_back(ServiceName() + " start"); }
    Task<> BeforeBannerLoad(std::string unit) override { return Note("banner " + unit); }
    Task<> BeforeRewardedVideoLoad(std::string unit) override { return Note("video " + unit); }
    Task<> BeforeInterstitialLoad(std::string unit) override {
        if (ServiceName() == "one")
            throw std::runtime_error("not today");
        return Note("interstitial " + unit);
    }

    Task<> Note(std::string call) {
        co_await Delay(0.1);
        calls.push_back(ServiceName() + " " + call);
    }

    std::vector<std::string>& calls;
};

TEST_F(AdMonitors, PreInitializationServicesAreToldOnceAndAwaitedBeforeEachLoad) {
    Restart();
    Names calls;
    for (const char* name : {"one", "two"})
        AppLovinPreInitializationService::Subscribers().push_back(std::make_shared<Network>(name, calls));
    StartProviders();
    Mediation().LoadRequested.Add([&](const std::string& unit) { calls.push_back("load " + unit); });
    EXPECT_TRUE(Await(rewarded->LoadAdAsync("a")));
    EXPECT_TRUE(Await(interstitial->LoadAdAsync("b")));
    EXPECT_TRUE(Await(banner->LoadAdAsync("c", "", {})));
    EXPECT_THAT(calls, ElementsAre("one start", "two start", "one video a", "two video a", "load a",
                                   "two interstitial b", "load b", "one banner c", "two banner c", "load c"));
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("preloading Interstitial ad with pre-initialization service one")));
}

} // namespace
} // namespace Dasko::Sdk::MediationMax
