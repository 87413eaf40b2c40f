#pragma once

#include <chrono>
#include <functional>
#include <string>

struct HttpRequest {
    std::string url{}; ///< https, with its certificate checked; plain http is accepted for loopback only.
    std::string body{};
    std::string contentType = "application/json";
    std::chrono::milliseconds timeout{10'000}; ///< For the whole exchange.
    size_t maxResponseBytes = 8 << 20;
};

struct HttpResponse {
    enum class Outcome {
        Answered, ///< With any status; redirects are not followed.
        TimedOut,
        Cancelled,
        ConnectionFailed, ///< No such host, refused, a bad certificate, or cut off.
        TooLarge,
        BadAddress, ///< Nothing was sent.
    };

    Outcome outcome = Outcome::ConnectionFailed;
    int status = 0;
    std::string body{};
    std::string error{}; ///< Why there is no answer, in words.
};

/// Makes one attempt and blocks until it ends, so it belongs on a worker. `cancelled` is asked every few
/// milliseconds. Failures are outcomes, not exceptions.
HttpResponse HttpPost(const HttpRequest& request, const std::function<bool()>& cancelled = {});

/// Whether HttpPost would send anything to this address.
bool IsAllowedHttpAddress(const std::string& url);
/// Whether it can be reached only over a network. One on this machine is always there.
bool NeedsNetwork(const std::string& url);
