#pragma once

#include "engine/base/log.h"
#include "engine/platform/call_stack.h"

#include <deque>
#include <string>

inline namespace QuillLib {

struct LogEntry {
    std::string logString;
    CallStack stacktrace; ///< For a worker's message, that of its delivery on the main thread.
    LogLevel type = LogLevel::Info;
    bool isOpen = false; ///< The console shows the stack trace.
};

/// Counts everything that is logged, from any thread, and keeps the latest messages for the console.
class IngameLog {
public:
    static constexpr std::size_t MAX_LOGS = 30;

    /// Oldest first.
    static inline std::deque<LogEntry> s_collectedLogs;
    static inline int WarningCount = 0;
    static inline int ErrorCount = 0;
    static inline int InfoCount = 0;
    /// Keeps every message, not only the latest.
    static inline bool KeepLogs = false;
    static inline bool ShowOverlay = false;

    /// Starts the capture, before anything else can log.
    static void Init();
    /// Restores the two switches, once the debug manager exists.
    static void LateInit();
    static void Clear();

    static void ApplicationOnLogMessageReceived(std::string logString, CallStack stackTrace, LogLevel type);
    static void UpdateKeepLog(bool newValue);
    static void UpdateShowLogOverlay(bool newValue);
};

} // namespace QuillLib
