/*
 * Declares how code reports metrics: a factory makes a counter or gauge from a name, a unit and
 * labels, and values are then passed to the recorder it returns. Callers depend only on these
 * interfaces, so the default factory can be replaced by another implementation.
 */
#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

namespace Dasko::Sdk {

struct MetricLabel {
    std::string Name;
    // Holds a flag or a text, so a number has to be turned into text first.
    std::variant<bool, std::string> Value;
};

using MetricLabels = std::vector<MetricLabel>;

class IMetricRecorder {
public:
    virtual ~IMetricRecorder() = default;
    virtual void Record(double value, const MetricLabels& labels = {}) = 0;
};

class IMetricRecorderFactory {
public:
    virtual ~IMetricRecorderFactory() = default;

    /// Its recorders discard what they are given: no metric leaves the device.
    static IMetricRecorderFactory& Default();

    // Unlike in Record, the labels have no default here; a caller without labels passes an empty
    // list.
    virtual std::shared_ptr<IMetricRecorder> CreateCounter(const std::string& name, const std::string& unit,
                                                           const MetricLabels& labels) = 0;
    virtual std::shared_ptr<IMetricRecorder> CreateGauge(const std::string& name, const std::string& unit,
                                                         const MetricLabels& labels) = 0;
};

} // namespace Dasko::Sdk
