/*
 * Fetches the configuration from the live-ops server with one JSON post. `FromSettings` settles
 * the host, `ToJson` writes the body, and `GetConfig` hands both to the HTTP layer along with the
 * retry settings, then returns the parsed answer. Success and failure alike are reported through
 * `RequestCompleted` before control returns to the caller. A failure then leaves as a
 * `LiveOpsRequestException` with the original exception nested inside.
 */
#include "remote_config/polytrial/live_ops_client.h"

#include <chrono>
#include <cstdlib>

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/sdk_configuration/serialization/base64_json_converter.h"
#include "remote_config/startup/manifest.h"

namespace DaskoGames::Vireo {
namespace {

using Dasko::Sdk::HttpRequestExecutionException;
using Dasko::Sdk::HttpStatusName;

/// Cuts off any path: the request brings its own.
std::string OriginOf(const std::string& address) {
    // The search for the end starts behind "://", or its own slashes would count as the path: with
    // "https" the scheme ends at 5 and the search begins at 8. An address without a path is kept
    // whole.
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
            // One unknown member rejects the body, so JSON from some other source that merely
            // happens to have a "status" is not quoted as the server's own error.
            for (const auto& member : json.Members())
                if (member.first != "status" && member.first != "message")
                    return std::nullopt;
            return LiveOpsErrorResponse{json["status"].ToText(), json["message"].ToOptionalText().value_or("")};
        } catch (const Dasko::Sdk::JsonException&) {
            // A failed request may well bring a body that is not JSON, such as an HTML page. That
            // is no further error: `MessageFor` then gives the status code alone.
            return std::nullopt;
        }
    }
};

std::string MessageFor(const HttpRequestExecutionException& failure) {
    const std::string code = HttpStatusName(failure.StatusCode);
    const auto& answer = failure.HttpResponseMessage;
    // There may be no answer at all, so it is tested before its body is read.
    if (const auto error = answer ? LiveOpsErrorResponse::Parse(answer->body) : std::nullopt)
        return fmt::format("Server returned code: {0}, Status {1} Message: {2}.", code, error->Status, error->Message);
    return fmt::format("Server returned code: {0}.", code);
}

} // namespace

LiveOpsClientConfig LiveOpsClientConfig::FromSettings() {
    const char* fromEnvironment = std::getenv("HOLDFAST_LIVEOPS_HOST");
    const auto fromManifest = Dasko::Sdk::DaskoTolvaManifestConfiguration::TryGetString({"liveops", "host"});
    // The environment variable wins whenever it is set, even to nothing. In that case the
    // manifest's host is ignored, the config keeps its default host and nothing is logged.
    const std::string address(Strings::Trim(fromEnvironment ? fromEnvironment : fromManifest.value_or("")));
    LiveOpsClientConfig config;
    if (IsAllowedHttpAddress(address))
        config.LiveOpsHost = OriginOf(address);
    else if (!address.empty())
        Log::Error("The live-ops server's address must be https, or http on this machine; no request will be made.");
    return config;
}

void LiveOpsDebugParameter::Describe(Dasko::Sdk::Configuration::ConfigFields& fields) {
    fields.Add("force_config_refresh", ForceConfigRefresh);
    fields.Add("show_validation_details", ShowValidationDetails);
}

std::string PostConfigRequestBody::ToJson() const {
    using DebugConverter = Dasko::Sdk::Configuration::Base64JsonConverter<LiveOpsDebugParameter>;
    // The short keys are what goes over the wire, so members can be renamed freely but keys
    // cannot: `UserId` travels as "di".
    const JsonMap body{{"ua", UserAgent},
                       {"av", AppVersion},
                       {"sv", SdkVersion},
                       {"ti", TokenId},
                       {"dbg", DebugConverter().Write(DebugParameter)},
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
    // Called once per request, not per attempt, so the elapsed time includes the retries and the
    // waits between them.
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
        // The body is parsed inside the `try`, so an answer that cannot be read is announced and
        // wrapped like a failed request.
        post.Execute(token, [&response](const std::string& body) { response = LiveOpsConfigResponse::Parse(body); });
    } catch (const HttpRequestExecutionException& failure) {
        announce(fmt::format("Error code {0}: {1}", failure.StatusCode, failure.what()));
        // This must run inside the handler, where the current exception can be attached. Callers
        // reach it with `std::rethrow_if_nested`.
        std::throw_with_nested(LiveOpsRequestException(MessageFor(failure), failure.Cause));
    } catch (const std::exception& failure) {
        // `typeid` on the reference names the exception's actual class, a detail that the general
        // message thrown to the caller lacks.
        announce(Dasko::Sdk::FullNameOf(typeid(failure)) + ": " + failure.what());
        std::throw_with_nested(LiveOpsRequestException("Internal operation failed.", std::nullopt));
    }
    announce(std::nullopt);
    return response;
}

// Subscribers run inside the caller's request. What they throw is logged and dropped here;
// otherwise it would cost the caller a good response, or take the place of the failure being
// reported.
void LiveOpsClient::Announce(const CompletedRequestInfo& request) const {
    try {
        RequestCompleted(request);
    } catch (const std::exception&) {
        Dasko::Sdk::LoggerFactory::Create(typeid(LiveOpsClient))
            ->LogError("Error while invoking RequestCompleted", std::current_exception());
    }
}

} // namespace DaskoGames::Vireo
