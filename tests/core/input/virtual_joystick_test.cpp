/*
 * Drives the on-screen joystick with simulated fingers and checks steering, visibility and how a
 * touch ends. Finger 0 goes down at a fixed point, which becomes the origin, and steering is the
 * finger's offset from it. Input is set first and a frame run afterwards, since the joystick is
 * read only once it has updated.
 */
#include "core/input/virtual_joystick.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/platform/input.h"
#include "support/game_test.h"

namespace {

class JoystickTest : public GameTest {
protected:
    static constexpr Vec2 kCentre{500, 600};

    JoystickTest() {
        Screen::SetWindowSize({1080, 1920});
        rig = Instantiate(Assets::Template("scene/joystick"));
        joystick = Shortcuts::Get<VirtualJoystick>();
        RunFrames();
    }

    void Press() {
        Input::PressFinger(0, kCentre);
        RunFrames();
    }
    // The offset counts from the first touch point and not from the last position, so successive
    // moves do not add up.
    void MoveBy(Vec2 offset) {
        Input::MoveFinger(0, kCentre + offset);
        RunFrames();
    }
    bool IsDrawn() const { return rig->GetComponentInChildren<Canvas>()->IsVisible(); }

    Ref<Object> rig;
    Ref<VirtualJoystick> joystick;
};

TEST_F(JoystickTest, SteeringGrowsUpToOneRadius) {
    EXPECT_FALSE(IsDrawn());
    Press();
    EXPECT_TRUE(IsDrawn());
    // The radius is 192 pixels here: 96 gives 0.5 and 400 is cut to 1. (-300, 400) is 500 long and
    // keeps only its direction, (-0.6, 0.8). A move of 0.8 pixels is too small to count.
    const std::pair<Vec2, Vec2> cases[] = {
        {{0.8f, 0}, {0, 0}}, {{96, 0}, {0.5f, 0}}, {{400, 0}, {1, 0}}, {{-300, 400}, {-0.6f, 0.8f}}};
    for (const auto& [offset, input] : cases) {
        MoveBy(offset);
        EXPECT_LT(glm::distance(joystick->JoyStickInput(), input), 1e-5f);
    }
    // The last case still holds: x is -0.6, but this reading gives the full -1.
    EXPECT_EQ(joystick->JoyStickHorizontalInput(), -1);
    EXPECT_EQ(joystick->JoyStickHorizontalUnsignedInputRelative(), 0);
    const Rect knob = rig->FindDescendant("Knob")->GetComponent<RectTransform>()->ScreenRect();
    // The knob stops at the radius although the finger is 500 pixels away.
    EXPECT_LT(glm::distance(knob.Centre(), kCentre + Vec2(-0.6f, 0.8f) * 192.0f), 0.1f);
}

TEST_F(JoystickTest, EveryWayOfLettingGoStopsTheSteeringUntilTheNextTouch) {
    const std::function<void()> ways[] = {
        [] { Input::ReleaseFinger(0, kCentre); },
        [] { Input::CancelAll(); },
        [] { Engine::Get().NotifyFocus(false); },
        [this] { joystick->ReleaseJoystick(); },
    };
    for (const auto& letGo : ways) {
        Press();
        MoveBy({200, 0});
        ASSERT_EQ(joystick->JoyStickInput(), Vec2(1, 0));
        letGo();
        RunFrames();
        // The finger moves on after the joystick let go, which must not start the steering again.
        MoveBy({0, 200});
        EXPECT_FALSE(joystick->IsJoyStickOriginSet());
        EXPECT_EQ(joystick->JoyStickInput(), Vec2(0));
        EXPECT_FALSE(IsDrawn());
        // Lifts the finger for good, so the next round's Press is a new touch.
        Input::ReleaseFinger(0, kCentre);
        RunFrames(2);
    }
}

TEST_F(JoystickTest, AFingerThatIsDownAsTheSteeringOneLiftsSteersOnUnlessAScreenEndedIt) {
    for (const bool isTakenAway : {false, true}) {
        Press();
        MoveBy({200, 0});
        Input::PressFinger(1, {200, 600});
        RunFrames();
        // A second finger does not disturb the first while that one steers.
        EXPECT_EQ(joystick->JoyStickInput(), Vec2(1, 0));
        if (isTakenAway)
            joystick->ReleaseJoystick();
        Input::ReleaseFinger(0, kCentre);
        RunFrames();
        EXPECT_EQ(joystick->JoyStickInput(), Vec2(0));
        // The second finger takes over from where it rests, so the input was 0 until this move of
        // 300 upwards, which gives a full 1. After ReleaseJoystick it must stay at 0.
        Input::MoveFinger(1, {200, 900});
        RunFrames();
        EXPECT_EQ(joystick->JoyStickInput(), Vec2(0, isTakenAway ? 0 : 1));
        Input::ReleaseFinger(1, {200, 900});
        RunFrames(2);
        EXPECT_FALSE(joystick->IsJoyStickOriginSet());
    }
}

TEST_F(JoystickTest, ATouchThatBeginsOnAButtonNeverSteers) {
    Spawn(R"({"Canvas": {}, "children": [{"anchor": "stretch", "sprite": "button", "Button": {}}]})");
    // Lets the canvas lay out the button across the screen before the finger comes down on it.
    RunFrames();
    Press();
    MoveBy({200, 0});
    EXPECT_FALSE(joystick->IsJoyStickOriginSet());
}

} // namespace
