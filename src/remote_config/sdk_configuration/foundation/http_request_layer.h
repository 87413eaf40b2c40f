#pragma once

#include <optional>
#include <stdexcept>
#include <string>

#include "engine/async/task.h"
#include "engine/platform/http.h"

namespace Dasko::Sdk {

enum class HttpFailureCause { Other, NonSuccessStatusCode, Timeout, UnsupportedResponsePayload, ConnectionError };

class HttpRequestExecutionException : public std::runtime_error {
public:
    HttpRequestExecutionException(const std::string& message, HttpFailureCause cause, int attemptsMade,
                                  std::optional<HttpResponse> answer = std::nullopt);

    int StatusCode; ///< 0 without an answer.
    int AttemptsMade;
    HttpFailureCause Cause;
    std::optional<HttpResponse> HttpResponseMessage;
};

/// "NotFound" for 404; the number for a status without a name.
std::string HttpStatusName(int statusCode);

/// The wait before attempt n is BaseSeconds + StepSeconds * (n - 1).
struct HttpRetryDelay {
    double BaseSeconds = 2;
    double StepSeconds = 1.25;
};

/// A JSON POST that is tried again after a failure or a status of 500 or more.
struct HttpJsonPost {
    std::string Host; ///< With its scheme.
    std::string Path;
    std::string Payload;
    int RetryCount = 0;
    double AttemptTimeoutSeconds = 10;
    HttpRetryDelay RetryDelay = {};

    /// Blocks, so it belongs on a worker. `read` gets the body of a 2xx answer and throws when it cannot use it. Every
    /// failure is an HttpRequestExecutionException. Gives the answer's status.
    int Execute(const CancellationToken& token, const std::function<void(const std::string&)>& read) const;
};

} // namespace Dasko::Sdk
