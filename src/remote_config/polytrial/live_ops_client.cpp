#include "remote_config/polytrial/live_ops_client.h"

#include <chrono>
#include <cstdlib>

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/platform/device.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/foundation/sdk_info.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/manifest.h"

namespace DaskoGames::Vireo {
namespace {

using Dasko::Sdk::HttpRequestExecutionException;
using Dasko::Sdk::HttpStatusName;
using Dasko::Sdk::SdkInfo;

std::string ToBase64(std::string_view bytes) {
    constexpr std::string_view kDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t start = 0; start < bytes.size(); start += 3) {
        const std::string_view group = bytes.substr(start, 3);
        uint32_t bits = 0;
        for (size_t i = 0; i < 3; ++i)
            bits = (bits << 8) | (i < group.size() ? static_cast<uint8_t>(group[i]) : 0u);
        for (size_t i = 0; i < 4; ++i)
            text += i <= group.size() ? kDigits[(bits >> (18 - 6 * i)) & 63] : '=';
    }
    return text;
}

/// Cuts off any path: the request brings its own.
std::string OriginOf(const std::string& address) {
    const size_t scheme = address.find("://");
    return scheme == std::string::npos ? address : address.substr(0, address.find_first_of("/?#", scheme + 3));
}

/// The body of a failed answer counts only when it has a status, perhaps a message, and nothing else.
struct LiveOpsErrorResponse {
    std::string Status;
    std::string Message;

    static std::optional<LiveOpsErrorResponse> Parse(std::string_view body) {
        try {
            const JsonToken json = JsonToken::Parse(body);
            for (const auto& member : json.Members())
                if (member.first != "status" && member.first != "message")
                    return std::nullopt;
            return LiveOpsErrorResponse{json["status"].ToText(), json["message"].ToOptionalText().value_or("")};
        } catch (const Dasko::Sdk::JsonException&) {
            return std::nullopt;
        }
    }
};

std::string MessageFor(const HttpRequestExecutionException& failure) {
    const std::string code = HttpStatusName(failure.StatusCode);
    const auto& answer = failure.HttpResponseMessage;
    if (const auto error = answer ? LiveOpsErrorResponse::Parse(answer->body) : std::nullopt)
        return fmt::format("Server returned code: {0}, Status {1} Message: {2}.", code, error->Status, error->Message);
    return fmt::format("Server returned code: {0}.", code);
}

} // namespace

LiveOpsClientConfig LiveOpsClientConfig::FromSettings() {
    const char* fromEnvironment = std::getenv("HOLDFAST_LIVEOPS_HOST");
    const auto fromManifest = Dasko::Sdk::DaskoTolvaManifestConfiguration::TryGetString({"liveops", "host"});
    const std::string address(Strings::Trim(fromEnvironment ? fromEnvironment : fromManifest.value_or("")));
    LiveOpsClientConfig config;
    if (IsAllowedHttpAddress(address))
        config.LiveOpsHost = OriginOf(address);
    else if (!address.empty())
        Log::Error("The live-ops server's address must be https, or http on this machine; no request will be made.");
    return config;
}

std::string PostConfigRequestBody::ToJson() const {
    const JsonToken debug = JsonMap{{"force_config_refresh", DebugParameter.ForceConfigRefresh},
                                    {"show_validation_details", DebugParameter.ShowUserAttributesWarnings}};
    const JsonMap body{{"ua", SdkInfo::UserAgent()},
                       {"av", Device::AppVersion()},
                       {"sv", SdkInfo::GetModuleVersionString(SdkInfo::kCoreModuleId)},
                       {"ti", TokenId},
                       {"dbg", ToBase64(debug.Dump())},
                       {"ch", ConfigHash},
                       {"di", UserId},
                       {"attrs", Attributes},
                       {"env", EnvironmentName}};
    return JsonToken(body).Dump();
}

LiveOpsConfigResponse LiveOpsClient::GetConfig(const PostConfigRequestBody& payload,
                                               const CancellationToken& token) const {
    // The wall clock, not the engine's: a request takes as long as it takes, whatever the frames do.
    const auto start = std::chrono::steady_clock::now();
    const auto announce = [&](std::optional<std::string> error) {
        const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - start;
        Announce(
            {m_config.ConfigRequestPath, payload.UserId, std::move(error), TimeSpan::FromSeconds(elapsed.count())});
    };

    LiveOpsConfigResponse response;
    try {
        const Dasko::Sdk::HttpJsonPost post{.Host = m_config.LiveOpsHost,
                                            .Path = m_config.ConfigRequestPath,
                                            .Payload = payload.ToJson(),
                                            .RetryCount = m_config.RequestRetryCount,
                                            .AttemptTimeoutSeconds = m_config.SingleRequestTimeout,
                                            .RetryDelay = m_config.RetryDelay};
        post.Execute(token, [&response](const std::string& body) { response = LiveOpsConfigResponse::Parse(body); });
    } catch (const HttpRequestExecutionException& failure) {
        announce(fmt::format("Error code {0}: {1}", failure.StatusCode, failure.what()));
        std::throw_with_nested(LiveOpsRequestException(MessageFor(failure), failure.Cause));
    } catch (const std::exception& failure) {
        announce(Dasko::Sdk::FullNameOf(typeid(failure)) + ": " + failure.what());
        std::throw_with_nested(LiveOpsRequestException("Internal operation failed.", std::nullopt));
    }
    announce(std::nullopt);
    return response;
}

void LiveOpsClient::Announce(const CompletedRequestInfo& request) const {
    try {
        RequestCompleted(request);
    } catch (const std::exception&) {
        Dasko::Sdk::LoggerFactory::Create(typeid(LiveOpsClient))
            ->LogError("Error while invoking RequestCompleted", std::current_exception());
    }
}

} // namespace DaskoGames::Vireo
