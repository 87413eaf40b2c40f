/*
 * Drives the start of the SDK from the first scene to ready ads, against a local server or with
 * none. The first phase gathers the player's consents; after it the variables are fetched and the
 * ads are created, and the bridge reports itself initialised last. The tests hold one step back,
 * such as the consent answer, the network link or a component's report, and check what has and has
 * not happened by then. Files, preferences and providers must be in place before the start, which
 * reads them as it runs.
 */
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/platform/network.h"
#include "engine/platform/preferences.h"
#include "remote_config/live_ops_server.h"
#include "remote_config/polytrial/polytrial_service.h"
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/logging/logger_config.h"
#include "remote_config/startup/identifiers.h"
#include "remote_config/startup/initialization_status.h"
#include "remote_config/startup/privacy_service.h"
#include "remote_config/startup/sdk_startup.h"
#include "services/analytics/dasko_tolva.h"
#include "services/sdk_ads/ad_waterfall.h"
#include "support/engine_test.h"

namespace Dasko::Sdk {
namespace {

using DaskoGames::Vireo::PolytrialService;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Store = DaskoGames::Vireo::Config;
using Texts = DaskoGames::Vireo::DynamicVariable<std::string>;

/// A consent form that the player answers when the test says so. It comes second to the game's own, which keeps
/// Tracking.
struct ConsentForm : IConsentProvider {
    // Static because the provider is registered by type and the test holds no instance of it, so
    // this is how a test answers the form.
    static inline TaskSource<> s_answer;
    ConsentStatus status = ConsentStatus::NotDetermined;

    std::vector<ConsentKind> SupportedConsents() const override {
        return {ConsentKind::TermsAndConditions, ConsentKind::Tracking};
    }
    Task<> Initialize() override { co_return; }
    bool IsApplicable(ConsentKind) const override { return true; }
    ConsentStatus Status(ConsentKind) const override { return status; }
    bool HasManagementScreen() const override { return true; }
    Task<> Ask(ConsentKind) override {
        co_await s_answer.GetTask();
        // The form ends in Denied and the management screen in Granted, so a recorded list of
        // statuses shows which of the two caused a change.
        status = ConsentStatus::Denied;
    }
    Task<> OpenManagementScreen() override {
        status = ConsentStatus::Granted;
        co_return;
    }
};

class SdkStart : public EngineTest {
protected:
    // The variable may be left over from the shell or from another test in the same process, and
    // would then point the start at a different host.
    SdkStart() { unsetenv("HOLDFAST_LIVEOPS_HOST"); }

    // The service is replaced before the start that uses it. Five frames let pending tasks
    // advance; a test that waits for more polls with RunUntil.
    void StartWithServer() {
        PolytrialService::ReplaceInstance(server.ClientConfig());
        SdkStartup::OnFirstSceneLoaded();
        RunFrames(5);
    }

