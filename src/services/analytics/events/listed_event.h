#pragma once

#include "services/analytics/analytics_event.h"

namespace Dasko::Sdk {

/// An event whose constructors say all: each adds its properties, and the last one gives the design form.
class ListedEvent : public AnalyticsEvent {
public:
    std::pair<std::string, std::optional<float>> ToGameAnalyticsFormat() const override {
        return m_design.value_or(AnalyticsEvent::ToGameAnalyticsFormat());
    }

protected:
    using AnalyticsEvent::AnalyticsEvent;

    void Add(std::string_view name, JsonToken value) { m_properties.Set(name, std::move(value)); }
    void SetDesign(std::string name, float value = 0) { m_design.emplace(std::move(name), value); }

private:
    JsonMap Properties() const final { return m_properties; }

    JsonMap m_properties;
    std::optional<std::pair<std::string, std::optional<float>>> m_design;
};

} // namespace Dasko::Sdk
