/*
 * Gets a bid for an ad unit ahead of its load and leaves the answer, bid or error, on the
 * mediation as a local extra parameter of that unit. The start reads an app id from the manifest,
 * and each load then looks up a slot id there through a table with one row per format. The load
 * hook finishes only after the answer has been stored, so a caller that awaits it loads with the
 * parameter in place.
 */
#include "services/mediation/monitors/pre_bidding_monitor.h"

#include "engine/base/strings.h"
#include "engine/platform/device.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/foundation/sdk_info.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/manifest.h"

namespace Dasko::Sdk::MediationMax {
namespace {

/// What tells one format's bids from another's.
struct BidFormat {
    const char* title;
    const char* manifestKey;
    int width;
    int height;
    // A pointer to the factory method, so that BeforeLoadOf can make either kind of request
    // without a branch on the format.
    std::shared_ptr<IBidRequest> (IPreBiddingSdk::*makeRequest)(const BidSlot&);
};

/// In the order of AdFormat.
constexpr BidFormat kBidFormats[] = {
    {"Rewarded Video", "rewarded_video_ad_unit_id", 320, 480, &IPreBiddingSdk::MakeVideoRequest},
    {"Interstitial", "interstitial_ad_unit_id", 320, 480, &IPreBiddingSdk::MakeVideoRequest},
    {"Banner", "banner_ad_unit_id", 320, 50, &IPreBiddingSdk::MakeBannerRequest},
};

/// Linux reads the Android entries.
std::optional<std::string> FromManifest(const char* key) {
    // The platform goes in front of the key: "app_id" is looked up as "s_ios_app_id" on iOS and as
    // "s_android_app_id" elsewhere.
    const std::string prefix = SdkInfo::kPlatform == Platform::Ios ? "s_ios_" : "s_android_";
    return DaskoTolvaManifestConfiguration::TryGetString({"applovin_amazon", prefix + key});
}

} // namespace

AmazonAdMonitor::AmazonAdMonitor() : m_logger(LoggerFactory::Create(typeid(AmazonAdMonitor))) {}

Task<> AmazonAdMonitor::InitializeFor(AdFormat) {
    // The flag is set only at the end of a successful start, so after a skipped one the next
    // format to be initialized looks in the manifest again.
    if (!m_initialized)
        BeforeInitialization();
    co_return;
}

void AmazonAdMonitor::BeforeInitialization() {
    const std::optional<std::string> appId = FromManifest("app_id");
    if (!appId)
        return m_logger->LogTrace("Could not find Amazon App ID in manifest. Skipping initialization...");
    if (appId->empty())
        return m_logger->LogWarning("Amazon App ID is empty. Skipping initialization...");

    IPreBiddingSdk& sdk = IPreBiddingSdk::Instance();
    sdk.Initialize(*appId);
    if (Device::IsDevelopmentBuild()) {
        sdk.EnableLogging();
        sdk.EnableTesting();
    }
    m_initialized = true;
    m_logger->LogTrace("Initialized");
}

bool AmazonAdMonitor::TakeTurnToBid(AdFormat format, const std::string& adUnitId) {
    if (format == AdFormat::Banner)
        return true;
    auto& served = format == AdFormat::Rewarded ? m_rewardedVideoFirstLoadRequested : m_interstitialFirstLoadRequested;
    // The order matters: a load that comes before the start stops at the flag and does not use up
    // the unit's turn. After the start, the first insert of an id gives true and every later one
    // false.
    return m_initialized && served.insert(adUnitId).second;
}

Task<> AmazonAdMonitor::BeforeLoadOf(AdFormat format, std::string adUnitId) {
    if (!TakeTurnToBid(format, adUnitId))
        co_return;
    // The enum's value is the row number, so a format added to AdFormat needs a row here too, or
    // this reads past the table's end.
    const BidFormat& bid = kBidFormats[static_cast<int>(format)];
    const std::string name = Strings::ToLower(bid.title);
    const std::optional<std::string> slotId = FromManifest(bid.manifestKey);
    if (!slotId)
        co_return m_logger->LogTrace(fmt::format("Cannot find {} ad unit id in manifest. Skipping load...", name));
    if (slotId->empty())
        co_return m_logger->LogWarning(fmt::format("Amazon {} Ad Unit ID is empty. Skipping load...", bid.title));

    m_logger->LogTrace(fmt::format("Loading {} {}...", name, adUnitId));
    const BidSlot slot{bid.width, bid.height, *slotId, BidNetwork::Mediation};
    // Suspends until the SDK answers. The unit id was taken by value, so it is still valid
    // afterwards.
    const auto outcome = co_await ExecuteAmazonAdRequest((IPreBiddingSdk::Instance().*bid.makeRequest)(slot));
    IMediationSdk& mediation = IMediationSdk::Instance();
    if (outcome.AdError)
        mediation.SetLocalExtraParameter(format, adUnitId, "amazon_ad_error", outcome.AdError->PlatformObject);
    else if (outcome.AdResponse)
        mediation.SetLocalExtraParameter(format, adUnitId, "amazon_ad_response", outcome.AdResponse->PlatformObject);
}

Task<AmazonAdMonitor::AmazonMaxAdResponse>
AmazonAdMonitor::ExecuteAmazonAdRequest(std::shared_ptr<IBidRequest> request) {
    // Through the reference, typeid names the concrete request and not the pointer that holds it.
    IBidRequest& bid = *request;
    m_logger->LogTrace(fmt::format("Executing AdRequest: {0}", NameOf(typeid(bid))));
    // Both handlers capture copies of this source and of the logger, never the monitor itself.
    // This relies on the copies completing the one task awaited below.
    const TaskSource<AmazonMaxAdResponse> outcome;
    bid.Failed.Add([outcome, logger = m_logger](const BidError& error) {
        logger->LogTrace("Ad load error: " + error.Message);
        outcome.SetResult(AmazonMaxAdResponse{.AdError = error});
    });
    bid.Succeeded.Add([outcome, logger = m_logger](const BidResponse& response) {
        logger->LogTrace("Ad load succeed");
        outcome.SetResult(AmazonMaxAdResponse{.AdResponse = response});
    });
    // Started only once both handlers are attached, so an answer raised inside Start is not lost.
    // The request parameter lives in the coroutine and keeps the request alive until then.
    bid.Start();
    co_return co_await outcome.GetTask();
}

} // namespace Dasko::Sdk::MediationMax
