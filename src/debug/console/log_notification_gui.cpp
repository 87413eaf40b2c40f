/*
 * Shows the log's running error, warning and info counts as a small overlay, governed by the log's
 * overlay switch. It is registered once the GUI manager exists; without one, nothing is
 * registered.
 */
#include "debug/console/log_notification_gui.h"

#include "core/shortcuts.h"
#include "debug/console/ingame_log.h"
#include "debug/gui/better_gui.h"

void LogNotificationGUI::RunOnStart() {
    // Static because the manager is given its address, which has to stay valid after this function
    // returns.
    static LogNotificationGUI overlay;
    if (QuillLibCoreShortcuts::IsSingletonSet<OnGUIManager>())
        QuillLibCoreShortcuts::Get<OnGUIManager>()->RegisterHandler(&overlay);
}

bool LogNotificationGUI::ShouldShow() {
    return IngameLog::ShowOverlay;
}

void LogNotificationGUI::OnGUINoAlloc() {
    constexpr float kGap = 10;
    BetterGUI::BeginBetter(4, 4);
    BetterGUI::ShadowLabel(std::to_string(IngameLog::ErrorCount), DebugColors::kRed);
    BetterGUI::SameLine(kGap);
    BetterGUI::ShadowLabel(std::to_string(IngameLog::WarningCount), DebugColors::kYellow);
    BetterGUI::SameLine(kGap);
    BetterGUI::ShadowLabel(std::to_string(IngameLog::InfoCount));
    BetterGUI::EndBetter();
}
