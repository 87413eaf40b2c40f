#include "engine/base/time.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/canvas/canvas_test.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/toggle.h"

using testing::ElementsAre;

class CanvasTouch : public CanvasTest {
protected:
    void CountClicks(std::string_view path) {
        Get<Button>(path).OnClick.Add([this] { ++m_clicks; });
    }

    /// Ten rows of 200 in a window of 600.
    ScrollView& ShowList() {
        Show(R"({"name": "List", "size": 600, "ScrollView": {}, "children": [
            {"name": "Content", "anchor": "top-stretch", "fit": "Height", "ColumnLayout": {}, "children": [
                {"repeat": 10, "name": "Row${n}", "size": [0, 200], "Button": {}, "text": "Row ${n}"}]}]})");
        return Get<ScrollView>("List");
    }

    int m_clicks = 0;
};

TEST_F(CanvasTouch, AClickFollowsItsPreClickEvenIfThatLockedTheButton) {
    Show(R"x({"name": "Go", "size": 200, "Button": {"onClick": "Face:Object.SetActive(false)"},
             "children": [{"name": "Face", "sprite": "button"}]})x");
    Button& button = Get<Button>("Go");
    button.OnPreClick.Add([&] {
        EXPECT_EQ(m_clicks, 0);
        button.SetInteractable(false);
    });
    CountClicks("Go");
    Tap(CentreOf("Go"));
    Tap(CentreOf("Go"));
    EXPECT_EQ(m_clicks, 1);
    EXPECT_FALSE(Scenes::Find("Face"));
}

TEST_F(CanvasTouch, APressThatEndsBadlyIsNoClick) {
    Show(R"({"name": "Go", "size": 200, "Button": {}}, {"name": "Blocker", "active": false, "sprite": "plain:clear"})");
    CountClicks("Go");
    const Vec2 centre = CentreOf("Go");
    Drag(centre, centre + Vec2(300, 0), 3);
    Lift();

    Drag(centre, centre, 1);
    Input::CancelAll();
    RunFrames(2);

    Drag(centre, centre, 1);
    Scenes::Find("Blocker", Inactive::Include)->SetActive(true);
    Lift();
    Scenes::Find("Blocker")->SetActive(false);
    EXPECT_FALSE(Get<Button>("Go").IsHeld());

    Drag(centre, centre, 1);
    Scenes::Find("Go")->Destroy();
    RunFrames();
    Lift();
    EXPECT_EQ(m_clicks, 0);
}

TEST_F(CanvasTouch, OfTwoFingersThatLiftTogetherTheSecondWaitsToSeeWhatTheFirstOneOpens) {
    Show(R"({"name": "Go", "size": 200, "Button": {}},
            {"name": "Other", "size": 200, "offset": [0, 300], "Button": {}})");
    CountClicks("Go");
    CountClicks("Other");
    for (const bool opensPage : {false, true}) {
        const std::array points{CentreOf("Go"), CentreOf("Other")};
        for (int finger : {0, 1})
            Input::PressFinger(finger, points[finger]);
        RunFrames();
        for (int finger : {0, 1})
            Input::ReleaseFinger(finger, points[finger]);
        RunFrames();
        EXPECT_EQ(std::exchange(m_clicks, 0), 1);
        if (opensPage)
            Spawn(R"({"Canvas": {"order": 1}, "children": [{"anchor": "stretch", "sprite": "panel"}]})");
        RunFrames();
        EXPECT_EQ(std::exchange(m_clicks, 0), opensPage ? 0 : 1);
    }
}

TEST_F(CanvasTouch, AHastyTapPressesNothingButWhatWasThereBefore) {
    Show(R"({"name": "Start", "size": 200, "Button": {}},
            {"name": "Far", "size": 200, "offset": [0, 300], "Button": {}},
            {"name": "Claim", "size": 200, "Button": {}})");
    Get<Button>("Claim").OnClick.Add([] { Scenes::Find("Claim")->SetActive(false); });
    CountClicks("Start");
    CountClicks("Far");
    const Vec2 finger = CentreOf("Claim");
    Tap(finger);
    Tap(finger);
    EXPECT_EQ(m_clicks, 0);
    Tap(CentreOf("Far"));
    EXPECT_EQ(m_clicks, 1);
    RunSeconds(0.5f);
    Tap(finger);
    Tap(finger);
    EXPECT_EQ(m_clicks, 3);

    // Of two thumbs that drum, the second is still down as the first one's tap takes effect.
    Scenes::Find("Claim", Inactive::Include)->SetActive(true);
    RunSeconds(0.5f);
    Input::PressFinger(0, finger);
    Input::PressFinger(1, finger);
    RunFrames();
    Input::ReleaseFinger(0, finger);
    RunFrames();
    Input::ReleaseFinger(1, finger);
    RunFrames();
    Tap(finger);
    EXPECT_EQ(m_clicks, 3);
}

