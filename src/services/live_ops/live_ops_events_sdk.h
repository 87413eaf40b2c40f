#pragma once

#include "core/settings_asset.h"
#include "engine/scene/engine.h"

#include <map>
#include <set>
#include <variant>

class Reader;
template <class T>
struct Codec;

/// An event's data. It is authored as JSON, and handed on as its text.
struct LiveOpsData {
    std::string Json;
};

template <>
struct Codec<LiveOpsData> {
    static void Read(LiveOpsData& data, const Reader& reader);
};

struct LiveOpsEvent {
    std::string Name;
    /// The value of that attribute at which it is active, unless "event_taken" has it too. It stays so while
    /// "event_waiting" has it, for a player who closed the game before he saw it.
    int LevelProgression = 0;
    LiveOpsData Payload;

    void Describe(Fields& fields);
};

/// What a live-ops dashboard would hold.
class LiveOpsSettings : public SettingsAssetSingleton<LiveOpsSettings> {
public:
    std::string ApiKey;
    std::vector<LiveOpsEvent> Events;

private:
    void Describe(Fields& fields) override;
};

/// Stands in for a live-ops service, with no host: it aims the events of `LiveOpsSettings` at the player's attributes.
class LiveOpsEventsSdk final : public EngineSystem {
public:
    enum class Stage { Test, Live };
    using AttributeValue = std::variant<int, bool>;
    using Attributes = std::map<std::string, AttributeValue>;

    std::string UserId;
    std::string ApiKey;
    Stage EnvironmentStage = Stage::Test;

    Event<const std::string&> OnSessionInitialized; ///< With the session's id.
    /// As an event becomes active, and not again while it stays so.
    Event<const LiveOpsEvent&> OnEventActive;

    static LiveOpsEventsSdk& Get() { return Engine::System<LiveOpsEventsSdk>(); }

    bool IsSessionInitialized() const { return m_isSessionInitialized; }
    /// Starts the session, or resumes it.
    void Start();
    void SetAttributes(const Attributes& attributes);
    const Attributes& PlayerAttributes() const { return m_attributes; }
    /// Looks again at which events are active.
    void RefreshContent();

private:
    Attributes m_attributes;
    std::set<std::size_t> m_activeEvents;
    bool m_isSessionInitialized = false;
};
