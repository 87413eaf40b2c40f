#pragma once

#include <memory>
#include <optional>
#include <string>

namespace Dasko::Sdk {
class ILogger;
}

namespace DaskoGames::Vireo {

/// One of the live-ops server's environments, such as a staging one.
struct LiveOpsEnvironment {
    std::optional<std::string> Name;
};

/// Knows which environment this build talks to. A developer names it in an optional resource.
class ResourcesEnvironmentProvider {
public:
    explicit ResourcesEnvironmentProvider(
        std::string environmentJsonResourcesPath = "Dasko/liveops_active_environment");

    /// A missing resource changes nothing, and neither does a broken one, which is logged.
    void ReadEnvironment();
    const std::optional<LiveOpsEnvironment>& ActiveEnvironment() const { return m_activeEnvironment; }

private:
    std::string m_environmentJsonResourcesPath;
    std::shared_ptr<Dasko::Sdk::ILogger> m_logger;
    std::optional<LiveOpsEnvironment> m_activeEnvironment;
};

} // namespace DaskoGames::Vireo
