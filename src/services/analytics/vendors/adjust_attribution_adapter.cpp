/*
 * Connects the game's attribution service to the Adjust SDK. InitializeWithCallback leads through
 * StartAndReport to Start, which builds the configuration, hands over global parameters and
 * consents, starts the SDK and then waits for the device's id and attribution. Attributions,
 * whether fetched at the start or announced later, pass through OnAttributionChanged and become
 * analytics events. Events and ad revenue go straight to the SDK, with ad platforms first
 * translated into the SDK's own source names.
 */
#include "services/analytics/vendors/adjust_attribution_adapter.h"

#include <fmt/format.h>

#include "engine/base/enum_names.h"
#include "engine/base/strings.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "remote_config/sdk_configuration/foundation/file_system.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/identifiers.h"
#include "remote_config/startup/manifest.h"
#include "remote_config/startup/privacy_service.h"
#include "services/analytics/analytics_event_tracker.h"

namespace Dasko::Sdk {
namespace {

using Manifest = DaskoTolvaManifestConfiguration;

constexpr const char* kVersionAtInstallKey = "AdjustAppVersionAtInstall";
/// Linux reads the Android keys; there are none for the other phones.
constexpr bool kIsPlatformSupported = SdkInfo::kPlatform != Platform::Ios;

// Initializing this constant is what registers the adapter as an IDaskoService; nothing else here
// reads it.
const bool kRegistered = ReflectionUtility::Register<AdjustAttributionAdapter, IDaskoService>();

IAttributionSdk& Vendor() {
    return IAttributionSdk::Instance();
}

std::shared_ptr<ILogger> Logger() {
    return LoggerFactory::Create(typeid(AdjustAttributionAdapter));
}

struct AdjustAttributionSettings {
    static constexpr int kUserIdentifier = 1;

    int ExternalDeviceIdType = 0;

