/*
 * Queues finger, key, text and wheel events as they are fed, and replays them into one frame's
 * state when BeginFrame runs. Events are offered to the Apply overloads in order of arrival. The
 * first one refused stays at the front and ends the replay, so it and everything behind it wait
 * for the next frame. The queries read the state that results. It all lives in one global without
 * a lock, so feeding, BeginFrame and the queries must not overlap across threads.
 */
#include "engine/platform/input.h"

#include <algorithm>
#include <bitset>
#include <deque>
#include <set>
#include <variant>
#include <vector>

namespace {

struct FingerEvent {
    int finger;
    TouchPhase phase;
    glm::vec2 position;
};
struct KeyEvent {
    Key key;
    bool down;
};
struct TextEvent {
    std::string text;
};
struct WheelEvent {
    float notches;
};
struct CancelEvent {};

using KeySet = std::bitset<size_t(Key::Count)>;

/// Each Apply takes one event into the current frame, or answers false when that would hide an earlier one.
struct InputState {
    std::deque<std::variant<FingerEvent, KeyEvent, TextEvent, WheelEvent, CancelEvent>> queue;
    std::vector<Touch> allTouches;
    std::vector<Touch> gameTouches;
    std::set<int> capturedFingers;
    // Claimed during one frame, tested by the presses that the next BeginFrame takes in, then
    // cleared.
    std::vector<PixelRect> capturedAreas;
    int pressCount = 0;
    glm::vec2 pointer{};
    float scroll = 0;
    KeySet held;
    KeySet heldBefore;
    std::string text;

    bool IsCaptured(glm::vec2 position) const {
        return std::ranges::any_of(capturedAreas, [&](const PixelRect& area) { return area.Contains(position); });
    }

    // Runs before the replay. A finger that lifted has been visible for a whole frame and goes
    // now, its capture first, while its number is still known. The others restart with no
    // movement, so Apply can add to it.
    void AgeTouches() {
        for (Touch& touch : allTouches)
            if (touch.IsOver())
                capturedFingers.erase(touch.finger);
        std::erase_if(allTouches, [](const Touch& touch) { return touch.IsOver(); });
        for (Touch& touch : allTouches) {
            touch.phase = TouchPhase::Stationary;
            touch.delta = {};
        }
    }

    bool Apply(const FingerEvent& event) {
        const auto touch = std::ranges::find(allTouches, event.finger, &Touch::finger);
        if (touch == allTouches.end()) {
            if (event.phase == TouchPhase::Began) {
                allTouches.push_back({.finger = event.finger, .position = event.position});
                // Decided once, at the press: dragging into or out of an area later changes
                // nothing.
                if (IsCaptured(event.position))
                    capturedFingers.insert(event.finger);
            } else if (event.finger == 0) {
                // A finger that is not down has no touch to update, so its events are used up
                // here; only the mouse leaves a trace.
                pointer = event.position;
            }
            return true;
        }
        // A touch that began or ended in this frame takes nothing more. Press, move and release
        // queued together show as Began in one frame, then as Ended with the whole movement in the
        // next.
        if (touch->phase == TouchPhase::Began || touch->IsOver())
            return false;
        if (event.phase == TouchPhase::Ended)
            touch->phase = TouchPhase::Ended;
        else if (event.position != touch->position)
            touch->phase = TouchPhase::Moved;
        // Several moves add up: from x 10 to 14 and then to 17 gives a delta of 7.
        touch->delta += event.position - touch->position;
        touch->position = event.position;
        return true;
    }

    // Repeats of a key already down change nothing and are used up. The modifier test relies on
    // Shift, Control and Alt being last in the key list. With Shift held from an earlier frame, S
    // down and Shift up queued together leave the Shift release for the next frame.
    bool Apply(const KeyEvent& event) {
        const auto key = size_t(event.key);
        if (event.key == Key::None || held[key] == event.down)
            return true;
        // Text and editing keys are reported apart, so their order survives only across frames.
        if (held[key] != heldBefore[key] || (event.down && !text.empty()))
            return false;
        // A shortcut is read as "modifier held, key pressed", so the modifier outlasts that frame.
        if (!event.down && event.key >= Key::Shift && (held & ~heldBefore).any())
            return false;
        held[key] = event.down;
        return true;
    }

