#pragma once

#include "core/states/game_state.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/platform/input.h"
#include "services/ads/ad_manager.h"
#include "support/level_test.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

#include <gmock/gmock.h>

/// The whole game, seen and touched as a player does. Rewards are given without their videos.
class ScreenTest : public LevelTest {
protected:
    using enum EGameState;

    ScreenTest() { Shortcuts::Get<AdManager>()->RewardedAdsDisabled = true; }

    static bool IsVisible(std::string_view viewName) {
        const Ref<UIView> view = UIViewManager::GetGetAliveView(viewName);
        return view && view->IsVisible();
    }

    static bool Shows(std::string_view text) {
        const std::vector<std::string> texts = Canvases::VisibleTexts();
        return std::ranges::find(texts, text) != texts.end();
    }

    static Ref<Object> Part(std::string_view viewName, std::string_view name) {
        return UIViewManager::GetView(viewName)->Owner().FindDescendant(name);
    }

    static std::optional<Vec2> PressablePoint(std::string_view name) {
        for (const Canvases::ButtonOnScreen& button : Canvases::Buttons()) {
            if (button.object->Name() == name && button.CanPress())
                return button.point;
        }
        return std::nullopt;
    }

    void Touch(Vec2 point) {
        Input::PressFinger(0, point);
        Input::ReleaseFinger(0, point);
        RunFrames(2);
    }

    /// Gives the button a moment to arrive.
    void Tap(std::string_view name) {
        ASSERT_TRUE(RunUntil([name] { return PressablePoint(name).has_value(); }, 3)) << name << " cannot be pressed";
        Touch(*PressablePoint(name));
    }
};