    static AdjustAttributionSettings Read() {
        const JsonToken json = JsonToken::Parse(IFileSystem::Default().ReadTextFile(
            "Dasko/adjust-attribution-settings.json", TargetDirectory::StreamingAssets));
        // A settings file without this entry counts as 0, so MakeConfig then takes the Asid
        // instead of the user id.
        const JsonToken type = json["ExternalDeviceIdType"];
        return {type.IsNull() ? 0 : type.ToInt()};
    }
};

// Static functions, so the SDK can call them without the adapter being involved; they do nothing
// but write trace logs.
struct AdjustLogCallbacks {
    static void EventTracked(bool succeeded, const std::string& message) { Log("Event", succeeded, message); }
    static void SessionTracked(bool succeeded, const std::string& message) { Log("Session", succeeded, message); }
    static void AttributionChanged(const IAttributionSdk::Attribution& attribution) {
        Logger()->LogTrace("Attribution changed: " + attribution.TrackerName);
    }

private:
    static void Log(std::string_view what, bool succeeded, const std::string& message) {
        Logger()->LogTrace(fmt::format("{} tracking {}: {}", what, succeeded ? "succeeded" : "failed", message));
    }
};

// Runs once during Start and again whenever a consent changes, and sends the full set of flags
// each time.
void SendConsentState() {
    const auto flag = [](bool value) { return value ? "1" : "0"; };
    // A question not yet answered counts as consent here: NotDetermined gives "1", as Granted
    // does, and any other status gives "0".
    const auto isNotRefused = [](ConsentKind kind) {
        const ConsentStatus status = PrivacyService::GetConsentStatus(kind);
        return status == ConsentStatus::Granted || status == ConsentStatus::NotDetermined;
    };
    Vendor().TrackThirdPartySharing(
        true, "google_dma",
        {{"eea", flag(PrivacyService::RequiresConsentManagement(ConsentKind::AdsTailoring))},
         {"ad_personalization", flag(isNotRefused(ConsentKind::AdsTailoring))},
         {"ad_user_data", flag(isNotRefused(ConsentKind::Tracking))}});
}

void AddGlobalParameters(const std::string& externalDeviceId) {
    Vendor().AddGlobalCallbackParameter("s_external_id", externalDeviceId);
    // The version is stored and sent only while none is stored, so a later update of the game does
    // not replace the version first seen.
    if (!Preferences::Has(kVersionAtInstallKey)) {
        Preferences::SetString(kVersionAtInstallKey, Device::AppVersion());
        Vendor().AddGlobalCallbackParameter("s_install_app_version", Device::AppVersion());
    }
    Vendor().AddGlobalCallbackParameter("s_dasko_games_id", Identifiers::DaskoGamesId());
    Vendor().AddGlobalCallbackParameter("s_dasko_install_id", Identifiers::InstallId());
}

// Lets the SDK tell a field that was left out from one that holds empty text.
std::optional<std::string> UnlessEmpty(const std::string& text) {
    return text.empty() ? std::nullopt : std::optional(text);
}

} // namespace

AttributionChangeEvent::AttributionChangeEvent(const IAttributionSdk::Attribution& attribution, const std::string& adid)
    : ListedEvent("attribution_event") {
    Add("FbInstallReferrer", attribution.FbInstallReferrer);
    Add("CostCurrency", attribution.CostCurrency);
    Add("CostAmount", attribution.CostAmount);
    Add("CostType", attribution.CostType);
    Add("Adid", adid);
    Add("ClickLabel", attribution.ClickLabel);
    Add("TrackerToken", attribution.TrackerToken);
    Add("TrackerName", attribution.TrackerName);
    Add("Creative", attribution.Creative);
    Add("Campaign", attribution.Campaign);
    Add("Network", attribution.Network);
    Add("AdGroup", attribution.AdGroup);
}

// Looks for a known word anywhere in the name, whatever its case, and the first match in the
// table's order wins. "AppLovin MAX" is lowered to "applovin max", contains "applovin" and gives
// "applovin_max_sdk". A blank name or a MoPub one is logged as a warning but still returned as it
// came.
std::string AdjustAdRevenueSources::For(const std::string& adPlatform) {
    // The words must be in lower case, as they are compared with a lowered name.
    constexpr std::pair<std::string_view, const char*> kSources[] = {
        {"applovin", "applovin_max_sdk"}, {"admob", "admob_sdk"},       {"ironsource", "ironsource_sdk"},
        {"admost", "admost_sdk"},         {"holdfast", "holdfast_sdk"}, {"chartboost", "helium_chartboost_sdk"}};
    if (Strings::Trim(adPlatform).empty())
        Logger()->LogWarning("Adjust won't have an ad source as no ad platform was provided.");
    const std::string platform = Strings::ToLower(adPlatform);
    for (const auto& [word, source] : kSources) {
        if (Strings::Contains(platform, word))
            return source;
    }
    if (Strings::Contains(platform, "mopub"))
        Logger()->LogWarning("Adjust no longer supports the ad platform '" + adPlatform + "'.");
    return adPlatform;
}

void AdjustAttributionAdapter::InitializeWithCallback(std::function<void()> onInitialized) {
    // Checked outside the coroutine, so a call from the wrong thread throws straight to the caller
    // instead of ending up in the log.
    if (!MainThread::IsCurrent())
        throw std::logic_error("Adjust must be initialized on the main thread.");
    StartAndReport(std::move(onInitialized));
}

// Takes the callback by value, because the coroutine still needs it after the caller has returned.
// The callback runs whether Start succeeded, failed or was skipped, so whoever waits for it is not
// held up by an attribution error.
Task<> AdjustAttributionAdapter::StartAndReport(std::function<void()> onInitialized) {
    try {
        // The flag is set before Start runs, so the SDK is set up at most once: a failed start is
        // not tried again, and a further call goes directly to its callback.
        if (!std::exchange(m_initialized, true))
            co_await Start();
    } catch (const std::exception&) {
        Logger()->LogError(std::current_exception());
    }
    if (onInitialized)
        onInitialized();
}

Task<> AdjustAttributionAdapter::Start() {
    if (!kIsPlatformSupported) {
        Logger()->LogInfo(
            fmt::format("Current platform: {0} isn't compatible with Adjust SDK.", EnumName(SdkInfo::kPlatform)));
        // Ends normally and not with an error, so StartAndReport still calls back on iOS.
        co_return;
    }
    IAttributionSdk::Config config = MakeConfig();
    // Uses the id from the configuration, so the parameter and the SDK's own setting agree. It has
    // to happen before the configuration is moved away below.
    AddGlobalParameters(config.ExternalDeviceId);
    // Subscribed before the first send, so that a change during the rest of the start is passed on
    // too.
    PrivacyService::ConsentStatusChanged.Add(this, &SendConsentState);
    SendConsentState();

    Object& host = EnsureHostObject("Adjust");
    // The SDK is one shared instance that may already be running; the new configuration is then
    // dropped, while the id and attribution are still fetched.
    if (!Vendor().IsStarted())
        Vendor().InitSdk(host, std::move(config));
    // Stored before the attribution is requested, because OnAttributionChanged puts it into the
    // event.
    m_adid = co_await Vendor().GetAdid();
    Logger()->LogInfo("Adjust SDK initialized with ADID (Adjust Device ID) '" + m_adid + "'.");
    // Reports the current attribution the same way as a change, so a successful start sends an
    // event even if nothing has changed.
    OnAttributionChanged(co_await Vendor().GetAttribution());
}

// Builds the configuration from the settings file, the manifest and the kind of build. Missing
// entries are logged and do not stop the start: the app token falls back to empty text, and the
// Meta id stays unset.
IAttributionSdk::Config AdjustAttributionAdapter::MakeConfig() {
    IAttributionSdk::Config config;
    const bool usesUserId =
        AdjustAttributionSettings::Read().ExternalDeviceIdType == AdjustAttributionSettings::kUserIdentifier;
    config.ExternalDeviceId = usesUserId ? Identifiers::GetUserId() : Identifiers::Asid();

    const auto token = Manifest::TryGetString({"adjust", "s_android_app_token"});
    if (!token)
        Logger()->LogError("Adjust SDK Configuration is not valid for the current target platform.");
    config.AppToken = token.value_or("");
    config.Environment = Device::IsDevelopmentBuild() ? "Sandbox" : "Production";
    config.LogLevel = Device::IsDevelopmentBuild() ? "Verbose" : "Warn";
    config.SendInBackground = true;
    // Bound to this adapter and not to the static log callback, since the analytics event needs
    // m_adid.
    config.AttributionChanged =
        Delegate<const IAttributionSdk::Attribution&>(this, &AdjustAttributionAdapter::OnAttributionChanged);
    config.EventTracked = &AdjustLogCallbacks::EventTracked;
    config.SessionTracked = &AdjustLogCallbacks::SessionTracked;
    // The token lets its holder send events in the game's name, so a log says only whether there is one.
    Logger()->LogTrace(fmt::format("App Token: {0} Log Level: {1} Environment: {2}",
                                   config.AppToken.empty() ? "" : "***", config.LogLevel, config.Environment));

    config.FbAppId = Manifest::TryGetString({"facebook", "s_app_id"});
    if (config.FbAppId)
        Logger()->LogTrace("Meta App Id sent to Adjust: " + *config.FbAppId);
    else
        Logger()->LogWarning("Could not configure Meta App Id into Adjust. Meta App Id not found");
    return config;
}

// Called by the SDK for later changes and by Start for the first attribution. The event carries
// whatever id Start has stored by then, which is empty until GetAdid has answered.
void AdjustAttributionAdapter::OnAttributionChanged(const IAttributionSdk::Attribution& attribution) {
    AdjustLogCallbacks::AttributionChanged(attribution);
    AnalyticsEventTracker::Track<AttributionChangeEvent>(attribution, m_adid);
}

void AdjustAttributionAdapter::TrackEvent(const std::string& eventName, const JsonMap& arguments) {
    TrackEventWithPartnerParameters(eventName, {}, arguments);
}

void AdjustAttributionAdapter::TrackEventWithPartnerParameters(const std::string& eventName,
                                                               const JsonMap& partnerParameters,
                                                               const JsonMap& arguments) {
    Logger()->LogTrace("TrackEvent, eventName: " + eventName);
    // The SDK takes the arguments before the partner parameters, the reverse of this method's
    // order. Both are a JsonMap, so the compiler would not notice a swap.
    Vendor().TrackEvent(eventName, arguments, partnerParameters);
}

// May be called from any thread: the data is gathered at once, and only the call to the SDK is
// moved to the main thread.
void AdjustAttributionAdapter::TrackAdRevenue(const AdRevenueData& data) {
    IAttributionSdk::AdRevenue revenue{.Source = AdjustAdRevenueSources::For(data.AdPlatform),
                                       .Revenue = data.Revenue,
                                       .Currency = data.Currency,
                                       .Network = UnlessEmpty(data.NetworkName),
                                       .Unit = UnlessEmpty(data.AdUnitId),
                                       .Placement = UnlessEmpty(data.PlacementId),
                                       .PartnerParameters = {}};
    // The unit also goes out as a partner parameter, beside the Unit field above; the ad's type
    // has no field of its own and travels only this way.
    if (!data.AdUnitId.empty())
        revenue.PartnerParameters.Set("ad_unit_id", data.AdUnitId);
    if (!data.AdType.empty())
        revenue.PartnerParameters.Set("ad_format", data.AdType);
    Logger()->LogTrace(fmt::format("TrackAdRevenue, source: {0} revenue: {1} currency: {2} adRevenueNetwork: {3} "
                                   "adRevenuePlacement: {4} adRevenueUnit: {5}",
                                   revenue.Source, data.Revenue, data.Currency, data.NetworkName, data.PlacementId,
                                   data.AdUnitId));
    if (MainThread::IsCurrent())
        Vendor().TrackAdRevenue(revenue);
    else
        MainThread::Post([revenue] { Vendor().TrackAdRevenue(revenue); });
}

} // namespace Dasko::Sdk
