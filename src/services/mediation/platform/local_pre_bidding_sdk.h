#pragma once

#include <set>

#include "engine/scene/engine.h"
#include "services/mediation/platform/pre_bidding_sdk.h"

namespace Dasko::Sdk::MediationMax {

/// Stands in for a pre-bidding SDK. It answers each request with the next frame: with a bid once it has been started,
/// and with an error before.
class LocalPreBiddingSdk final : public IPreBiddingSdk, public EngineSystem {
public:
    /// What it has been told.
    struct Settings {
        std::optional<std::string> AppId;
        bool IsLogging = false;
        bool IsTesting = false;
    };

    static LocalPreBiddingSdk& Get() { return Engine::System<LocalPreBiddingSdk>(); }

    /// The slots whose bids fail.
    std::set<std::string> SlotsWithoutBid;
    /// Raised as each request starts.
    Event<const BidSlot&> BidRequested;

    const Settings& GetSettings() const { return m_settings; }

    void Initialize(const std::string& appId) override { m_settings.AppId = appId; }
    void EnableLogging() override { m_settings.IsLogging = true; }
    void EnableTesting() override { m_settings.IsTesting = true; }
    std::shared_ptr<IBidRequest> MakeBannerRequest(const BidSlot& slot) override;
    std::shared_ptr<IBidRequest> MakeVideoRequest(const BidSlot& slot) override;

private:
    Settings m_settings;
};

} // namespace Dasko::Sdk::MediationMax