TEST_F(CanvasTouch, TheDriverAndAFingerAgreeOnWhatCoversAButton) {
    const std::pair<std::string, bool> covers[] = {
        {R"("sprite": "plain:clear")", true},
        {R"("sprite": "panel")", true},
        {R"("text": "Hi", "children": [{"sprite": "glow"}, {"sprite": "coin"}, {"sprite": "frame"}])", false},
        {R"("Image": {"blocksTouches": false})", false},
        {R"("sprite": "plain", "CanvasGroup": {"blocksTouches": false})", false},
        {R"("sprite": "plain", "Canvas": {"enabled": false})", false},
        {R"("sprite": "plain", "Canvas": {}, "GraphicRaycaster": {"enabled": false})", false},
        {R"("sprite": "plain", "Canvas": {"order": -1})", false},
        {R"("sprite": "plain", "Canvas": {"order": 1})", true},
        {R"("sprite": "plain", "scale": 0)", false},
        {R"("sprite": "plain", "size": 60)", false},
        {R"("Slider": {})", false},
    };
    for (const auto& [cover, blocks] : covers) {
        const auto root = Show(R"({"name": "Go", "size": 200, "Button": {}}, {"name": "Cover", )" + cover + "}");
        CountClicks("Go");
        RunSeconds(0.5f);
        const auto buttons = Canvases::Buttons();
        ASSERT_EQ(buttons.size(), 1u) << cover;
        EXPECT_EQ(buttons[0].path, "Ui/Go");
        EXPECT_EQ(buttons[0].coveredBy == Scenes::Find("Cover"), blocks) << cover;
        Tap(buttons[0].point);
        EXPECT_EQ(std::exchange(m_clicks, 0), blocks ? 0 : 1) << cover;
        root->Destroy();
    }
}

TEST_F(CanvasTouch, AWorldButtonWorksThroughTheCameraAndABarDoesNotStopAFinger) {
    Spawn(R"({"name": "Eye", "position": [0, 18, -12], "rotation": [55, 0, 0], "Camera": {}})");
    Spawn(R"({"name": "Sign", "position": [1, 0, 2], "rotation": [90, 0, 0], "scale": 0.01, "size": 400,
              "Canvas": {"mode": "World"}, "children": [{"name": "Build", "anchor": "top", "size": 150, "Button": {}},
              {"name": "Bar", "anchor": "bottom", "size": 150, "sprite": "track"}]})");
    CountClicks("Build");
    for (const auto& [name, overUi] : {std::pair("Build", true), std::pair("Bar", false)}) {
        Drag(CentreOf(name), CentreOf(name), 1);
        EXPECT_EQ(Canvases::IsFingerOverUi(0), overUi) << name;
        Lift();
    }
    EXPECT_EQ(m_clicks, 1);

    Scenes::Find("Eye")->Rotate({180, 0, 0});
    EXPECT_TRUE(Canvases::Buttons().empty());
}

TEST_F(CanvasTouch, AFlungListCoastsWhileTimeStandsStillAndClicksNothing) {
    ScrollView& list = ShowList();
    CountClicks("Row2");
    Time::SetScale(0);
    EXPECT_THAT(Canvases::VisibleTexts(), ElementsAre("Row 1", "Row 2", "Row 3"));
    EXPECT_EQ(Canvases::Buttons().size(), 3u);
    EXPECT_FALSE(Canvases::ObjectAt(CentreOf("Row4")));

    Drag(CentreOf("Row2"), CentreOf("Row2") + Vec2(0, 200), 10);
    Lift();
    const float released = list.Content().AnchoredPosition().y;
    EXPECT_NEAR(released, 200, 30);
    RunSeconds(4);
    EXPECT_GT(list.Content().AnchoredPosition().y, released + 300);
    EXPECT_EQ(list.Velocity(), Vec2(0));
    EXPECT_EQ(m_clicks, 0);

    list.SetVerticalPosition(0);
    EXPECT_THAT(Canvases::VisibleTexts(), ElementsAre("Row 8", "Row 9", "Row 10"));
}

