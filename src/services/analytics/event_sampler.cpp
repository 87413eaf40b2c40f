/*
 * Decides which event names an installation sends, so that a share of the installations, not of
 * the events, reports a name. The installation id gives a seed, the seed gives one roll, and the
 * roll is compared with the share that the config sets for the name. Decisions and compiled
 * patterns are kept between calls.
 */
#include "services/analytics/event_sampler.h"

#include <random>
#include <re2/re2.h>

#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/identifiers.h"

namespace Dasko::Sdk {

void EventSamplingInfo::Describe(Configuration::ConfigFields& fields) {
    fields.Add("EventMatchRegex", EventMatchRegex);
    fields.Add("Sampling", Sampling);
}

void EventSamplingConfig::Describe(Configuration::ConfigFields& fields) {
    fields.Add("DefaultSampling", DefaultSampling);
    fields.Add("Overrides", Overrides);
    fields.Add("DisableSamplingInEditor", DisableSamplingInEditor);
}

int EventSamplerBase::InstallationSeed() {
    // Unlike std::hash, a seed sequence gives the same number with every standard library.
    const std::string& id = Identifiers::InstallId();
    std::seed_seq sequence(id.begin(), id.end());
    std::uint32_t seed = 0;
    sequence.generate(&seed, &seed + 1);
    return static_cast<int>(seed);
}

// The generator's first 32-bit number over 2^32 lies from 0 up to, but not including, 1:
// 0x40000000 gives 0.25.
EventSamplerBase::EventSamplerBase(int seed)
    : m_randomRoll(static_cast<double>(std::mt19937(static_cast<std::uint32_t>(seed))()) / 0x1p32) {}

// `config` must not be null. A stored decision comes first, so a newer config affects just the
// names not asked about yet.
bool EventSamplerBase::IsEventDiscarded(const std::shared_ptr<const EventSamplingConfig>& config,
                                        const std::string& eventName) {
    if (const auto decided = m_eventSamplingResults.find(eventName); decided != m_eventSamplingResults.end())
        return decided->second;
    if (config != m_compiled)
        Compile(config);
    const auto match = std::ranges::find_if(
        m_overrides, [&eventName](const Override& entry) { return RE2::PartialMatch(eventName, *entry.pattern); });
    const float share = match == m_overrides.end() ? config->DefaultSampling : match->share;
    // With a share of 0.25, a roll of 0.2 sends and one of 0.3 discards. A share of 1 discards
    // nothing, since the roll stays below 1.
    return m_eventSamplingResults[eventName] = m_randomRoll > share;
}

void EventSamplerBase::Compile(const std::shared_ptr<const EventSamplingConfig>& config) {
    // Holding the record keeps its address from being reused, so the pointer comparison in
    // IsEventDiscarded cannot take a new record for this one.
    m_compiled = config;
    m_overrides.clear();
    for (const EventSamplingInfo& info : config->Overrides) {
        if (!info.EventMatchRegex)
            continue;
        // Patterns can come from a server. RE2 bounds the time and memory that one can take.
        const auto pattern = std::make_shared<const RE2>(*info.EventMatchRegex, RE2::Quiet);
        // The names of a skipped pattern fall to a later override or to DefaultSampling.
        if (pattern->ok())
            m_overrides.push_back({pattern, info.Sampling});
        else
            LoggerFactory::Create(typeid(EventSamplerBase))
                ->LogWarning("A sampling pattern is skipped: " + pattern->error());
    }
}

} // namespace Dasko::Sdk
