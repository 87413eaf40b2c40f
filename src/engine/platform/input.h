#pragma once

#include "engine/platform/key.h"
#include "engine/platform/screen.h"

#include <glm/vec2.hpp>
#include <span>
#include <string>
#include <string_view>

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

/// One finger in one frame. Positions are screen pixels from the bottom left.
struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    glm::vec2 position{};
    glm::vec2 delta{}; ///< Since the previous frame.

    bool IsOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

/// Fingers, keys and typed text, as they stand for the whole of the current frame. The mouse is finger 0.
///
/// A finger or key changes state at most once a frame. When a press and its release arrive together, this frame sees
/// the press and the next the release, so no reader can miss either.
class Input {
public:
    /// The game's fingers in the order they came down, including those that lift in this frame.
    static std::span<const Touch> Touches();
    static const Touch* FindTouch(int finger);

    /// The oldest finger, for code that follows only one.
    static bool PointerPressed();
    static bool PointerHeld();
    /// Where the oldest finger or the mouse was last seen.
    static glm::vec2 PointerPosition();
    /// Wheel notches turned in this frame; up is positive.
    static float Scroll();

    static bool KeyPressed(Key key);
    static bool KeyHeld(Key key);
    static bool KeyReleased(Key key);
    /// What was typed in this frame, as UTF-8.
    static const std::string& Text();

    /// A finger that comes down inside the area belongs to an overlay until it lifts, and the game never sees it.
    /// Lasts for the next frame's input only, so the overlay claims its area every frame.
    static void CaptureArea(PixelRect area);
    static bool IsCaptured(glm::vec2 position);
    /// The game's fingers and the captured ones together.
    static std::span<const Touch> AllTouches();
    /// How often a finger has come down since the start. It counts at once, before a frame sees the finger.
    static int PressCount();

    // The window, the playtest driver and tests feed input through these. It is seen from the next frame on.
    static void PressFinger(int finger, glm::vec2 position);
    /// Moving finger 0 while it is up is the mouse hovering.
    static void MoveFinger(int finger, glm::vec2 position);
    static void ReleaseFinger(int finger, glm::vec2 position);
    static void PressKey(Key key);
    static void ReleaseKey(Key key);
    static void TypeText(std::string_view text);
    static void TurnWheel(float notches);
    /// Cancels every finger and releases every key, as a loss of focus does.
    static void CancelAll();

    /// Takes in what was fed since the last frame. The engine calls it first thing in a frame.
    static void BeginFrame();
};
