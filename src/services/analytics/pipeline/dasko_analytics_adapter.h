#pragma once

#include "services/analytics/analytics_services.h"
#include "services/analytics/pipeline/events_sink.h"

namespace Dasko::Sdk {

/// The publisher's own analytics service: it makes a record of whatever it is given, adds some of its own, and leaves
/// them to the sink. It takes no notice of the consents.
class DaskoAnalyticsAdapter final : public AnalyticsBase, public Referable {
public:
    DaskoAnalyticsAdapter();
    DaskoAnalyticsAdapter(PropertiesProviders providers, IFileSystem& fileSystem,
                          const INetworkInformation& networkInformation);

    static PropertiesProviders InstantiatePropertiesProviders();

    bool SupportsEditor() const override { return true; }
    void Initialize(std::function<void()> onInitialized) override;
    void TrackErrorEvent(ErrorSeverity severity, const std::string& message) override;
    void TrackAdRevenue(const AdRevenueData& adRevenueData) override;
    void TrackEvent(const AnalyticsEvent& analyticsEvent) override;
    void Track(RuntimeAnalyticsEvent record);

private:
    RecordTracker Tracker() { return std::bind_front(&DaskoAnalyticsAdapter::Track, this); }
    void TrackLegacyStorageSize();

    std::shared_ptr<IMetricRecorder> m_eventCreatedMetricRecorder;
    AppLifeCycleTool m_appLifeCycleTool;
    EventsSink m_sink;
    DaskoAnalyticsFpsTool m_analyticsFpsTool;
    DaskoAnalyticsSceneChangeTool m_sceneChangeTool;
    Ref<Object> m_proxyObject;
};

} // namespace Dasko::Sdk
