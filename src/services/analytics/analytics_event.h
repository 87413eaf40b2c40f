#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "remote_config/sdk_configuration/foundation/guid.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"

namespace Dasko::Sdk {

class IAnalytics;

/// Something that the SDK reports. A subclass lists its data in Properties; its name and its keys are sent in
/// underscore case, so `LevelLoaded` with `LoadTimeMs` becomes "level_loaded" with "load_time_ms".
class AnalyticsEvent {
public:
    virtual ~AnalyticsEvent() = default;

    /// Sent as they are, and in place of a property with the same key.
    JsonMap ExtraParameters;

    const Guid& EventId() const { return m_eventId; }
    const std::string& EventCategory() const { return m_eventCategory; }

    virtual std::string EventName() const;
    virtual JsonMap GetData() const;
    /// How a service with the older, design-event interface hears of this event.
    virtual void TrackThroughIAnalytics(IAnalytics& implementer, bool isForwardingToDaskoAnalytics) const;
    /// A design event's name and value.
    virtual std::pair<std::string, std::optional<float>> ToGameAnalyticsFormat() const;

    std::string ToJson() const;
    JsonMap ObjectPropertiesToDictionary() const;

    static std::string ToUnderscoreCase(std::string_view text);
    /// The name of the live-ops environment, if there is one.
    static std::optional<std::string> ActiveEnvironment();

protected:
    explicit AnalyticsEvent(std::string eventCategory);

    /// The subclass's properties under their own names, in order.
    virtual JsonMap Properties() const { return {}; }

private:
    Guid m_eventId = Guid::New();
    std::string m_eventCategory;
};

} // namespace Dasko::Sdk
