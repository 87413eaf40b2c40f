#pragma once

#include <memory>
#include <mutex>
#include <optional>

#include "remote_config/polytrial/live_ops_client.h"
#include "remote_config/polytrial/polytrial_response_cache.h"
#include "remote_config/polytrial/resources_environment_provider.h"

namespace DaskoGames::Vireo {

/// Does the segmented-testing service's errands: finds the answer that the device already has, sends requests from a
/// worker, and caches what comes back. Requests may overlap, and each keeps the client alive until it ends.
class PolytrialClient : public std::enable_shared_from_this<PolytrialClient> {
public:
    using Answer = std::optional<PolytrialResponseData>;

    static constexpr const char* PathToDefaultConfig = "Poly-Trial/default-response-data.json";

    PolytrialClient(LiveOpsClientConfig config, Dasko::Sdk::IFileSystem& fileSystem);

    LiveOpsClient& LiveOps() { return m_liveOpsClient; }
    ResourcesEnvironmentProvider& EnvironmentProvider() { return m_environmentProvider; }
    const Vireo::DebugOptions& DebugOptions() const { return m_debugOptions; }

    /// The cached answer, or else the shipped default, or else none.
    Task<Answer> Initialize(std::optional<std::string> daskoLabToken);
    /// The server's configuration, or the last one when it sends none.
    Task<Answer> FetchConfig(std::string userId, JsonMap attributes, CancellationToken token = {});

private:
    Task<Answer> LoadShippedDefault();
    Answer ProcessResponse(const LiveOpsConfigResponse& response);
    Answer LastConfig() const;
    void SetLastConfig(Answer data);

    std::optional<std::string> m_daskoLabToken;
    const Vireo::DebugOptions m_debugOptions;
    LiveOpsClient m_liveOpsClient;
    ResourcesEnvironmentProvider m_environmentProvider;
    Dasko::Sdk::IFileSystem& m_fileSystem;
    std::shared_ptr<Dasko::Sdk::ILogger> m_logger;
    PolytrialResponseCache m_cache;

    std::mutex m_processingLock;         ///< One answer at a time, so that the cache ends up with the last one taken.
    mutable std::mutex m_lastConfigLock; ///< Never held over a write to disk: the main thread takes it too.
    Answer m_lastPolytrialConfig;
};

} // namespace DaskoGames::Vireo