TEST_F(CanvasTouch, AListScrollsToAnEntryAsFarAsItsEndsAllow) {
    ScrollView& list = ShowList();
    // The pivots of the rows are in their middles.
    for (const auto& [row, share, offset] :
         {std::tuple("Row5", 0.5f, 600), {"Row5", 0.25f, 750}, {"Row1", 0.5f, 0}, {"Row10", 0.0f, 1400}}) {
        list.ScrollTo(*Scenes::Find(row), share);
        EXPECT_NEAR(list.Content().AnchoredPosition().y, offset, 0.1f) << row;
    }
    // A screen may ask for it while it still scales in from nothing.
    Scenes::Find("List")->SetLocalScale(0);
    list.ScrollTo(*Scenes::Find("Row5"), 0.5f);
    EXPECT_NEAR(list.Content().AnchoredPosition().y, 600, 0.1f);
}

TEST_F(CanvasTouch, AListGlidesToAnEntryUntilAFingerStopsIt) {
    ScrollView& list = ShowList();
    const auto offset = [&list] { return list.Content().AnchoredPosition().y; };
    list.GlideTo(*Scenes::Find("Row5"), 0.5f);
    RunSeconds(0.1f);
    EXPECT_THAT(offset(), testing::AllOf(testing::Gt(10), testing::Lt(500)));
    RunSeconds(1);
    EXPECT_NEAR(offset(), 600, 1);

    list.GlideTo(*Scenes::Find("Row1"), 0);
    RunSeconds(0.1f);
    Input::PressFinger(0, CentreOf("List"));
    RunFrames();
    const float stopped = offset();
    Input::ReleaseFinger(0, CentreOf("List"));
    RunSeconds(1);
    EXPECT_NEAR(offset(), stopped, 1);
    EXPECT_GT(stopped, 50);

    Input::PressFinger(0, CentreOf("List"));
    RunFrames();
    list.GlideTo(*Scenes::Find("Row10"), 0);
    Input::MoveFinger(0, CentreOf("List") + Vec2(0, 40));
    RunSeconds(1);
    EXPECT_NEAR(offset(), stopped + 40, 5) << "it glides under a finger that drags";
}

TEST_F(CanvasTouch, AListStretchesPastItsEndAndSpringsBack) {
    ScrollView& list = ShowList();
    Drag(CentreOf("List"), CentreOf("List") - Vec2(0, 500), 10);
    const float stretched = list.Content().AnchoredPosition().y;
    EXPECT_THAT(stretched, testing::AllOf(testing::Lt(-100), testing::Gt(-300)));
    Input::PressFinger(1, CentreOf("List"));
    RunFrames();
    Input::MoveFinger(1, CentreOf("List") - Vec2(0, 40));
    RunFrames();
    EXPECT_NEAR(list.Content().AnchoredPosition().y, stretched, 20) << "another finger catches it there";
    Input::ReleaseFinger(1, CentreOf("List"));
    Lift();
    RunSeconds(1.5);
    EXPECT_NEAR(list.NormalizedPosition().y, 1, 1e-3);
}

TEST_F(CanvasTouch, AListFollowsTheNewestOfTwoFingersAndThenTheOneThatIsLeft) {
    ScrollView& list = ShowList();
    const auto offset = [&] { return Math::RoundToInt(list.Content().AnchoredPosition().y); };
    const Vec2 centre = CentreOf("List");
    const auto move = [&](int finger, float by) {
        Input::MoveFinger(finger, centre + Vec2(finger * 100, by));
        RunFrames();
    };
    Input::PressFinger(0, centre);
    Input::PressFinger(1, centre + Vec2(100, 0));
    RunFrames();
    move(0, 200);
    EXPECT_EQ(offset(), 200);
    move(1, 100);
    EXPECT_EQ(offset(), 300);
    move(0, 250);
    EXPECT_EQ(offset(), 300) << "the other finger pulled it back";

    Input::ReleaseFinger(1, centre + Vec2(100, 100));
    RunFrames(10);
    EXPECT_EQ(offset(), 300) << "it coasts under a finger";
    EXPECT_TRUE(list.IsDragging());
    move(0, 350);
    EXPECT_EQ(offset(), 400);
    Lift();
    EXPECT_FALSE(list.IsDragging());
}

