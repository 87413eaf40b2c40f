#pragma once

#include "engine/base/event.h"

#include <exception>
#include <fmt/format.h>
#include <string>
#include <string_view>

enum class LogLevel { Info, Warning, Error };

/// The engine's log. Any thread may write. An error means that something is broken: it fails a test.
namespace Log {

void Write(LogLevel level, std::string message);

template <class... Args>
void Info(fmt::format_string<Args...> format, Args&&... args) {
    Write(LogLevel::Info, fmt::vformat(format, fmt::make_format_args(args...)));
}
template <class... Args>
void Warning(fmt::format_string<Args...> format, Args&&... args) {
    Write(LogLevel::Warning, fmt::vformat(format, fmt::make_format_args(args...)));
}
template <class... Args>
void Error(fmt::format_string<Args...> format, Args&&... args) {
    Write(LogLevel::Error, fmt::vformat(format, fmt::make_format_args(args...)));
}

/// Logs `error` as an error that happened in `where`.
void Exception(std::string_view where, const std::exception_ptr& error = std::current_exception());

/// Runs `action`; logs what it throws and returns false then.
template <class Action>
bool Guard(std::string_view where, Action&& action) {
    try {
        action();
        return true;
    } catch (...) {
        Exception(where);
        return false;
    }
}

/// Raised on the main thread for every message; those of workers arrive with the next frame's posted work.
Event<LogLevel, const std::string&>& OnMessage();
int ErrorCount();
/// Messages below this level (warnings at first) are not printed to standard error.
void SetPrintLevel(LogLevel level);

} // namespace Log
