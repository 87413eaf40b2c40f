#pragma once

#include "services/analytics/analytics_services.h"

namespace Dasko::Sdk {

/// The service over the game-analytics SDK. What comes before its start is kept until then.
class GameAnalyticsImplementation final : public AnalyticsBase {
public:
    void Initialize(std::function<void()> onInitialized) override;
    void SetAnalyticsTrackingConsentGranted(bool consent) override;
    void TrackErrorEvent(ErrorSeverity severity, const std::string& message) override;
    void SetCustomDimension01(const std::string& customDimension) override { SetCustomDimension(1, customDimension); }
    void SetCustomDimension02(const std::string& customDimension) override { SetCustomDimension(2, customDimension); }
    void SetCustomDimension03(const std::string& customDimension) override { SetCustomDimension(3, customDimension); }
    void TrackEvent(const AnalyticsEvent& analyticsEvent) override;

private:
    /// Calls that operation of the SDK, now or at its start.
    template <class Operation, class... Arguments>
    void AfterStart(Operation operation, Arguments... arguments);
    void SetCustomDimension(int dimension, const std::string& value);

    bool m_isInitialised = false;
    std::vector<std::function<void()>> m_afterInitActions;
};

} // namespace Dasko::Sdk
