#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace re2 {
class RE2;
}

namespace Dasko::Sdk {

struct EventSamplingInfo {
    std::optional<std::string> EventMatchRegex; ///< In RE2's syntax; it may match anywhere in the name.
    float Sampling = 0;

    void Describe(Configuration::ConfigFields& fields);
};

/// For each event name, the share of installations that send it.
struct EventSamplingConfig : Configuration::ConfigRecord {
    float DefaultSampling = 1;
    Configuration::ConfigArray<EventSamplingInfo> Overrides; ///< The first match decides.
    bool DisableSamplingInEditor = true;

    void Describe(Configuration::ConfigFields& fields) override;
};

struct AnalyticsSamplingConfig : EventSamplingConfig {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-analytics-sampling"};
};

struct AttributionSamplingConfig : EventSamplingConfig {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-attribution-sampling"};
};

/// An installation's one roll, and what it has decided so far. A name keeps its decision for the run.
class EventSamplerBase {
public:
    /// The same in every run of this installation.
    static int InstallationSeed();

    explicit EventSamplerBase(int seed);

    bool IsEventDiscarded(const std::shared_ptr<const EventSamplingConfig>& config, const std::string& eventName);

private:
    struct Override {
        std::shared_ptr<const re2::RE2> pattern;
        float share;
    };

    void Compile(const std::shared_ptr<const EventSamplingConfig>& config);

    double m_randomRoll;
    std::map<std::string, bool> m_eventSamplingResults;
    std::shared_ptr<const EventSamplingConfig> m_compiled;
    std::vector<Override> m_overrides;
};

/// Samples by the newest record of its kind.
template <class T>
class EventSampler : private EventSamplerBase {
public:
    EventSampler(Configuration::ConfigHandlePtr<T> configHandle, int seed)
        : EventSamplerBase(seed), m_configNode(std::move(configHandle)) {}

    bool IsEventDiscarded(const std::optional<std::string>& eventName) {
        m_configNode->UpdateConfig();
        if (ApplicationInfo::IsEditor && m_configNode->Config()->DisableSamplingInEditor)
            return false;
        return !eventName || EventSamplerBase::IsEventDiscarded(m_configNode->Config(), *eventName);
    }

private:
    Configuration::ConfigHandlePtr<T> m_configNode;
};

} // namespace Dasko::Sdk
