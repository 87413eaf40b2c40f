/*
 * Puts a page's drawing inside a scroll view, and holds back pages that work on the game scene
 * until there is a player.
 */
#include "debug/pages/debug_page.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"

void DebugPage::OnDebugGUI() {
    BetterGUI::ScrollView("Page", [this] { Draw(); });
}

// The callback runs before Enabled returns, so the result belongs to this frame.
bool DebugPage::ButtonIf(bool enabled, const std::string& text, float width) {
    bool pressed = false;
    BetterGUI::Enabled(enabled, [&] { pressed = BetterGUI::Button(text, width); });
    return pressed;
}

bool DebugPage::RedButtonIf(bool enabled, const std::string& text, float width) {
    bool pressed = false;
    BetterGUI::Enabled(enabled, [&] { pressed = BetterGUI::ColoredButton(text, DebugColors::kRed, width); });
    return pressed;
}

void GameDebugPage::OnDebugGUI() {
    // Such pages use the scene's singletons without checking them, so their Draw must not run
    // without the scene.
    if (Shortcuts::IsSingletonSet<PlayerController>())
        DebugPage::OnDebugGUI();
    else
        BetterGUI::Label("This page needs the game scene.");
}
