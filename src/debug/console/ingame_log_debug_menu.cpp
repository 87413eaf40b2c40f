/*
 * Draws the console page from the shared log: switches on top, then level filters, then the
 * scrolling messages. The switches belong to the log and are changed through its update functions,
 * while the filters belong to this menu and only hide rows. The open state of a row is kept in the
 * log entry itself.
 */
#include "debug/console/ingame_log.h"
#include "debug/console/ingame_log_resources.h"
#include "debug/gui/better_gui.h"
#include "debug/menu/debug_menu.h"

inline namespace QuillLib {

/// Lists the captured log. A tap on a message shows where it came from.
class IngameLogDebugMenu : public IDebugMenu {
public:
    std::string GetUIName() const override { return "Console Logs"; }
    std::vector<std::string> GetUICategories() const override { return {"Tools"}; }

    void OnDebugGUI() override {
        DrawSwitches();
        BetterGUI::Separator();
        DrawFilters();
        BetterGUI::ScrollView("Messages", [this] {
            // Counts only the rows drawn, so the stripes keep alternating when a filter hides
            // messages between them.
            int shown = 0;
            // Nothing in this loop may log: a captured message is appended to the same deque,
            // which invalidates the loop's iterators.
            for (LogEntry& entry : IngameLog::s_collectedLogs)
                if (IsShown(entry.type))
                    DrawEntry(entry, shown++);
        });
    }

private:
    static constexpr float kIconWidth = 24;
    static constexpr float kClearWidth = 46;

    // One choice by level serves the icons, filters and text colours. Levels other than error and
    // warning fall to info, which matches how the log counts them.
    template <class T>
    static T ByType(LogLevel type, T info, T warning, T error) {
        return type == LogLevel::Error ? error : type == LogLevel::Warning ? warning : info;
    }

    static const Texture& GetIconForLogType(LogLevel type) {
        const IngameLogResources& icons = *QuillLibCoreShortcuts::Get<IngameLogResources>();
        return *ByType(type, icons.InfoIcon, icons.WarningIcon, icons.ErrorIcon);
    }

    bool IsShown(LogLevel type) const { return ByType(type, m_showInfo, m_showWarning, m_showErrors); }

    static void DrawSwitches() {
        // The toggle edits a copy, so the real switch changes only through the update call, which
        // stores the tag as well. Bound directly, the tag would keep the old value.
        if (bool keep = IngameLog::KeepLogs; BetterGUI::Toggle("Keep logs", keep))
            IngameLog::UpdateKeepLog(keep);
        BetterGUI::SameLine(8);
        if (bool overlay = IngameLog::ShowOverlay; BetterGUI::Toggle("Overlay", overlay))
            IngameLog::UpdateShowLogOverlay(overlay);
    }

    void DrawFilters() {
        BetterGUI::IconToggle("Info", GetIconForLogType(LogLevel::Info), m_showInfo);
        BetterGUI::SameLine();
        BetterGUI::IconToggle("Warnings", GetIconForLogType(LogLevel::Warning), m_showWarning);
        BetterGUI::SameLine();
        BetterGUI::IconToggle("Errors", GetIconForLogType(LogLevel::Error), m_showErrors);
        // Alignment and button share one width; if they differed, the button would no longer end
        // at the right edge.
        BetterGUI::AlignRight(kClearWidth);
        // Clearing happens before the messages are walked, so no reference to an entry is held
        // when the queue empties.
        if (BetterGUI::Button("Clear ##Clear", kClearWidth))
            IngameLog::Clear();
    }

    // The entry is taken by mutable reference because its open state is stored in it. That way the
    // state follows the message when filters or dropped entries change its row number.
    static void DrawEntry(LogEntry& entry, int row) {
        const bool tapped = BetterGUI::Band(Color::Black().WithAlpha(row % 2 == 0 ? 0.2f : 0.1f), [&] {
            BetterGUI::Icon(GetIconForLogType(entry.type), kIconWidth);
            BetterGUI::NameControl(fmt::format("Message{}", row));
            BetterGUI::SameLine();
            BetterGUI::Label(entry.logString,
                             ByType(entry.type, Color::White(), DebugColors::kYellow, DebugColors::kRed));
            if (entry.isOpen)
                BetterGUI::Label(entry.stacktrace.Text());
        });
        // A tap flips the state and no tap leaves it as it was. It changes after the band is
        // drawn, so the stack trace appears on the next pass.
        entry.isOpen ^= tapped;
    }

    bool m_showInfo = true;
    bool m_showWarning = true;
    bool m_showErrors = true;
};

} // namespace QuillLib

REGISTER_DEBUG_MENU(IngameLogDebugMenu, 70);
