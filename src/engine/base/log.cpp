/*
 * Prints messages from any thread to one descriptor and hands them to listeners on the main
 * thread. Write counts errors, prints what reaches the print level, then announces the message
 * whether or not it was printed. Exception feeds the same path through Error.
 */
#include "engine/base/log.h"

#include "engine/async/task.h"
#include "engine/base/log_output.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <unistd.h>

namespace {

std::atomic<int> g_errorCount;
std::atomic<LogLevel> g_printLevel = LogLevel::Warning;
std::mutex g_outputMutex;
int g_output = STDERR_FILENO;

void Announce(LogLevel level, const std::string& message) {
    // What a listener logs is printed, but not fed back to it.
    static bool announcing = false;
    if (std::exchange(announcing, true))
        return;
    // Guard keeps a throwing listener from skipping the reset below, which would silence all later
    // announcements. The error it logs is itself not announced, as the flag is still set.
    Log::Guard("A log listener", [&] { Log::OnMessage()(level, message); });
    announcing = false;
}

} // namespace

namespace Log {

void Write(LogLevel level, std::string message) {
    if (level == LogLevel::Error)
        ++g_errorCount;
    if (level >= g_printLevel) {
        constexpr const char* kLabels[] = {"info", "warning", "error"};
        const std::lock_guard lock(g_outputMutex);
        dprintf(g_output, "%s: %s\n", kLabels[static_cast<int>(level)], message.c_str());
    }
    // `announcing` has no lock, so Announce must run on the main thread only.
    if (MainThread::IsCurrent())
        Announce(level, message);
    else
        MainThread::Post([level, message = std::move(message)] { Announce(level, message); });
}

void Exception(std::string_view where, const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        Error("{}: {}", where, exception.what());
    } catch (...) {
        Error("{}: unknown exception", where);
    }
}

Event<LogLevel, const std::string&>& OnMessage() {
    // Never deleted, so logging still works while other statics are being destroyed.
    static auto* event = new Event<LogLevel, const std::string&>;
    return *event;
}

int ErrorCount() {
    return g_errorCount;
}

void SetPrintLevel(LogLevel level) {
    g_printLevel = level;
}

void SetOutput(int descriptor) {
    const std::lock_guard lock(g_outputMutex);
    g_output = descriptor;
}

} // namespace Log
