#pragma once

#include "remote_config/polytrial/live_ops_client.h"

#include <memory>
#include <string>
#include <vector>

/// A real live-ops server, or event collector, on loopback. It gives its replies in order, and repeats the last.
class LiveOpsServer {
public:
    struct Reply {
        enum class Manner { Whole, Cut, Never };

        int status = 200;
        std::string body = "{}";
        Manner manner = Manner::Whole;
    };

    /// A good answer with these variables, given as a JSON object.
    static Reply Configuration(std::string_view hash, std::string_view variables);

    LiveOpsServer();
    ~LiveOpsServer();

    void Serve(std::vector<Reply> replies);
    /// From then on its port refuses connections.
    void Stop();

    std::string Address() const;
    /// Points at this server, and retries without waiting.
    DaskoGames::Vireo::LiveOpsClientConfig ClientConfig() const;
    /// The bodies of the requests since the last call.
    std::vector<Dasko::Sdk::JsonToken> TakeRequests();
    void WaitForRequest();

private:
    struct State;
    std::unique_ptr<State> m_state;
};
