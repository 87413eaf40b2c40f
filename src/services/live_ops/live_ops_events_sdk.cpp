/*
 * Holds the player's attributes and decides from them which configured events are active.
 * SetAttributes merges values in, so attributes that a call leaves out keep their earlier values,
 * and no event becomes active until RefreshContent runs. Before Start has begun the session,
 * RefreshContent does nothing.
 */
#include "services/live_ops/live_ops_events_sdk.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/platform/device.h"

#include <nlohmann/json.hpp>

REGISTER_SETTINGS(LiveOpsSettings, "live_ops");

void Codec<LiveOpsData>::Read(LiveOpsData& data, const Reader& reader) {
    data.Json = reader.Json().dump();
}

void LiveOpsEvent::Describe(Fields& fields) {
    fields.Required("name", Name);
    fields.Required("level_progression", LevelProgression);
    fields.Required("payload", Payload);
}

void LiveOpsSettings::Describe(Fields& fields) {
    fields.Optional("ApiKey", ApiKey);
    fields.Optional("Events", Events);
}

void LiveOpsEventsSdk::Start() {
    if (!std::exchange(m_isSessionInitialized, true))
        OnSessionInitialized(Device::NewUuid());
}

void LiveOpsEventsSdk::SetAttributes(const Attributes& attributes) {
    for (const auto& [name, value] : attributes)
        m_attributes.insert_or_assign(name, value);
}

void LiveOpsEventsSdk::RefreshContent() {
    if (!m_isSessionInitialized)
        return;
    const auto is = [this](const std::string& name, AttributeValue value) {
        const auto attribute = m_attributes.find(name);
        return attribute != m_attributes.end() && attribute->second == value;
    };
    // With an event at level 5, progression 5 and event_taken 0 make it active, and event_taken 5
    // ends that. If event_waiting is 5, it stays active even at progression 6.
    const auto isMeant = [&is](int level) {
        return (is("level_progression", level) && !is("event_taken", level)) || is("event_waiting", level);
    };
    const std::vector<LiveOpsEvent>& events = Shortcuts::Get<LiveOpsSettings>()->Events;
    // An event is known by its index. Dropping one that is no longer meant lets it be raised anew
    // later.
    for (std::size_t index = 0; index < events.size(); ++index) {
        if (!isMeant(events[index].LevelProgression))
            m_activeEvents.erase(index);
        else if (m_activeEvents.insert(index).second)
            OnEventActive(events[index]);
    }
}
