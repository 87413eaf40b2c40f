/*
 * Turns the shorthand logging calls into one Log call and keeps the single factory from which new
 * loggers come. That factory sits behind a mutex and is created as the console fallback on first
 * use, so a logger can be had before anything is installed. Installing another factory affects
 * only the Create calls that follow.
 */
#include "remote_config/sdk_configuration/logging/logger.h"

#include <mutex>

#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/console_log_output.h"

namespace Dasko::Sdk {
namespace {

class FallbackLogger final : public ILogger {
    void Log(LogLevel level, std::string message, std::string context, std::exception_ptr exception, Caller) override {
        // Without a message the exception is written alone, as an Error whatever level was passed.
        // With neither, nothing is written.
        if (!message.empty())
            WriteConsoleEntry(level, exception ? message + "\n" + ExceptionText(exception) : message, context);
        else if (exception)
            WriteConsoleEntry(LogLevel::Error, ExceptionText(exception), context);
    }
};

std::mutex s_mutex;
std::shared_ptr<ILoggerFactory> s_instance;

} // namespace

// The helpers hand the caller on explicitly, because Log's own default argument would name the
// line in the helper instead of the user's.
void ILogger::LogTrace(std::string message, Caller caller) {
    Log(LogLevel::Trace, std::move(message), {}, nullptr, caller);
}

void ILogger::LogInfo(std::string message, Caller caller) {
    Log(LogLevel::Info, std::move(message), {}, nullptr, caller);
}

void ILogger::LogWarning(std::string message, Caller caller) {
    Log(LogLevel::Warning, std::move(message), {}, nullptr, caller);
}

void ILogger::LogError(std::string message, std::exception_ptr exception, Caller caller) {
    Log(LogLevel::Error, std::move(message), {}, std::move(exception), caller);
}

void ILogger::LogError(std::exception_ptr exception, std::string context, Caller caller) {
    Log(LogLevel::Error, {}, std::move(context), std::move(exception), caller);
}

std::shared_ptr<ILogger> FallbackLoggerFactory::Create(const std::string&) {
    return std::make_shared<FallbackLogger>();
}

std::shared_ptr<ILoggerFactory> LoggerFactory::Instance() {
    const std::lock_guard lock(s_mutex);
    if (!s_instance)
        s_instance = std::make_shared<FallbackLoggerFactory>();
    return s_instance;
}

void LoggerFactory::SetInstance(std::shared_ptr<ILoggerFactory> factory) {
    const std::lock_guard lock(s_mutex);
    // The swap leaves the old factory in the parameter, which outlives the lock. If this was its
    // last owner, its destructor runs with s_mutex free and may call back into this class without
    // a deadlock.
    s_instance.swap(factory);
}

std::shared_ptr<ILogger> LoggerFactory::Create(const std::string& category) {
    return Instance()->Create(category);
}

std::shared_ptr<ILogger> LoggerFactory::Create(const std::type_info& type) {
    return Create(FullNameOf(type));
}

} // namespace Dasko::Sdk
