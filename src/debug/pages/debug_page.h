#pragma once

#include "debug/gui/better_gui.h"
#include "debug/menu/debug_menu.h"

/// A page with a fixed name, in one category, that scrolls when it is long.
class DebugPage : public IDebugMenu {
public:
    static constexpr const char* kTools = "Tools";
    static constexpr const char* kCheats = "Cheats";

    DebugPage(std::string name, std::string category) : m_name(std::move(name)), m_category(std::move(category)) {}

    std::string GetUIName() const final { return m_name; }
    std::vector<std::string> GetUICategories() const final { return {m_category}; }
    void OnDebugGUI() override;

protected:
    static constexpr float kGap = 4;
    static constexpr float kSmallButton = 22;

    virtual void Draw() = 0;

    /// A button that is drawn disabled, and cannot be pressed, unless `enabled`.
    static bool ButtonIf(bool enabled, const std::string& text, float width = 0);
    /// The same in red, for what destroys something.
    static bool RedButtonIf(bool enabled, const std::string& text, float width = 0);

private:
    std::string m_name;
    std::string m_category;
};

/// A page that works on the game scene. The menu also opens over the loading screen and in the fight simulator.
class GameDebugPage : public DebugPage {
public:
    using DebugPage::DebugPage;

    void OnDebugGUI() final;
};
