/*
 * Finds the debug GUI's controls by name and feeds taps, keys and text to the input, then runs a
 * few frames so that the GUI can answer before a test looks at it.
 */
#pragma once

#include "debug/menu/debug_manager.h"
#include "engine/platform/debug_gui.h"
#include "engine/platform/input.h"
#include "support/game_test.h"

/// Works the debug GUI as a finger and a keyboard would.
class DebugGuiTest : public GameTest {
protected:
    static DebugManager& Manager() { return *Shortcuts::Get<DebugManager>(); }
    static std::vector<std::string> Texts() { return {DebugGui::Texts().begin(), DebugGui::Texts().end()}; }

    /// By the last steps of its name.
    static std::optional<Vec2> Find(const std::string& name) {
        // The added slashes make a match begin at a whole step: "X" finds "Preset1/X" but not
        // "BoxX". The first match wins.
        for (const DebugGui::Control& control : DebugGui::Controls())
            if (("/" + control.name).ends_with("/" + name))
                return control.point;
        return std::nullopt;
    }

    void TapAt(Vec2 point) {
        Input::PressFinger(0, point);
        Input::ReleaseFinger(0, point);
        RunFrames(5);
    }
    void Tap(const std::string& name) {
        // A failure here leaves only this function, so the calling test carries on.
        ASSERT_TRUE(Find(name)) << name << " is not showing";
        TapAt(*Find(name));
    }
    void Press(Key key) {
        Input::PressKey(key);
        Input::ReleaseKey(key);
        RunFrames(5);
    }
    void Type(std::string_view text) {
        Input::TypeText(text);
        RunFrames(3);
    }
    void TypeInto(const std::string& name, std::string_view text) {
        Tap(name);
        Type(text);
    }

    void OpenPage(const std::string& page) {
        // Unlocked through the saved tag, which holds over the restart, so no password is typed.
        Manager().DebugManagerTag()[DebugManager::kUnlockedTag] = true;
        RestartGame();
        Press(Key::D);
        Tap("Tools");
        Tap(page);
    }
};