    LiveOpsServer server;
};

TEST_F(SdkStart, AsShippedItIsReadyAtOnceAndSilently) {
    SdkStartup::OnApplicationLoad();
    SdkStartup::OnFirstSceneLoaded();
    EXPECT_TRUE(Store::Initialized());
    EXPECT_TRUE(DaskoTolva::Bridge().IsPreInitializationCompleted());
    EXPECT_NE(DaskoTolva::Ads(), nullptr);
    EXPECT_FALSE(DataPrivacy::Manager::IsGdprProtectedRegion());
    // Variables and ads are checked with no time passed, but the bridge is given six seconds,
    // longer than the five or so of the grace period measured in the last test here.
    RunSeconds(6);
    EXPECT_TRUE(DaskoTolva::Bridge().IsInitialized());
    EXPECT_THAT(TakeWarnings(), IsEmpty());
}

TEST_F(SdkStart, BrokenShippedFilesAreLoggedAndReadinessStillComes) {
    WriteAsset("streaming/Dasko/Configuration/Catalog.json", "{ broken");
    WriteAsset("streaming/Poly-Trial/default-response-data.json", "{ broken");
    SdkStartup::OnApplicationLoad();
    SdkStartup::OnFirstSceneLoaded();
    RunFrames(2);
    EXPECT_TRUE(Store::Initialized());
    EXPECT_NE(DaskoTolva::Ads(), nullptr);
    // The order counts: the catalog's error has to come before the one about the shipped default.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("catalog"), HasSubstr("shipped default")));
}

TEST_F(SdkStart, AServedVariablePatchesTheCatalogThroughItsBinding) {
    // LEVELS and FILTER both reach DefaultAllowedLogLevels, one with 8 and the other with 0, so
    // the level expected below also fixes which of them prevails. The served names differ from the
    // bound ones in case, and i_levels carries a prefix as well.
    WriteAsset("streaming/Dasko/Configuration/Catalog.json", R"({"sdk-poly-trial-bindings": {"Bindings": [
        {"PolytrialVariableName": "LEVELS", "ConfigId": "sdk-logger", "ConfigPropertyPath": "LogFilter.DefaultAllowedLogLevels"},
        {"PolytrialVariableName": "FILTER", "ConfigId": "sdk-logger", "ConfigPropertyPath": "LogFilter"},
        {"PolytrialVariableName": "WATERFALL", "ConfigId": "sdk-ads-rewarded-waterfall", "ConfigPropertyPath": ""}]}})");
    server.Serve({LiveOpsServer::Configuration(
        "h", R"({"i_levels": 8, "Filter": {"DefaultAllowedLogLevels": 0, "CategorySpecificFilters": {"X": 1}},
                 "Waterfall": "{\"MaxWaterfallAttempts\": 7}"})")});
    StartWithServer();
    const auto config = Configuration::Config::GetHandle<LoggerConfig>()->Config();
    EXPECT_EQ(config->LogFilter.DefaultAllowedLogLevels, LogLevels::Error);
    EXPECT_THAT(config->LogFilter.CategorySpecificFilters, ElementsAre(testing::Pair("X", LogLevels::Trace)));
    EXPECT_EQ(Configuration::Config::GetHandle<Ads::RewardedWaterfallConfig>()->Config()->MaxWaterfallAttempts, 7)
        << "A text that holds an object counts as the object";
    EXPECT_EQ(server.TakeRequests().at(0)["di"], Preferences::GetString("dt_dasko_id"));
}

TEST_F(SdkStart, AServerOnThisMachineNeedsNoNetworkLink) {
    for (const auto& [url, needsNetwork] : {std::pair{"http://127.0.0.1:80", false},
                                            {"https://localhost", false},
                                            {"https://config.example.com", true},
                                            {"", false}})
        EXPECT_EQ(NeedsNetwork(url), needsNetwork) << url;
}

TEST_F(SdkStart, AdsWaitForTheNetworkButTheVariablesDoNot) {
    Network::Simulate(Reachability::NotReachable);
    server.Stop();
    StartWithServer();
    EXPECT_TRUE(Store::Initialized());
    EXPECT_NE(DaskoTolva::Ads(), nullptr);
    // Twenty seconds is far beyond the grace period, so a missing link is not something the start
    // gives up waiting for in that time. Once the link is back, the bridge has eight seconds to
    // finish.
    RunSeconds(20);
    EXPECT_FALSE(DaskoTolva::Bridge().IsInitialized());
    Network::Simulate(Reachability::LocalNetwork);
    EXPECT_TRUE(RunUntil([] { return DaskoTolva::Bridge().IsInitialized(); }, 3 + 5));
}

TEST_F(SdkStart, NothingIsSentBeforeThePlayerHasAnswered) {
    ReflectionUtility::Register<ConsentForm, IConsentProvider>();
    std::vector<ConsentStatus> terms;
    PrivacyService::ConsentStatusChanged.Add([&](ConsentKind kind, ConsentStatus status) {
        if (kind == ConsentKind::TermsAndConditions)
            terms.push_back(status);
    });
    StartWithServer();
    // The form is still unanswered here, so an early request would show up in this list.
    EXPECT_THAT(server.TakeRequests(), IsEmpty());
    ConsentForm::s_answer.SetResult();
    ASSERT_TRUE(RunUntil(&Store::Initialized));

    // The form would have answered Denied; Granted shows that the game's own provider was asked
    // about tracking. No provider in this test supports the age consent, so it stays undetermined.
    EXPECT_EQ(PrivacyService::GetConsentStatus(ConsentKind::Tracking), ConsentStatus::Granted);
    EXPECT_EQ(PrivacyService::GetConsentStatus(ConsentKind::AboveRequiredAge), ConsentStatus::NotDetermined);
    EXPECT_TRUE(PrivacyService::RequiresConsentManagement(ConsentKind::TermsAndConditions));
    // Opens the form's management screen, which adds the second entry, Granted, to the recorded
    // terms.
    DataPrivacy::Manager::ShowDataPrivacySettings();
    EXPECT_THAT(terms, ElementsAre(ConsentStatus::Denied, ConsentStatus::Granted));
}

