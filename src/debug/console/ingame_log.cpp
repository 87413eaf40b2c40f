/*
 * Messages flow from the logger's event through the capture function into a queue and three
 * counters, which the console and the overlay read. The two switches live here as statics and are
 * mirrored in the debug manager's tags, from which they are restored later than the capture
 * starts.
 */
#include "debug/console/ingame_log.h"

#include "core/shortcuts.h"
#include "debug/menu/debug_manager.h"

namespace {

constexpr const char* kKeepLogsTag = "dm_Keep_Logs";
constexpr const char* kOverlayTag = "dm_Show_Logs_Overlay";

void Capture(LogLevel level, const std::string& message) {
    IngameLog::ApplicationOnLogMessageReceived(message, CallStack::Capture(), level);
}

} // namespace

void IngameLog::Init() {
    Clear();
    // Removing first leaves a single registration however often this runs; a second one would
    // count each message twice.
    Log::OnMessage().Remove(&Capture);
    Log::OnMessage().Add(&Capture);
}

void IngameLog::LateInit() {
    if (!QuillLibCoreShortcuts::IsSingletonSet<DebugManager>())
        return;
    const auto manager = QuillLibCoreShortcuts::Get<DebugManager>();
    KeepLogs = manager->GetTagOrDefault(kKeepLogsTag, false);
    ShowOverlay = manager->GetTagOrDefault(kOverlayTag, false);
}

void IngameLog::Clear() {
    s_collectedLogs.clear();
    WarningCount = ErrorCount = InfoCount = 0;
}

void IngameLog::ApplicationOnLogMessageReceived(std::string logString, CallStack stackTrace, LogLevel type) {
    // Levels other than error and warning count as info. The counters are not lowered when an old
    // entry is dropped: after 31 messages the queue holds 30, but the counts add up to 31.
    ++(type == LogLevel::Error ? ErrorCount : type == LogLevel::Warning ? WarningCount : InfoCount);
    s_collectedLogs.push_back({std::move(logString), std::move(stackTrace), type});
    if (!KeepLogs && s_collectedLogs.size() > MAX_LOGS)
        s_collectedLogs.pop_front();
}

void IngameLog::UpdateKeepLog(bool newValue) {
    KeepLogs = newValue;
    QuillLibCoreShortcuts::Get<DebugManager>()->DebugManagerTag()[kKeepLogsTag] = newValue;
}

void IngameLog::UpdateShowLogOverlay(bool newValue) {
    ShowOverlay = newValue;
    QuillLibCoreShortcuts::Get<DebugManager>()->DebugManagerTag()[kOverlayTag] = newValue;
}
