#pragma once

#include <map>
#include <string>
#include <vector>

#include "remote_config/sdk_configuration/config_record.h"
#include "remote_config/sdk_configuration/logging/log_output.h"

namespace Dasko::Sdk {

/// A set of levels; in the catalog, the sum of its flags.
enum class LogLevels { Nothing = 0, Trace = 1, Info = 2, Warning = 4, Error = 8, Everything = -1 };

constexpr LogLevels operator|(LogLevels a, LogLevels b) {
    return static_cast<LogLevels>(static_cast<int>(a) | static_cast<int>(b));
}

bool Includes(LogLevels levels, LogLevel logLevel);

/// Which messages are let through. The most specific of a message's categories that has an entry decides.
struct LogFilter {
    LogLevels DefaultAllowedLogLevels = LogLevels::Everything;
    std::map<std::string, LogLevels> CategorySpecificFilters;

    bool IsDiscarded(const LogMessage& message) const;
    void Describe(Configuration::ConfigFields& fields);
};

struct StackTraceOptions {
    LogLevels LogLevelsWithStackTrace = LogLevels::Warning | LogLevels::Error;
    bool EnableFileInfo = true;

    void Describe(Configuration::ConfigFields& fields);
};

/// The settings of the SDK's logging. By default the SDK's own classes log from Info upward.
struct LoggerConfig : Configuration::ConfigRecord {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-logger",
                                                            .ProjectSettingsTabPath = "DASKO/Logging"};

    Sdk::LogFilter LogFilter;
    Sdk::StackTraceOptions StackTraceOptions;
    std::vector<const ClassInfo*> OutputsForDiscardedLogs;
    bool PrefixLogMessageWithItsCategory = false;

    LoggerConfig();
    void Describe(Configuration::ConfigFields& fields) override;
};

} // namespace Dasko::Sdk
