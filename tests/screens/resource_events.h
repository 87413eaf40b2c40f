#pragma once

#include "core/shortcuts.h"
#include "engine/base/enum_names.h"
#include "services/analytics/analytic_manager.h"

/// Collects the resource events that are reported while it lives, as "Sink soft_currency 10 weaponUpgrade rifle".
class ResourceEvents : public Referable, public IAnalyticsHandler {
public:
    ResourceEvents() { Shortcuts::Get<AnalyticManager>()->RegisterAnalyticsHandler(this); }
    ~ResourceEvents() override { Shortcuts::Get<AnalyticManager>()->UnregisterAnalyticsHandler(this); }

    std::vector<std::string> Take() { return std::exchange(m_events, {}); }

private:
    void TrackDesignEvent(const std::string&) override {}
    void TrackDesignEvent(const std::string&, float) override {}
    void TrackAttributionEvent(const std::string&) override {}
    void TrackProgressionEvent(AnalyticManager::ProgressionStatus, const std::string&) override {}
    void TrackIAPEvent(const std::string&, const std::string&, double) override {}
    void TrackResourceEvent(AnalyticManager::ResourceEventFlowType flow, const std::string& currency, float amount,
                            const std::string& itemType, const std::string& itemId) override {
        m_events.push_back(fmt::format("{} {} {} {} {}", EnumName(flow), currency, amount, itemType, itemId));
    }

    std::vector<std::string> m_events;
};
