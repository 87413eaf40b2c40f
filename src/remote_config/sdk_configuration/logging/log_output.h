#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/date_time.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk {

struct StackFrame {
    std::string Method;
    std::string FileName; ///< Empty when file information is switched off.
    unsigned Line = 0;
};

struct LogMessage {
    std::string Message;
    LogLevel Level = LogLevel::Info;
    std::optional<StackFrame> StackTrace;      ///< Set by the stream, for the levels configured to have one.
    std::vector<std::string> SourceCategories; ///< The logger's category, then its parents.
    std::string Context;
    std::exception_ptr Exception;
    DateTime Timestamp; ///< UTC.
};

/// Where messages end up. Implementations are found in the type registry; one that needs settings registers a factory
/// that takes the `Configuration::IConfigService*`.
class ILogOutput {
public:
    virtual ~ILogOutput() = default;

    virtual void Initialize() = 0;
    /// Called on a worker thread, oldest message first.
    virtual void Push(const std::vector<LogMessage>& batch) = 0;
};

/// Thrown by an output that can no longer work; it is then removed.
class LogOutputUnusableException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Thrown by an output that failed on one batch; it stays.
class LogMessageProcessingException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

} // namespace Dasko::Sdk
