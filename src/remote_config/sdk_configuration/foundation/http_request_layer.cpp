#include "remote_config/sdk_configuration/foundation/http_request_layer.h"

#include <map>

#include <fmt/format.h>

#include "engine/base/enum_names.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk {
namespace {

using Outcome = HttpResponse::Outcome;

constexpr int kFirstServerError = 500;

bool IsWorthRetrying(const HttpResponse& response) {
    if (response.outcome == Outcome::Answered)
        return response.status >= kFirstServerError;
    return response.outcome == Outcome::TimedOut || response.outcome == Outcome::ConnectionFailed;
}

void ThrowUnlessSuccessful(const HttpResponse& response, int attempts) {
    switch (response.outcome) {
    case Outcome::TimedOut:
    case Outcome::Cancelled:
        throw HttpRequestExecutionException("Client side timeout.", HttpFailureCause::Timeout, attempts);
    case Outcome::ConnectionFailed:
        throw HttpRequestExecutionException(response.error, HttpFailureCause::ConnectionError, attempts);
    case Outcome::TooLarge:
        throw HttpRequestExecutionException("Payload deserialization error: " + response.error + ".",
                                            HttpFailureCause::UnsupportedResponsePayload, attempts);
    case Outcome::BadAddress:
        throw HttpRequestExecutionException("Unexpected error.", HttpFailureCause::Other, attempts);
    case Outcome::Answered:
        if (response.status / 100 != 2)
            throw HttpRequestExecutionException(
                fmt::format("Response finished with status code other than 2xx. Status code: {0} ({1})",
                            response.status, HttpStatusName(response.status)),
                HttpFailureCause::NonSuccessStatusCode, attempts, response);
    }
}

} // namespace

HttpRequestExecutionException::HttpRequestExecutionException(const std::string& message, HttpFailureCause cause,
                                                             int attemptsMade, std::optional<HttpResponse> answer)
    : std::runtime_error(message), StatusCode(answer ? answer->status : 0), AttemptsMade(attemptsMade), Cause(cause),
      HttpResponseMessage(std::move(answer)) {}

std::string HttpStatusName(int statusCode) {
    // clang-format off
    static const std::map<int, std::string> kNames{
        {200, "OK"}, {201, "Created"}, {202, "Accepted"}, {204, "NoContent"}, {301, "MovedPermanently"}, {302, "Found"},
        {303, "SeeOther"}, {304, "NotModified"}, {307, "TemporaryRedirect"}, {308, "PermanentRedirect"},
        {400, "BadRequest"}, {401, "Unauthorized"}, {403, "Forbidden"}, {404, "NotFound"}, {405, "MethodNotAllowed"},
        {406, "NotAcceptable"}, {408, "RequestTimeout"}, {409, "Conflict"}, {410, "Gone"},
        {413, "RequestEntityTooLarge"}, {415, "UnsupportedMediaType"}, {422, "UnprocessableEntity"},
        {429, "TooManyRequests"}, {500, "InternalServerError"}, {501, "NotImplemented"}, {502, "BadGateway"},
        {503, "ServiceUnavailable"}, {504, "GatewayTimeout"}};
    // clang-format on
    const auto found = kNames.find(statusCode);
    return found == kNames.end() ? std::to_string(statusCode) : found->second;
}

int HttpJsonPost::Execute(const CancellationToken& token, const std::function<void(const std::string&)>& read) const {
    const auto logger = LoggerFactory::Create(typeid(HttpJsonPost));
    const HttpRequest request{.url = Host + Path,
                              .body = Payload,
                              .timeout = std::chrono::milliseconds(static_cast<int64_t>(AttemptTimeoutSeconds * 1000)),
                              .maxResponseBytes = JsonToken::kMaxBytes};
    HttpResponse response;
    int attempts = 0;
    while (true) {
        ++attempts;
        logger->LogTrace(
            fmt::format("HTTP request to {0}{1}. Attempt {2} of {3}", Host, Path, attempts, RetryCount + 1));
        response = HttpPost(request, [&token] { return token.IsCancelled(); });
        if (response.outcome == Outcome::Answered)
            logger->LogTrace(
                fmt::format("HTTP response from {0}{1}: {2}", Host, Path, HttpStatusName(response.status)));
        else
            logger->LogTrace(fmt::format("HTTP request to {}{} failed. {}", Host, Path, EnumName(response.outcome)));

        if (attempts > RetryCount || !IsWorthRetrying(response))
            break;
        if (!token.Sleep(RetryDelay.BaseSeconds + RetryDelay.StepSeconds * attempts)) {
            response = {.outcome = Outcome::Cancelled};
            break;
        }
    }

    ThrowUnlessSuccessful(response, attempts);
    try {
        read(response.body);
    } catch (const std::exception& error) {
        throw HttpRequestExecutionException(fmt::format("Payload deserialization error: {}.", error.what()),
                                            HttpFailureCause::UnsupportedResponsePayload, attempts, response);
    }
    return response.status;
}

} // namespace Dasko::Sdk
