#pragma once

#include <set>

#include "services/mediation/monitors/ad_monitors.h"
#include "services/mediation/platform/pre_bidding_sdk.h"

namespace Dasko::Sdk {
class ILogger;
}

namespace Dasko::Sdk::MediationMax {

/// Lets the pre-bidding SDK bid before each banner load and before the first load of each full-screen unit, and hands
/// the outcome to the mediation. Its identifiers come from the manifest; without them it does nothing.
class AmazonAdMonitor final : public AllFormatsAdMonitor {
public:
    /// Exactly one of the two is set.
    struct AmazonMaxAdResponse {
        std::optional<BidError> AdError;
        std::optional<BidResponse> AdResponse;
    };

    AmazonAdMonitor();

    /// Starts the SDK.
    void BeforeInitialization();
    Task<AmazonMaxAdResponse> ExecuteAmazonAdRequest(std::shared_ptr<IBidRequest> request);

private:
    Task<> InitializeFor(AdFormat format) override;
    Task<> BeforeLoadOf(AdFormat format, std::string adUnitId) override;

    /// Notes the unit as served, so that a bid which is skipped or fails is not tried again.
    bool TakeTurnToBid(AdFormat format, const std::string& adUnitId);

    std::set<std::string> m_interstitialFirstLoadRequested;
    std::set<std::string> m_rewardedVideoFirstLoadRequested;
    bool m_initialized = false;
    std::shared_ptr<ILogger> m_logger;
};

} // namespace Dasko::Sdk::MediationMax
