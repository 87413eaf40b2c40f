#pragma once

#include "engine/base/ref.h"
#include "engine/canvas/pointer.h"

#include <deque>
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

    /// Of two fingers that lift in one frame, the second clicks in the next: what the first one opens may cover its
    /// button, but is often not up before then.
    struct LaterClick {
        Ref<Object> pressed;
        PointerEvent event;
    };

    static void Press(Finger& finger, const PointerEvent& event);
    void Move(Finger& finger, const PointerEvent& event);
    void Release(Finger& finger, const PointerEvent& event, bool cancelled);
    /// Another finger that drags the same object.
    Finger* Companion(const Finger& finger, bool leading);
    static bool IsOver(const Ref<Object>& pressed, Vec2 position);
    void Click(const Ref<Object>& pressed, const PointerEvent& event);
    static void TurnWheel();

    std::map<int, Finger> m_fingers;
    std::deque<LaterClick> m_laterClicks;
    bool m_hasClicked = false; ///< In this frame.
};
