#pragma once

#include "core/items/inventory.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/platform/input.h"
#include "engine/platform/preferences.h"
#include "support/game_test.h"
#include "ui_framework/localisation/i18n.h"

/// A game test that puts templates on the screen and touches them.
class KitTest : public GameTest {
protected:
    static Ref<Object> Place(std::string_view name) { return Instantiate(Assets::Template(name)); }

    template <class T>
    static T& Part(const Ref<Object>& root, std::string_view name) {
        return *root->FindDescendant(name)->GetComponent<T>();
    }

    static void SetLanguage(std::string_view language) {
        Preferences::SetString(I18n::kOverrideLanguageKey, language);
        I18n::UpdateLanguage();
    }

    static float Coins() { return Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()); }

    /// The button of that name that a finger can press now.
    static std::optional<Vec2> PressablePoint(std::string_view name) {
        for (const Canvases::ButtonOnScreen& button : Canvases::Buttons()) {
            if (button.object->Name() == name && button.CanPress())
                return button.point;
        }
        return std::nullopt;
    }

    void Tap(std::string_view name) {
        const std::optional<Vec2> point = PressablePoint(name);
        ASSERT_TRUE(point) << name << " cannot be pressed";
        Input::PressFinger(0, *point);
        Input::ReleaseFinger(0, *point);
        RunFrames(2);
    }

    void Drag(Vec2 from, Vec2 by) {
        constexpr int kFrames = 10;
        Input::PressFinger(0, from);
        RunFrames();
        for (int frame = 1; frame <= kFrames; ++frame) {
            Input::MoveFinger(0, from + by * (float(frame) / kFrames));
            RunFrames();
        }
        Input::ReleaseFinger(0, from + by);
        RunFrames();
    }
};
