#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/async/task.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "services/analytics/analytics_types.h"

class Object;

// What the SDK needs of four outside ones. Each `Instance()` gives the stand-in of local_vendor_sdks.h.

namespace Dasko::Sdk {

class IGameAnalyticsSdk {
public:
    virtual ~IGameAnalyticsSdk() = default;
    static IGameAnalyticsSdk& Instance();

    /// `host` lives for the whole run, and is where the SDK puts its component.
    virtual void Initialize(Object& host) = 0;
    virtual void SetEnabledEventSubmission(bool enabled) = 0;
    /// `dimension` is 1, 2 or 3.
    virtual void SetCustomDimension(int dimension, const std::string& value) = 0;
    virtual void NewDesignEvent(const std::string& name, float value) = 0;
    virtual void NewErrorEvent(int severity, const std::string& message) = 0;
    virtual void NewProgressionEvent(ProgressionStatus status, const std::string& progression, int score) = 0;
    virtual void NewResourceEvent(ResourceFlowType flow, const std::string& currency, float amount,
                                  const std::string& itemType, const std::string& itemId) = 0;
};

/// App analytics, with their crash reports.
class IAppAnalyticsSdk {
public:
    static constexpr const char* kAvailable = "Available";

    virtual ~IAppAnalyticsSdk() = default;
    static IAppAnalyticsSdk& Instance();

    /// kAvailable, or what is missing.
    virtual Task<std::string> CheckDependencies() = 0;
    virtual void SetVerboseLogging(bool verbose) = 0;
    virtual void SetAnalyticsCollectionEnabled(bool enabled) = 0;
    virtual void SetCrashKey(const std::string& key, const std::string& value) = 0;
    virtual void LogEvent(const std::string& name, const JsonMap& parameters) = 0;
};

class ISocialNetworkSdk {
public:
    virtual ~ISocialNetworkSdk() = default;
    static ISocialNetworkSdk& Instance();

    virtual void Init(std::function<void()> onInitialized) = 0;
    virtual bool IsInitialized() const = 0;
    virtual bool HasAppIds() const = 0;
    virtual void ActivateApp() = 0;
    virtual void SetAutoLogAppEventsEnabled(bool enabled) = 0;
    virtual void SetAdvertiserTrackingEnabled(bool enabled) = 0;
    virtual void SetAdvertiserIdCollectionEnabled(bool enabled) = 0;
};

class IAttributionSdk {
public:
    /// The campaign that an installation is credited to.
    struct Attribution {
        std::string FbInstallReferrer, CostCurrency;
        std::optional<double> CostAmount;
        std::string CostType, ClickLabel, TrackerToken, TrackerName, Creative, Campaign, Network, AdGroup;
    };

    struct Config {
        std::string AppToken;
        std::string Environment; ///< "Sandbox" or "Production".
        std::string LogLevel;    ///< "Verbose" or "Warn".
        bool SendInBackground = false;
        std::string ExternalDeviceId;
        std::optional<std::string> FbAppId;
        std::function<void(const Attribution&)> AttributionChanged;
        /// How the sending of an event or a session went.
        std::function<void(bool succeeded, const std::string& message)> EventTracked, SessionTracked;
    };

    struct AdRevenue {
        std::string Source;
        double Revenue = 0;
        std::string Currency;
        std::optional<std::string> Network, Unit, Placement;
        JsonMap PartnerParameters;
    };

    virtual ~IAttributionSdk() = default;
    static IAttributionSdk& Instance();

    virtual void InitSdk(Object& host, Config config) = 0;
    virtual bool IsStarted() const = 0;
    virtual void AddGlobalCallbackParameter(const std::string& key, const std::string& value) = 0;
    virtual void TrackThirdPartySharing(bool enabled, const std::string& partner, const JsonMap& options) = 0;
    virtual Task<std::string> GetAdid() = 0;
    virtual Task<Attribution> GetAttribution() = 0;
    virtual void TrackEvent(const std::string& token, const JsonMap& callbackParameters,
                            const JsonMap& partnerParameters) = 0;
    virtual void TrackAdRevenue(const AdRevenue& revenue) = 0;
};

/// The top-level object of that name, made if need be, and kept across scenes.
Object& EnsureHostObject(const std::string& name);

} // namespace Dasko::Sdk
