#pragma once

#include "engine/base/ref.h"
#include "services/analytics/analytics_services.h"

namespace Dasko::Sdk {

class ILogger;

/// The service over the social-network SDK, which hears only of the application's starts and of the consents.
class FacebookImplementation final : public IAnalytics, public Referable {
public:
    FacebookImplementation();

    void Initialize() override;
    void OnApplicationPause(bool pause) override;
    void ValidateIntegration() override;
    void SetAnalyticsTrackingConsentGranted(bool consent) override;
    void SetTailoredAdsConsentGranted(bool consent) override;
    void TrackDesignEvent(const std::string&, std::optional<float>) override {}

private:
    struct DelayedAction {
        std::string name;
        std::function<void()> run;
    };

    void OnSdkInitialized();

    std::shared_ptr<ILogger> m_logger;
    std::vector<DelayedAction> m_delayedActionsUntilInitialization; ///< Oldest first, so the latest consent holds.
};

} // namespace Dasko::Sdk
