#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/event.h"
#include "engine/platform/device.h"
#include "remote_config/polytrial/polytrial_response_data.h"
#include "remote_config/sdk_configuration/foundation/http_request_layer.h"
#include "remote_config/sdk_configuration/foundation/sdk_info.h"

namespace Dasko::Sdk::Configuration {
class ConfigFields;
}

namespace DaskoGames::Vireo {

struct LiveOpsClientConfig {
    std::string LiveOpsHost; ///< Scheme, host and port; empty when there is no server.
    std::string ConfigRequestPath = "/api/v2/config";
    std::string EnvironmentsRequestPath = "/api/environments";
    double SingleRequestTimeout = 2; ///< Seconds.
    int RequestRetryCount = 2;
    Dasko::Sdk::HttpRetryDelay RetryDelay = {};

    /// The host is HOLDFAST_LIVEOPS_HOST or else the manifest's. One that is not https or loopback is logged and left
    /// out.
    static LiveOpsClientConfig FromSettings();
};

struct DebugOptions {
    bool ForceConfigRefresh = false;
    bool ShowUserAttributesWarnings = false;
};

/// The debug options as the server reads them.
struct LiveOpsDebugParameter {
    bool ForceConfigRefresh = false;
    bool ShowValidationDetails = false;

    void Describe(Dasko::Sdk::Configuration::ConfigFields& fields);
};

struct PostConfigRequestBody {
    std::string UserAgent = Dasko::Sdk::SdkInfo::UserAgent();
    std::string AppVersion = Device::AppVersion();
    std::optional<std::string> SdkVersion =
        Dasko::Sdk::SdkInfo::GetModuleVersionString(Dasko::Sdk::SdkInfo::kCoreModuleId);
    std::optional<std::string> TokenId;
    LiveOpsDebugParameter DebugParameter;
    std::optional<std::string> ConfigHash;
    std::string UserId;
    JsonMap Attributes;
    std::optional<std::string> EnvironmentName;

    std::string ToJson() const;
};

struct CompletedRequestInfo {
    std::string RequestPath;
    std::string UserId;
    std::optional<std::string> Error;
    TimeSpan Duration;
};

/// Any failure of the configuration request. It is thrown around the failure that caused it.
class LiveOpsRequestException : public std::runtime_error {
public:
    LiveOpsRequestException(const std::string& message, std::optional<Dasko::Sdk::HttpFailureCause> httpCause)
        : std::runtime_error(message), HttpCause(httpCause) {}

    bool HttpRequestTimeout() const { return HttpCause == Dasko::Sdk::HttpFailureCause::Timeout; }

    std::optional<Dasko::Sdk::HttpFailureCause> HttpCause; ///< None when the failure was not the HTTP layer's.
};

/// Asks the live-ops server for the player's configuration.
class LiveOpsClient {
public:
    explicit LiveOpsClient(LiveOpsClientConfig config) : m_config(std::move(config)) {}

    /// Raised once for each request, on its worker. So listeners have no owner, and join before the first request.
    Event<const CompletedRequestInfo&> RequestCompleted;

    bool HasServer() const { return !m_config.LiveOpsHost.empty(); }
    const std::string& Host() const { return m_config.LiveOpsHost; }
    /// Blocks, so it belongs on a worker. Throws LiveOpsRequestException.
    LiveOpsConfigResponse GetConfig(const PostConfigRequestBody& payload, const CancellationToken& token) const;

private:
    void Announce(const CompletedRequestInfo& request) const;

    const LiveOpsClientConfig m_config;
};

} // namespace DaskoGames::Vireo