    // Text behind a new key press waits a frame, while successive pieces of text join up.
    bool Apply(const TextEvent& event) {
        if ((held & ~heldBefore).any())
            return false;
        text += event.text;
        return true;
    }

    bool Apply(const WheelEvent& event) {
        scroll += event.notches;
        return true;
    }

    // Waits while a press is new, so that the press is seen for one frame before it is cancelled.
    bool Apply(const CancelEvent&) {
        if (std::ranges::count(allTouches, TouchPhase::Began, &Touch::phase) > 0 || (held & ~heldBefore).any())
            return false;
        for (Touch& touch : allTouches)
            if (!touch.IsOver())
                touch.phase = TouchPhase::Cancelled;
        // heldBefore stays as it is, so KeyReleased reports each key that was down.
        held.reset();
        return true;
    }
};

InputState s_input;

} // namespace

std::span<const Touch> Input::Touches() {
    return s_input.gameTouches;
}

std::span<const Touch> Input::AllTouches() {
    return s_input.allTouches;
}

int Input::PressCount() {
    return s_input.pressCount;
}

// The pointer leads into a vector that BeginFrame rebuilds, so it must not be kept across frames.
const Touch* Input::FindTouch(int finger) {
    const auto touch = std::ranges::find(s_input.gameTouches, finger, &Touch::finger);
    return touch == s_input.gameTouches.end() ? nullptr : &*touch;
}

// Follows the front touch alone: a second finger coming down while the first is held is no press
// here.
bool Input::PointerPressed() {
    return !Touches().empty() && Touches().front().phase == TouchPhase::Began;
}

bool Input::PointerHeld() {
    return !Touches().empty() && !Touches().front().IsOver();
}

glm::vec2 Input::PointerPosition() {
    return s_input.pointer;
}

float Input::Scroll() {
    return s_input.scroll;
}

bool Input::KeyPressed(Key key) {
    return s_input.held[size_t(key)] && !s_input.heldBefore[size_t(key)];
}

bool Input::KeyHeld(Key key) {
    return s_input.held[size_t(key)];
}

bool Input::KeyReleased(Key key) {
    return !s_input.held[size_t(key)] && s_input.heldBefore[size_t(key)];
}

const std::string& Input::Text() {
    return s_input.text;
}

void Input::CaptureArea(PixelRect area) {
    s_input.capturedAreas.push_back(area);
}

bool Input::IsCaptured(glm::vec2 position) {
    return s_input.IsCaptured(position);
}

void Input::PressFinger(int finger, glm::vec2 position) {
    ++s_input.pressCount;
    s_input.queue.emplace_back(FingerEvent{finger, TouchPhase::Began, position});
}

void Input::MoveFinger(int finger, glm::vec2 position) {
    s_input.queue.emplace_back(FingerEvent{finger, TouchPhase::Moved, position});
}

void Input::ReleaseFinger(int finger, glm::vec2 position) {
    s_input.queue.emplace_back(FingerEvent{finger, TouchPhase::Ended, position});
}

void Input::PressKey(Key key) {
    s_input.queue.emplace_back(KeyEvent{key, true});
}

void Input::ReleaseKey(Key key) {
    s_input.queue.emplace_back(KeyEvent{key, false});
}

void Input::TypeText(std::string_view text) {
    s_input.queue.emplace_back(TextEvent{std::string(text)});
}

void Input::TurnWheel(float notches) {
    s_input.queue.emplace_back(WheelEvent{notches});
}

void Input::CancelAll() {
    s_input.queue.emplace_back(CancelEvent{});
}

void Input::BeginFrame() {
    InputState& input = s_input;
    input.AgeTouches();
    // Copied before the replay, since pressed and released are the differences between the two
    // sets.
    input.heldBefore = input.held;
    input.text.clear();
    input.scroll = 0;

    while (!input.queue.empty() && std::visit([&](const auto& event) { return input.Apply(event); }, input.queue[0]))
        input.queue.pop_front();

    // Only now, because the presses just replayed were tested against these areas.
    input.capturedAreas.clear();
    // A captured finger moves the pointer too. With no finger down, the last position or hover
    // stays.
    if (!input.allTouches.empty())
        input.pointer = input.allTouches.front().position;
    input.gameTouches.clear();
    for (const Touch& touch : input.allTouches)
        if (!input.capturedFingers.contains(touch.finger))
            input.gameTouches.push_back(touch);
}
