#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "remote_config/polytrial/live_ops_client.h"

namespace Dasko::Sdk {
class ILogger;
}

namespace DaskoGames::Vireo {

class PolytrialClient;

/// The variables of the test variants that the player is in.
struct PolytrialConfig {
    std::optional<std::string> Hash = ""; ///< An answer without a hash differs from this initial, empty one.
    JsonMap Parameters;
};

struct SegmentationInfo {
    std::vector<std::string> VariantIds;
    std::vector<std::string> SegmentNames;
    std::optional<std::string> SegmentBitArray = "";
    std::vector<AnalyticsEventPredicate> SegmentationEventPredicates;

    bool operator==(const SegmentationInfo&) const = default;
};

/// The server's environment that this build talks to.
struct PolytrialEnvironment {
    std::optional<std::string> Name;
};

/// A mark that ties a class to one of those environments. It is for authoring tools: the game never reads it.
struct EnvironmentAttribute {
    std::string EnvironmentName;
};

/// Obtains the player's configuration: from the device at once, then from the live-ops server. Without a server's
/// address it never sends anything. It lives on the main thread, and must outlive its tasks.
class PolytrialService {
public:
    explicit PolytrialService(LiveOpsClientConfig config);

    static PolytrialService& Instance();
    static void ReplaceInstance(LiveOpsClientConfig config = LiveOpsClientConfig::FromSettings());

    Event<> ConfigUpdated;           ///< Only for another hash.
    Event<> SegmentationInfoUpdated; ///< Only for a real change.
    Event<const CompletedRequestInfo&>& RequestCompleted();

    const PolytrialConfig& Config() const { return m_config; }
    const Vireo::SegmentationInfo& SegmentationInfo() const { return m_segmentationInfo; }
    std::optional<PolytrialEnvironment> Environment() const;
    const Vireo::DebugOptions& DebugOptions() const;
    /// Whether the last request succeeded.
    bool IsSynchronized() const { return m_isSynchronized; }

    Task<> Initialize(std::optional<std::string> daskoLabToken);
    /// A failure is logged and leaves the previous values; the task itself does not fail.
    Task<> FetchConfig(std::string userId);
    /// Until a fetch has succeeded, attributes wait to go with the next one.
    Task<> PushAttributes(std::string userId, JsonMap attributes);

private:
    Task<bool> Request(std::string userId, JsonMap attributes);
    void LogFailure(const std::exception& error) const;
    void UpdateValues(const std::optional<PolytrialResponseData>& data);

    PolytrialConfig m_config;
    Vireo::SegmentationInfo m_segmentationInfo;
    bool m_isSynchronized = false;
    std::shared_ptr<Dasko::Sdk::ILogger> m_logger;
    std::shared_ptr<PolytrialClient> m_polyTrialClient;
    JsonMap m_pendingAttributes;
    bool m_firstConfigFetched = false;
};

} // namespace DaskoGames::Vireo
