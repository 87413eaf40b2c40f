/*
 * Sends one HTTP POST through libcurl and blocks the caller until it is answered, fails or is
 * cancelled. The address is checked first: https may go anywhere, plain http only to this machine.
 * HttpPost then sets up the handle, Transfer drives it in short steps while Receive gathers the
 * body, and curl's result code is turned into an outcome.
 */
#include "engine/platform/http.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <memory>
#include <mutex>

namespace {

using Outcome = HttpResponse::Outcome;

constexpr int kPollMilliseconds = 5;

template <typename T, auto Free>
using Owned = std::unique_ptr<T, decltype([](T* handle) { Free(handle); })>;

struct Address {
    std::string scheme;
    std::string host;

    // An address that does not parse leaves both fields empty, so it counts as neither allowed nor
    // loopback.
    explicit Address(const std::string& url) {
        const Owned<CURLU, curl_url_cleanup> parsed(curl_url());
        if (curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK)
            return;
        const auto part = [&](CURLUPart which) {
            char* text = nullptr;
            curl_url_get(parsed.get(), which, &text, 0);
            const Owned<char, curl_free> owner(text);
            return std::string(text ? text : "");
        };
        scheme = part(CURLUPART_SCHEME);
        host = part(CURLUPART_HOST);
    }

    bool IsLoopback() const {
        in_addr number{};
        return host == "localhost" || host == "[::1]" ||
               (inet_pton(AF_INET, host.c_str(), &number) == 1 && ntohl(number.s_addr) >> 24 == 127);
    }
};

struct Download {
    size_t limit = 0;
    std::string body{};
};

size_t Receive(char* bytes, size_t, size_t count, void* target) {
    auto& download = *static_cast<Download*>(target);
    // Returning less than was offered makes curl stop with CURLE_WRITE_ERROR, which Classify
    // reports as TooLarge. The body never exceeds the limit, so the subtraction cannot wrap. With
    // a limit of 100 and 90 bytes held, 10 more fit and 11 end the transfer.
    if (count > download.limit - download.body.size())
        return 0;
    download.body.append(bytes, count);
    return count;
}

CURLcode Transfer(CURL* easy, const std::function<bool()>& cancelled) {
    const Owned<CURLM, curl_multi_cleanup> multi(curl_multi_init());
    curl_multi_add_handle(multi.get(), easy);
    // Stands if the loop ends because the caller cancelled, and Classify maps it to Cancelled.
    CURLcode result = CURLE_ABORTED_BY_CALLBACK;
    while (!cancelled || !cancelled()) {
        int running = 0;
        // With a single transfer, none running means it is over, and its result waits in the
        // message queue.
        if (curl_multi_perform(multi.get(), &running) != CURLM_OK || running == 0) {
            const CURLMsg* message = curl_multi_info_read(multi.get(), &running);
            result = message ? message->data.result : CURLE_FAILED_INIT;
            break;
        }
        // Returns early on socket activity, and otherwise soon enough for a cancellation to be
        // noticed.
        curl_multi_poll(multi.get(), nullptr, 0, kPollMilliseconds, nullptr);
    }
    // The easy handle belongs to the caller and has to leave the multi handle before either is
    // cleaned up.
    curl_multi_remove_handle(multi.get(), easy);
    return result;
}

Outcome Classify(CURLcode code) {
    switch (code) {
    case CURLE_OPERATION_TIMEDOUT:
        return Outcome::TimedOut;
    case CURLE_ABORTED_BY_CALLBACK:
        return Outcome::Cancelled;
    case CURLE_WRITE_ERROR:
        return Outcome::TooLarge;
    default:
        return Outcome::ConnectionFailed;
    }
}

} // namespace

bool IsAllowedHttpAddress(const std::string& url) {
    const Address address(url);
    return address.scheme == "https" || (address.scheme == "http" && address.IsLoopback());
}

// False for a refused address as well, since that is never contacted.
bool NeedsNetwork(const std::string& url) {
    return IsAllowedHttpAddress(url) && !Address(url).IsLoopback();
}

HttpResponse HttpPost(const HttpRequest& request, const std::function<bool()>& cancelled) {
    static std::once_flag started;
    std::call_once(started, [] { curl_global_init(CURL_GLOBAL_DEFAULT); });
    if (!IsAllowedHttpAddress(request.url))
        return {.outcome = Outcome::BadAddress, .error = "The address must be https, or http on this machine"};

    // Curl keeps pointers to the header list, the body and the download instead of copying them.
    // The list and the download are declared before the handle so that they outlive it.
    const Owned<curl_slist, curl_slist_free_all> headers(
        curl_slist_append(nullptr, ("Content-Type: " + request.contentType).c_str()));
    Download download{.limit = request.maxResponseBytes};
    const Owned<CURL, curl_easy_cleanup> handle(curl_easy_init());
    CURL* easy = handle.get();
    curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers.get());
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
    // To curl a timeout of 0 means no limit, so 0 or less becomes 1 ms.
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, std::max(1L, long(request.timeout.count())));
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &download);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    // Otherwise giving up waits for a name look-up that may hang for many seconds.
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);
    if (Address(request.url).IsLoopback())
        curl_easy_setopt(easy, CURLOPT_PROXY, "");

    if (const CURLcode code = Transfer(easy, cancelled); code != CURLE_OK) {
        const Outcome outcome = Classify(code);
        return {.outcome = outcome,
                .error = outcome == Outcome::TooLarge ? "The answer is too large" : curl_easy_strerror(code)};
    }
    // Any HTTP status counts as answered, a 404 too; judging it is left to the caller.
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    return {.outcome = Outcome::Answered, .status = int(status), .body = std::move(download.body)};
}
