/*
 * Supplies the default metrics factory, which gives out one do-nothing recorder for each counter
 * and gauge, whatever its name, unit or labels. Callers can record without first asking whether
 * metrics are in use.
 */
#include "remote_config/startup/metrics.h"

namespace Dasko::Sdk {
namespace {

class NoMetricsRecorder final : public IMetricRecorder {
    void Record(double, const MetricLabels&) override {}
};

class NoMetricsRecorderFactory final : public IMetricRecorderFactory {
    using Recorder = std::shared_ptr<IMetricRecorder>;

    Recorder CreateCounter(const std::string&, const std::string&, const MetricLabels&) override { return m_recorder; }
    Recorder CreateGauge(const std::string&, const std::string&, const MetricLabels&) override { return m_recorder; }

    // Sharing it is possible because the recorder keeps no state.
    Recorder m_recorder = std::make_shared<NoMetricsRecorder>();
};

} // namespace

IMetricRecorderFactory& IMetricRecorderFactory::Default() {
    static NoMetricsRecorderFactory factory;
    return factory;
}

} // namespace Dasko::Sdk
