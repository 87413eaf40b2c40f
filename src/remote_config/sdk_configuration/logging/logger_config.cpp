/*
 * Decides by category and level which log messages are let through, and names the logging settings
 * field by field. A message's level is turned into a flag and tested against one set of levels.
 * That set belongs to the first of the message's categories that has an entry, or is the default
 * set when none has.
 */
#include "remote_config/sdk_configuration/logging/logger_config.h"

#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk {
namespace {

// LogLevel's values are not bits, so they cannot be combined directly: Warning is 2000 there and 4
// here. A value outside the four throws.
LogLevels FlagOf(LogLevel logLevel) {
    switch (logLevel) {
    case LogLevel::Trace:
        return LogLevels::Trace;
    case LogLevel::Info:
        return LogLevels::Info;
    case LogLevel::Warning:
        return LogLevels::Warning;
    case LogLevel::Error:
        return LogLevels::Error;
    }
    throw std::out_of_range("logLevel");
}

} // namespace

// Adding a flag that is already present changes nothing. For Info, Warning and Error the set is
// 14: 14 | 2 stays 14, so Info is in, while 14 | 1 is 15, so Trace is not. Everything is -1, with
// all bits set, and absorbs any flag.
bool Includes(LogLevels levels, LogLevel logLevel) {
    return (levels | FlagOf(logLevel)) == levels;
}

bool LogFilter::IsDiscarded(const LogMessage& message) const {
    // Needs the categories ordered from most to least specific, since the first entry found
    // settles the matter even if a parent's entry says otherwise.
    for (const std::string& category : message.SourceCategories)
        if (const auto entry = CategorySpecificFilters.find(category); entry != CategorySpecificFilters.end())
            return !Includes(entry->second, message.Level);
    return !Includes(DefaultAllowedLogLevels, message.Level);
}

void LogFilter::Describe(Configuration::ConfigFields& fields) {
    fields.Add("DefaultAllowedLogLevels", DefaultAllowedLogLevels);
    fields.Add("CategorySpecificFilters", CategorySpecificFilters);
}

void StackTraceOptions::Describe(Configuration::ConfigFields& fields) {
    fields.Add("LogLevelsWithStackTrace", LogLevelsWithStackTrace);
    fields.Add("EnableFileInfo", EnableFileInfo);
}

LoggerConfig::LoggerConfig() {
    constexpr LogLevels kFromInfoUp = LogLevels::Info | LogLevels::Warning | LogLevels::Error;
    LogFilter.CategorySpecificFilters = {{"Dasko.Sdk", kFromInfoUp}, {"DaskoGames", kFromInfoUp}};
}

void LoggerConfig::Describe(Configuration::ConfigFields& fields) {
    fields.Add("LogFilter", LogFilter);
    fields.Add("StackTraceOptions", StackTraceOptions);
    fields.Add("OutputsForDiscardedLogs", OutputsForDiscardedLogs);
    fields.Add("PrefixLogMessageWithItsCategory", PrefixLogMessageWithItsCategory);
}

} // namespace Dasko::Sdk
