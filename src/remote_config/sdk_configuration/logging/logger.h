#pragma once

#include <exception>
#include <memory>
#include <source_location>
#include <string>
#include <typeinfo>

namespace Dasko::Sdk {

enum class LogLevel { Trace = 0, Info = 1000, Warning = 2000, Error = 3000 };

/// How every class of the SDK logs. Any thread may use a logger.
class ILogger {
public:
    /// The caller's place in the source, which is as much of a call stack as a message can carry.
    using Caller = std::source_location;

    virtual ~ILogger() = default;

    /// `context` is the path of the scene object that the message is about, if any.
    virtual void Log(LogLevel level, std::string message, std::string context, std::exception_ptr exception,
                     Caller caller = Caller::current()) = 0;

    void LogTrace(std::string message, Caller caller = Caller::current());
    void LogInfo(std::string message, Caller caller = Caller::current());
    void LogWarning(std::string message, Caller caller = Caller::current());
    void LogError(std::string message, std::exception_ptr exception = nullptr, Caller caller = Caller::current());
    void LogError(std::exception_ptr exception, std::string context = {}, Caller caller = Caller::current());
};

class ILoggerFactory {
public:
    virtual ~ILoggerFactory() = default;
    virtual std::shared_ptr<ILogger> Create(const std::string& category) = 0;
};

/// Its loggers write everything straight to the console.
class FallbackLoggerFactory final : public ILoggerFactory {
public:
    std::shared_ptr<ILogger> Create(const std::string& category) override;
};

/// Makes loggers with whichever factory is installed; a logger stays with the factory that made it.
class LoggerFactory {
public:
    static std::shared_ptr<ILoggerFactory> Instance();
    /// Null goes back to the fallback factory.
    static void SetInstance(std::shared_ptr<ILoggerFactory> factory);

    static std::shared_ptr<ILogger> Create(const std::string& category);
    /// The category is the class's full name: `Create(typeid(*this))`.
    static std::shared_ptr<ILogger> Create(const std::type_info& type);
};

} // namespace Dasko::Sdk