TEST_F(SdkStart, AFailedFirstPhaseLeavesTheDevicesValuesAndSendsNothing) {
    WriteAsset("streaming/Poly-Trial/default-response-data.json", R"({"ConfigHash": "s", "Config": {"A": "1"}})");
    ReflectionUtility::Register<ConsentForm, IConsentProvider>();
    // The failure is set before the start, so the form's Ask throws as soon as it waits for the
    // answer.
    ConsentForm::s_answer.SetException(std::make_exception_ptr(std::runtime_error("no form")));
    StartWithServer();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Dasko SDK first phase of initialization failed.")));
    // The shipped file calls the variable A, and asking for S_A finds it. The defaults are
    // therefore loaded even though the first phase failed.
    EXPECT_EQ(Texts::TryGet("S_A"), "1");
    EXPECT_THAT(server.TakeRequests(), IsEmpty());
    EXPECT_EQ(DaskoTolva::Ads(), nullptr);
}

TEST_F(SdkStart, ThePrivacySceneGivesWayToTheNextOnceTheConsentsAreIn) {
    ReflectionUtility::Register<ConsentForm, IConsentProvider>();
    WriteAsset("streaming/Dasko/Configuration/Catalog.json",
               R"({"dasko-privacy-config": {"PrivacySceneName": "Privacy"}})");
    WriteAsset("scenes/Privacy.json", R"({"children": []})");
    WriteAsset("scenes/Next.json", R"({"children": []})");
    Options().scenes = {"Privacy", "Next"};
    // The scene list and the catalog are written first, because the restarted engine is the one
    // that has to see them.
    RestartEngine();
    Scenes::SetActive(Scenes::Load("Privacy"));
    const Ref<Scene> privacy = Scenes::Active();
    std::string activeAtTheEnd;
    // The name is taken inside the event, which proves that the next scene is already active when
    // the event fires and not merely some time later.
    PrivacyService::PrivacyFlowCompleted.Add(this, [&] { activeAtTheEnd = Scenes::Active()->Name(); });

    StartWithServer();
    EXPECT_EQ(Scenes::Active(), privacy);
    ConsentForm::s_answer.SetResult();
    ASSERT_TRUE(RunUntil(&Store::Initialized));
    EXPECT_EQ(activeAtTheEnd, "Next");
    // A Ref turns false once its object is gone, so the privacy scene was unloaded and not just
    // deactivated.
    EXPECT_FALSE(privacy);
}

TEST_F(SdkStart, TheAdvertisingIdNeedsConsentAndAPhone) {
    Preferences::SetString("dt_dasko_id", "mine");
    // A blank id counts as missing. It is replaced by a new one of 36 characters, the length of a
    // GUID in text form, and the install is taken as fresh.
    Preferences::SetString("da_install_id", " ");
    Identifiers::Initialize();
    EXPECT_TRUE(Identifiers::IsFreshInstall());
    EXPECT_EQ(Preferences::GetString("da_install_id").size(), 36u);

    // Consent on a desktop and a phone without consent both keep the stored id; only the two
    // together switch to the advertising id.
    Identifiers::UpdateDeviceIdentifiers(true, Platform::Linux);
    EXPECT_EQ(Identifiers::GetUserId(), "mine");
    Identifiers::UpdateDeviceIdentifiers(false, Platform::Android);
    EXPECT_EQ(Identifiers::GetUserId(), "mine");
    Identifiers::UpdateDeviceIdentifiers(true, Platform::Android);
    EXPECT_EQ(Identifiers::GetUserId(), Device::AdvertisingId());
    Identifiers::UseDaskoGamesIdOnEveryPlatform();
    EXPECT_EQ(Identifiers::GetUserId(), "mine");
}

TEST_F(SdkStart, AComponentThatNeverReportsCostsOnlyTheGracePeriod) {
    InitializationStatus status;
    int completions = 0;
    status.Completed.Add([&] { ++completions; });
    status.RegisterComponents(2);
    status.ReportComponentInitialized();
    status.StartGracePeriod();
    // The two waits add up to 4.9 and 5.1 seconds, on either side of a five second grace period.
    // The late report afterwards would bring the count to two, but completion must be raised just
    // once.
    RunSeconds(4.9);
    EXPECT_EQ(completions, 0);
    RunSeconds(0.2);
    EXPECT_EQ(completions, 1);
    status.ReportComponentInitialized();
    EXPECT_EQ(completions, 1);
}

} // namespace
} // namespace Dasko::Sdk
