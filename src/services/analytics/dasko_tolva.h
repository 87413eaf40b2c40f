#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/event.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "services/analytics/analytics_types.h"

namespace Dasko::Sdk {

class IAdverts;

/// The analytics calls that the publisher's SDK takes from a game.
class IDaskoTolvaAnalytics {
public:
    virtual ~IDaskoTolvaAnalytics() = default;

    /// Attributes set during one frame go to the live-ops server together.
    virtual void SetUserAttribute(std::string_view key, JsonToken value) = 0;
    virtual void SetUserAttributes(const JsonMap& attributes) = 0;
    virtual void TrackErrorEvent(ErrorSeverity severity, const std::string& message) = 0;
    virtual void TrackAdRevenue(const AdRevenueData& adRevenueData) = 0;
    virtual void TrackAttributionEvent(const std::string& eventName, const JsonMap& arguments = {}) = 0;
    virtual void TrackAttributionEventWithPartnerParameters(const std::string& eventName,
                                                            const JsonMap& partnerParameters,
                                                            const JsonMap& arguments) = 0;

    // The publisher does not collect the game's own events: these are accepted, and reach no service.
    void TrackDesignEvent(std::string_view /*eventName*/, float /*eventValue*/ = 0) {}
    void TrackResourceEvent(ResourceFlowType /*flowType*/, std::string_view /*currency*/, float /*amount*/,
                            std::string_view /*itemType*/, std::string_view /*itemId*/) {}
    void TrackProgressionEvent(ProgressionStatus /*status*/, std::string_view /*progression01*/, int /*score*/) {}
    void TrackProgressionEvent(ProgressionStatus /*status*/, std::string_view /*progression01*/,
                               std::string_view /*progression02*/, int /*score*/) {}
    void TrackProgressionEvent(ProgressionStatus /*status*/, std::string_view /*progression01*/,
                               std::string_view /*progression02*/, std::string_view /*progression03*/, int /*score*/) {}
    void TrackInAppPurchaseEvent(const InAppPurchase& /*purchase*/) {}
    void TrackAdEvent(AdAction /*adAction*/, AdType /*adType*/, std::string_view /*adNetwork*/,
                      std::string_view /*adPlacementId*/) {}
};

/// The game's side of the SDK: its analytics, and how far its start-up has come.
class DaskoBridge final : public IDaskoTolvaAnalytics {
public:
    /// When set before the first scene, the second phase waits for a call of Initialize.
    static inline bool UseManualInitialization = false;

    void Initialize();
    bool IsInitialized() const;
    Event<>& Initialized();
    bool IsPreInitializationCompleted() const;
    Event<>& PreInitializationCompleted();

    void SetUserAttribute(std::string_view key, JsonToken value) override;
    void SetUserAttributes(const JsonMap& attributes) override;
    void TrackErrorEvent(ErrorSeverity severity, const std::string& message) override;
    void TrackAdRevenue(const AdRevenueData& adRevenueData) override;
    void TrackAttributionEvent(const std::string& eventName, const JsonMap& arguments = {}) override;
    void TrackAttributionEventWithPartnerParameters(const std::string& eventName, const JsonMap& partnerParameters,
                                                    const JsonMap& arguments) override;

private:
    JsonMap m_attributeBatch;
};

/// The way into the publisher's SDK.
class DaskoTolva {
public:
    /// Null until start-up has the remote variables.
    static inline std::shared_ptr<IAdverts> Adverts;

    static IAdverts* Ads() { return Adverts.get(); }
    /// Usable at any time.
    static DaskoBridge& Bridge();
};

} // namespace Dasko::Sdk

// The two names that game code needs.
using Dasko::Sdk::DaskoTolva;
using Dasko::Sdk::ResourceFlowType;
