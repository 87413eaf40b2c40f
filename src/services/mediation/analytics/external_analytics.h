#pragma once

#include <memory>
#include <string>

#include "engine/async/task.h"
#include "engine/base/event.h"

namespace Dasko::Sdk {
class AnalyticsEvent;
}

namespace Dasko::Sdk::MediationMax {

/// What the mediation needs of the analytics around it.
class IExternalAnalytics {
public:
    virtual ~IExternalAnalytics() = default;

    /// What goes into a banner's custom data has changed.
    Event<> CustomBannerDataInvalidated;

    virtual std::string UserId() const = 0;
    virtual Task<> Initialize() = 0;
    virtual void TrackEvent(std::shared_ptr<const AnalyticsEvent> analyticsEvent) = 0;
    virtual std::string GetCustomFullScreenAdDataFor(const std::string& adUnitId,
                                                     const std::string& placementName) const = 0;
    virtual std::string GetCustomBannerDataFor(const std::string& adUnitId, const std::string& placementName) const = 0;
};

/// Answers with the publisher SDK's identifiers, remote variables and event tracker.
class DaskoSdkAnalytics final : public IExternalAnalytics, public Referable {
public:
    std::string UserId() const override;
    /// Waits for the SDK's first phase.
    Task<> Initialize() override;
    void TrackEvent(std::shared_ptr<const AnalyticsEvent> analyticsEvent) override;
    std::string GetCustomFullScreenAdDataFor(const std::string& adUnitId,
                                             const std::string& placementName) const override;
    std::string GetCustomBannerDataFor(const std::string& adUnitId, const std::string& placementName) const override;

private:
    bool m_initialized = false;
};

} // namespace Dasko::Sdk::MediationMax
