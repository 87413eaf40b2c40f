#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/platform/input.h"
#include "support/engine_test.h"

/// A screen of the reference size, on which a canvas unit is a pixel.
class CanvasTest : public EngineTest {
protected:
    CanvasTest() { Screen::SetWindowSize({1125, 2436}); }

    /// Shows the objects, a JSON list's contents, on an overlay canvas named "Ui".
    Ref<Object> Show(const std::string& children) {
        const auto root = Spawn(R"({"name": "Ui", "Canvas": {}, "children": [)" + children + "]}");
        RunFrames();
        return root;
    }

    template <class T>
    static T& Get(std::string_view path) {
        return *Scenes::Find(path, Inactive::Include)->GetComponent<T>();
    }
    static Vec2 CentreOf(std::string_view path) { return Get<RectTransform>(path).ScreenRect().Centre(); }

    /// Left, bottom, right and top, in whole pixels.
    using Edges = std::array<int, 4>;
    static Edges EdgesOf(std::string_view path) {
        const Rect rect = Get<RectTransform>(path).ScreenRect();
        return {Math::RoundToInt(rect.min.x), Math::RoundToInt(rect.min.y), Math::RoundToInt(rect.max.x),
                Math::RoundToInt(rect.max.y)};
    }

    void Tap(Vec2 point) {
        Input::PressFinger(0, point);
        Input::ReleaseFinger(0, point);
        RunFrames(2);
    }
    /// Leaves the finger down.
    void Drag(Vec2 from, Vec2 to, int frames) {
        Input::PressFinger(0, from);
        RunFrames();
        for (int frame = 1; frame <= frames; ++frame) {
            Input::MoveFinger(0, glm::mix(from, to, float(frame) / float(frames)));
            RunFrames();
        }
    }
    void Lift() {
        Input::ReleaseFinger(0, Input::PointerPosition());
        RunFrames();
    }
};