TEST_F(CanvasTouch, ARowInsideAColumnTakesOnlySidewaysDrags) {
    ScrollView& list = ShowList();
    Spawn(R"({"name": "Strip", "ScrollView": {"direction": "Horizontal", "inertia": false},
              "children": [{"name": "Cards", "anchor": "left-stretch", "size": [1600, 0]},
                           {"name": "Bar", "Scrollbar": {"view": ".."}}]})",
          Scenes::Find("Row2"));
    Drag(CentreOf("Strip"), CentreOf("Strip") + Vec2(-250, 40), 5);
    Lift();
    EXPECT_NEAR(Get<Scrollbar>("Bar").Value(), 0.25f, 0.01f);
    EXPECT_EQ(list.NormalizedPosition().y, 1);

    Drag(CentreOf("Strip"), CentreOf("Strip") + Vec2(-40, 250), 5);
    EXPECT_NEAR(Get<Scrollbar>("Bar").Value(), 0.25f, 0.01f);
    EXPECT_LT(list.NormalizedPosition().y, 0.9f);
}

TEST_F(CanvasTouch, OnlyTheFieldThatWasTappedLastTakesTheKeys) {
    Show(R"({"repeat": [{"id": "Name", "digits": false, "y": 200}, {"id": "Count", "digits": true, "y": -200}],
        "name": "$id", "size": [600, 100], "offset": [0, "$y"],
        "InputField": {"text": "Value", "caret": "Caret", "maxLength": 4, "digitsOnly": "$digits"},
        "children": [{"name": "Value", "text": "1"}, {"name": "Caret"}]})");
    const auto type = [this](std::string_view text, Key before = Key::None) {
        Input::PressKey(before);
        Input::ReleaseKey(before);
        Input::TypeText(text);
        RunFrames(3);
        return Get<InputField>("Name").Value() + "|" + Get<InputField>("Count").Value();
    };
    EXPECT_EQ(type("2"), "1|1");
    Tap(CentreOf("Name"));
    EXPECT_EQ(type("\tété!"), "1été|1") << "letters are counted, not bytes";
    EXPECT_EQ(type("", Key::Backspace), "1ét|1");
    Tap(CentreOf("Count"));
    EXPECT_EQ(type("a2"), "1ét|12");
    EXPECT_TRUE(Scenes::Find("Count/Caret") && !Scenes::Find("Name/Caret"));

    const std::function<void()> waysOut[] = {[&] { type("", Key::Enter); }, [&] { type("", Key::Escape); },
                                             [&] { Tap({10, 10}); },
                                             [] { Get<InputField>("Count").SetEnabled(false); }};
    for (const auto& leave : waysOut) {
        Tap(CentreOf("Count"));
        EXPECT_TRUE(InputField::IsTyping());
        leave();
        EXPECT_FALSE(InputField::IsTyping());
        EXPECT_EQ(type("3"), "1ét|12");
    }
}

TEST_F(CanvasTouch, SlidersAndTogglesFollowAFingerUnlessTheirGroupIsLocked) {
    Show(R"({"name": "Group", "CanvasGroup": {}, "children": [
        {"name": "Volume", "size": [800, 60], "Slider": {"max": 8, "wholeNumbers": true, "fill": "Fill", "handle": "Knob"},
         "children": [{"name": "Fill", "sprite": "pill"}, {"name": "Knob", "size": 90, "sprite": "circle"}]},
        {"name": "Sound", "anchor": "top", "size": 120, "Toggle": {"tick": "Tick"}, "children": [{"name": "Tick"}]}]})");
    const Vec2 centre = CentreOf("Volume");
    for (const float reach : {210.0f, -300.0f}) {
        Drag(centre, centre + Vec2(reach, 0), 4);
        Lift();
        Tap(CentreOf("Sound"));
        EXPECT_EQ(Get<Slider>("Volume").Value(), 6);
        EXPECT_EQ(Get<Image>("Fill").FillAmount(), 0.75f);
        EXPECT_NEAR(CentreOf("Knob").x, centre.x + 200, 0.1f);
        EXPECT_TRUE(Get<Toggle>("Sound").IsOn());
        EXPECT_TRUE(Scenes::Find("Tick"));
        Get<CanvasGroup>("Group").SetInteractable(false);
    }
}
