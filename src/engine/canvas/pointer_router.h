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

    void Press(Finger& finger, const PointerEvent& event);
    void Move(Finger& finger, const PointerEvent& event);
    void Release(Finger& finger, const PointerEvent& event, bool cancelled);
    /// Notes when something else comes to lie where a finger has last tapped.
    void WatchTappedPlace();
    /// Whether a finger that comes down there cannot have seen yet what lies there.
    bool IsHasty(Vec2 position) const;
    /// Another finger that drags the same object.
    Finger* Companion(const Finger& finger, bool leading);
    static bool IsOver(const Ref<Object>& pressed, Vec2 position);
    void Click(const Ref<Object>& pressed, const PointerEvent& event);
    static void TurnWheel();

    std::map<int, Finger> m_fingers;
    std::deque<LaterClick> m_laterClicks;
    bool m_hasClicked = false; ///< In this frame.

    Vec2 m_tappedPlace{0};     ///< Where a finger has last clicked something.
    Ref<Object> m_tapped;      ///< What it clicked.
    Ref<Object> m_atThatPlace; ///< What lies there now.
    float m_sinceTap = Math::kInfinity;
    float m_sinceChange = Math::kInfinity; ///< Of what lies there, or since a hasty tap on it.
};
