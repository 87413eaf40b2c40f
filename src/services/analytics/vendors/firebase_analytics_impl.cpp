/*
 * Sends analytics events and ad revenue to Firebase, and keeps crash keys that tell what the game
 * was doing when it crashed. Start waits for a dependency check shared across the engine, sets up
 * the keys and then sets m_isInitialized. Until that flag is set, the tracking and consent methods
 * return without sending anything. Scene and ad events then keep the crash keys current without
 * further calls.
 */
#include "services/analytics/vendors/firebase_analytics_impl.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/enum_names.h"
#include "engine/base/strings.h"
#include "engine/platform/device.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_unloading.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "services/analytics/dasko_tolva.h"
#include "services/analytics/vendors/vendor_sdks.h"
#include "services/sdk_ads/ad_providers.h"
#include "services/sdk_ads/adverts.h"

namespace Dasko::Sdk {
namespace {

constexpr const char* kLastNetworkKey = "Last network name";
constexpr const char* kLevelKey = "Current Level";
constexpr const char* kAdTypeKey = "Current full screen ad type";
constexpr const char* kSceneKey = "Current Active Scene";
constexpr const char* kNone = "None";

const bool kRegistered = ReflectionUtility::Register<FirebaseAnalyticsImpl, IDaskoService>();

// Kept as an engine system and not in a bridge object, so that callers of
// FirebaseBridge::Initialize share one check and its result.
struct DependencyCheck final : EngineSystem {
    Task<bool> result;
};

IAppAnalyticsSdk& Vendor() {
    return IAppAnalyticsSdk::Instance();
}

void LogError(std::string message) {
    LoggerFactory::Create(typeid(FirebaseAnalyticsImpl))->LogError(std::move(message));
}

// Turns an exception into a logged error and false, so those who await the shared task need to
// handle only a bool.
Task<bool> CheckDependencies() {
    try {
        const std::string status = co_await Vendor().CheckDependencies();
        if (status == IAppAnalyticsSdk::kAvailable)
            co_return true;
        LogError(fmt::format("Could not resolve all Firebase dependencies: {0}.", status));
    } catch (const std::exception&) {
        LogError("Error while resolving Firebase dependencies.\n" + ExceptionText(std::current_exception()));
    }
    co_return false;
}

void NoteActiveScene() {
    const Ref<Scene> scene = Scenes::Active();
    // Between scenes there may be no active one, and the key then reads "None".
    Vendor().SetCrashKey(kSceneKey, scene ? scene->Name() : kNone);
}

} // namespace

REGISTER_SETTINGS(FirebaseBridgeSettings, "firebase_bridge");

void FirebaseBridgeSettings::Describe(Fields& fields) {
    fields.Optional("EnableDefaultCrashlyticsUserProperties", EnableDefaultCrashlyticsUserProperties);
}

Task<bool> FirebaseBridge::Initialize() {
    Task<bool>& result = Engine::System<DependencyCheck>().result;
    // Only the first call starts the check; later ones get the same task, finished or not.
    if (!result.IsValid())
        result = CheckDependencies();
    return result;
}

Task<> FirebaseAnalyticsImpl::Start(std::function<void()> onInitialized) {
    try {
        // The flag is read after the wait, so a second Start that waited on the same check sees
        // that the first has finished and does not subscribe to the events twice.
        if (!co_await FirebaseBridge::Initialize() || m_isInitialized)
            co_return;
        Vendor().SetVerboseLogging(Device::IsDevelopmentBuild());
        Vendor().SetCrashKey(kLastNetworkKey, kNone);
        if (const auto settings = Shortcuts::Get<FirebaseBridgeSettings>();
            settings && settings->EnableDefaultCrashlyticsUserProperties)
            SetUpCrashKeys();
        // Set last, so an exception during the setup leaves the tracking methods switched off. The
        // callback below runs in that case too.
        m_isInitialized = true;
    } catch (const std::exception&) {
        LogError("Error while initializing Firebase Analytics.\nMake sure google-services.json and "
                 "Google-Services-Info.plist are present in the Assets directory.\n" +
                 ExceptionText(std::current_exception()));
    }
    if (onInitialized)
        onInitialized();
}

void FirebaseAnalyticsImpl::SetUpCrashKeys() {
    // Both keys get a starting value, so a crash before the first ad still shows them.
    Vendor().SetCrashKey(kAdTypeKey, kNone);
    Vendor().SetCrashKey(kLevelKey, kNone);
    NoteActiveScene();
    Scenes::OnLoaded().Add(this, &NoteActiveScene);
    Scenes::OnUnloaded().Add(this, &NoteActiveScene);

    IAdverts* adverts = DaskoTolva::Ads();
    // Without an ads service the ad type simply stays "None", while the scene key is still kept up
    // to date.
    if (!adverts)
        return;
    // Subscribes one handler to each event in the list, and the handler writes the given ad type.
    // It keeps only the pointer, so the text must live as long as the subscription; the literals
    // and kNone used below do.
    const auto note = [this](const char* adType, auto&... events) {
        (events.Add(this, [adType] { Vendor().SetCrashKey(kAdTypeKey, adType); }), ...);
    };
    Ads::IBannerAdProvider& banner = adverts->BannerAdProvider();
    note("From banner", banner.AdScreenPresented);
    // A click clears the key just as closing does, for the other ad formats as well.
    note(kNone, banner.AdScreenDismissed, banner.AdClicked);
    Ads::IInterstitialAdProvider& interstitial = adverts->InterstitialAdProvider();
    note("Interstitial", interstitial.AdShown);
    note(kNone, interstitial.AdClicked, interstitial.AdHidden);
    Ads::IRewardedAdProvider& rewarded = adverts->RewardedAdProvider();
    note("Rewarded Video", rewarded.AdShown);
    // An earned reward also clears the key, even if the video has not been hidden yet.
    note(kNone, rewarded.AdClicked, rewarded.AdHidden, rewarded.AdRewardEarned);
}

void FirebaseAnalyticsImpl::SetAnalyticsTrackingConsentGranted(bool consent) {
    if (m_isInitialized)
        Vendor().SetAnalyticsCollectionEnabled(consent);
}

void FirebaseAnalyticsImpl::TrackErrorEvent(ErrorSeverity severity, const std::string& message) {
    if (m_isInitialized)
        Vendor().LogEvent("ERROR", {{"severity", EnumName(severity)}, {"message", message}});
}

void FirebaseAnalyticsImpl::TrackDesignEvent(const std::string& eventName, std::optional<float> eventValue) {
    // Firebase event names allow letters, digits and underscores but no colons, so "level:3:win"
    // is sent as "level_3_win". A missing value is sent as a score of 0.
    if (m_isInitialized)
        Vendor().LogEvent(Strings::Replace(eventName, ":", "_"), {{"post_score", eventValue.value_or(0)}});
}

void FirebaseAnalyticsImpl::TrackAdRevenue(const AdRevenueData& data) {
    if (!m_isInitialized)
        return;
    // Noted before the events go out, so a crash report names the network of the latest ad that
    // brought revenue.
    Vendor().SetCrashKey(kLastNetworkKey, data.NetworkName);
    // The unit's readable name is preferred, with its id in its place when the name is empty.
    JsonMap parameters{
        {"ad_platform", data.AdPlatform}, {"ad_source", data.NetworkName},
        {"ad_format", data.AdType},       {"ad_unit_name", data.AdUnitName.empty() ? data.AdUnitId : data.AdUnitName},
        {"currency", data.Currency},      {"value", data.Revenue}};
    // Left out when empty, so that reports do not show a blank precision.
    if (!data.Precision.empty())
        parameters.Set("precision", data.Precision);
    Vendor().LogEvent("ad_impression", parameters);
    // The same parameters go out under both names, so a change to the map above affects both
    // events.
    Vendor().LogEvent("custom_ad_impression", parameters);
}

} // namespace Dasko::Sdk
