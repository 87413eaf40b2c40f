/*
 * Adds a debug page that switches the frame rate and memory displays, and copies both switches
 * into the debug tags from which PerformanceGUI::OnInit restores them.
 */
#include "core/shortcuts.h"
#include "debug/gui/better_gui.h"
#include "debug/menu/debug_manager.h"
#include "debug/menu/debug_menu.h"
#include "debug/performance/performance_gui.h"

inline namespace QuillLib {

/// The two switches of the performance overlay.
class PerformanceDebugMenu : public IDebugMenu {
public:
    std::string GetUIName() const override { return "Performance"; }
    std::vector<std::string> GetUICategories() const override { return {"Tools"}; }

    void OnDebugGUI() override {
        // Drawing the page is enough to create the overlay; with both switches off its ShouldShow
        // still returns false.
        const Ref<PerformanceGUI> overlay = PerformanceGUI::GetOrCreate();
        BetterGUI::Toggle("Display FPS", overlay->DisplayFPS);
        BetterGUI::Toggle("Display Memory", overlay->DisplayMemory);
        DebugTags& tags = QuillLibCoreShortcuts::Get<DebugManager>()->DebugManagerTag();
        tags[PerformanceGUI::kFpsTag] = overlay->DisplayFPS;
        tags[PerformanceGUI::kMemoryTag] = overlay->DisplayMemory;
    }
};

} // namespace QuillLib

REGISTER_DEBUG_MENU(PerformanceDebugMenu, 90);
