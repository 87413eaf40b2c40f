/*
 * Runs an HTTP server on a thread of its own and answers the client under test from a list of
 * prepared replies, some of them broken on purpose. Both paths share that list and one record of
 * request bodies, which tests take out or wait for. One mutex guards what the handlers and the
 * test share, and one condition variable tells of new requests and of the stop.
 */
#include "remote_config/live_ops_server.h"

#include <condition_variable>
#include <csignal>
#include <httplib.h>

using Dasko::Sdk::JsonToken;

struct LiveOpsServer::State {
    httplib::Server server;
    int port = 0;
    std::thread thread;

    std::mutex mutex;
    std::condition_variable changed;
    std::vector<Reply> replies{Reply()};
    std::vector<JsonToken> requests;
    bool stopping = false;

    void Answer(const httplib::Request& request, httplib::Response& response) {
        std::unique_lock lock(mutex);
        requests.push_back(JsonToken::Parse(request.body));
        changed.notify_all();
        // A copy, since the erase below would destroy the original. The list must never be empty;
        // its last reply stays for later requests.
        const Reply reply = replies.front();
        if (replies.size() > 1)
            replies.erase(replies.begin());

        response.status = reply.status;
        // Waiting gives up the mutex, so other requests are still answered meanwhile.
        if (reply.manner == Reply::Manner::Never)
            changed.wait(lock, [this] { return stopping; });
        else if (reply.manner == Reply::Manner::Whole)
            response.set_content(reply.body, "application/json");
        else
            response.set_content_provider(reply.body.size(), "application/json",
                                          [body = reply.body](size_t, size_t, httplib::DataSink& sink) {
                                              // The full length is already announced, so half a
                                              // body followed by false breaks the connection in
                                              // mid-answer. The lambda owns its copy of the body
                                              // because it runs after Answer has returned.
                                              sink.write(body.data(), body.size() / 2);
                                              return false;
                                          });
    }
};

LiveOpsServer::Reply LiveOpsServer::Configuration(std::string_view hash, std::string_view variables) {
    // The variables go in unquoted and unchecked, so a test can also send a wrong shape such as
    // [1].
    return {200, fmt::format(R"({{"config": {{"config_hash": "{}", "conf": {}}}}})", hash, variables)};
}

LiveOpsServer::LiveOpsServer() : m_state(std::make_unique<State>()) {
    // The client hangs up on answers that are too long.
    std::signal(SIGPIPE, SIG_IGN);
    State& state = *m_state;
    for (const char* path : {"/api/v2/config", "/appevent"})
        state.server.Post(path, [&state](const auto& request, auto& response) { state.Answer(request, response); });
    // Binding comes before the thread starts, so the port is known to it and to Address.
    state.port = state.server.bind_to_any_port("127.0.0.1");
    state.thread = std::thread([&state] { state.server.listen_after_bind(); });
    while (!state.server.is_running())
        std::this_thread::yield();
}

LiveOpsServer::~LiveOpsServer() {
    Stop();
}

void LiveOpsServer::Serve(std::vector<Reply> replies) {
    const std::lock_guard lock(m_state->mutex);
    m_state->replies = std::move(replies);
}

void LiveOpsServer::Stop() {
    if (!m_state->thread.joinable())
        return;
    {
        // A handler may be held in a reply of manner Never. It must see the flag and wake, or the
        // join below would not end; the lock is let go first because the handler needs it to go
        // on.
        const std::lock_guard lock(m_state->mutex);
        m_state->stopping = true;
    }
    m_state->changed.notify_all();
    m_state->server.stop();
    m_state->thread.join();
}

std::string LiveOpsServer::Address() const {
    return fmt::format("http://127.0.0.1:{}", m_state->port);
}

DaskoGames::Vireo::LiveOpsClientConfig LiveOpsServer::ClientConfig() const {
    return {.LiveOpsHost = Address(), .SingleRequestTimeout = 20, .RetryDelay = {0, 0}};
}

std::vector<JsonToken> LiveOpsServer::TakeRequests() {
    const std::lock_guard lock(m_state->mutex);
    return std::exchange(m_state->requests, {});
}

void LiveOpsServer::WaitForRequest() {
    std::unique_lock lock(m_state->mutex);
    // Returns at once if a request is already recorded, and leaves it for TakeRequests.
    m_state->changed.wait(lock, [this] { return !m_state->requests.empty(); });
}
