/*
 * These tests feed raw finger, key and text events to Input and read what the game sees after each
 * BeginFrame. Events wait in a queue until then, and where several would hide one another they are
 * spread over frames. Input is static, so its state is shared by all calls.
 */
#include "engine/platform/input.h"

#include <gtest/gtest.h>

namespace {

using enum TouchPhase;

/// The finger's phase in each coming frame, until it is gone.
std::vector<TouchPhase> FollowFinger(int finger) {
    std::vector<TouchPhase> phases;
    // The first BeginFrame takes in what is queued. The limit of ten ends the loop for a finger
    // that is never lifted.
    for (Input::BeginFrame(); Input::FindTouch(finger) && phases.size() < 10; Input::BeginFrame())
        phases.push_back(Input::FindTouch(finger)->phase);
    return phases;
}

} // namespace

TEST(Input, TapsQuickerThanAFrameAreAllSeen) {
    for (int tap = 0; tap < 2; ++tap) {
        Input::PressFinger(0, {10, 20});
        Input::ReleaseFinger(0, {10, 20});
    }
    // Four events arrived before any frame, and each gets a frame of its own. If they were merged,
    // a quick tap would be lost.
    EXPECT_EQ(FollowFinger(0), (std::vector{Began, Ended, Began, Ended}));

    Input::PressFinger(3, {10, 20});
    Input::CancelAll();
    EXPECT_EQ(FollowFinger(3), (std::vector{Began, Cancelled}));
}

TEST(Input, FingersMoveApartAndAddUpTheirMovesInAFrame) {
    Input::PressFinger(0, {10, 10});
    Input::PressFinger(1, {50, 50});
    // This frame takes in the presses, so that the moves fall into the next one.
    Input::BeginFrame();
    Input::MoveFinger(1, {52, 50});
    Input::MoveFinger(1, {55, 53});
    Input::BeginFrame();
    EXPECT_EQ(Input::FindTouch(0)->phase, Stationary);
    EXPECT_EQ(Input::FindTouch(1)->phase, Moved);
    // The delta runs from the last frame's place and not from the last event: (2, 0) + (3, 3) =
    // (5, 3).
    EXPECT_EQ(Input::FindTouch(1)->delta, glm::vec2(5, 3));
    EXPECT_EQ(Input::PointerPosition(), glm::vec2(10, 10));
}

TEST(Input, ACapturedFingerStaysHiddenFromTheGameUntilItLifts) {
    Input::CaptureArea({0, 0, 100, 100});
    Input::PressFinger(0, {50, 50});
    Input::PressFinger(1, {150, 50});
    Input::BeginFrame();
    // Capture is settled at the press, so a finger that slides out of the area stays hidden.
    // AllTouches still counts it.
    Input::MoveFinger(0, {300, 300});
    Input::BeginFrame();
    EXPECT_FALSE(Input::FindTouch(0));
    EXPECT_TRUE(Input::FindTouch(1));
    EXPECT_EQ(Input::AllTouches().size(), 2u);

    Input::ReleaseFinger(0, {300, 300});
    Input::PressFinger(0, {50, 50});
    Input::BeginFrame();
    // The old touch is still lifting in this frame, so it stays hidden.
    EXPECT_FALSE(Input::FindTouch(0));
    Input::BeginFrame();
    // The new press is at the same spot, but the area was not claimed again since the first frame,
    // so the game gets it.
    EXPECT_TRUE(Input::FindTouch(0));
}

TEST(Input, KeysAndTextKeepTheirOrder) {
    Input::TypeText("ab");
    Input::PressKey(Key::Backspace);
    Input::ReleaseKey(Key::Backspace);
    Input::TypeText("c");
    std::string seen;
    for (int frame = 0; frame < 5; ++frame) {
        Input::BeginFrame();
        // The key is looked at before the text, so a frame that held both "ab" and the Backspace
        // would give "<ab". The right result needs them in separate frames.
        seen += Input::KeyPressed(Key::Backspace) ? "<" : "";
        seen += Input::Text();
    }
    EXPECT_EQ(seen, "ab<c");
    EXPECT_FALSE(Input::KeyHeld(Key::Backspace));
}

TEST(Screen, AWindowWiderThanThreeToFourGetsBars) {
    Screen::SetWindowSize({1000, 800});
    // At a height of 800 the picture may be 800 * 3 / 4 = 600 wide, which leaves 400 for two bars
    // of 200. The second window is narrower than its 630 and is used whole.
    EXPECT_EQ(Screen::Viewport(), (PixelRect{200, 0, 600, 800}));
    Screen::SetWindowSize({360, 840});
    EXPECT_EQ(Screen::Viewport(), (PixelRect{0, 0, 360, 840}));
}
