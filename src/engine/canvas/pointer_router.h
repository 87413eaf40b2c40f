#pragma once

#include "engine/base/ref.h"
#include "engine/canvas/pointer.h"

#include <map>

class Object;

/// Follows each finger from the thing it came down on, and tells that thing's press and drag handlers.
class PointerRouter {
public:
    void Update();

private:
    struct Finger {
        Vec2 pressPosition{0};
        Ref<Object> hit;
        Ref<Object> pressed;
        Ref<Object> dragged;
        bool leads = false; ///< Whether what it drags follows it, and not another finger.
        PointerEvent latest{};
    };

    static void Press(Finger& finger, const PointerEvent& event);
    void Move(Finger& finger, const PointerEvent& event);
    void Release(Finger& finger, const PointerEvent& event, bool cancelled);
    /// Another finger that drags the same object.
    Finger* Companion(const Finger& finger, bool leading);
    static void TurnWheel();

    std::map<int, Finger> m_fingers;
};
