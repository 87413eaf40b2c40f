#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/input.h"
#include "engine/render/renderer.h"
#include "support/game_test.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/mobile_toggle.h"
#include "ui_framework/widgets/ui_button.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Notes its view's callbacks, and can act inside one of them.
class ViewProbe : public UIBehaviour, public IButtonFeedbackProvider {
public:
    std::vector<std::string> TakeCalls() { return std::exchange(m_calls, {}); }
    UIButton::FeedbackType GetFeedback() override { return UIButton::FeedbackType::FAILURE; }

    std::map<std::string, std::function<void()>> actions;

private:
    void Describe(Fields& fields) override { fields.Operation("Note", this, &ViewProbe::Note); }
    void OnShow() override { Note("show"); }
    void OnFullyShown() override { Note("shown"); }
    void OnHiding() override { Note("hiding"); }
    void OnHidden() override { Note("hidden"); }

    void Note(const std::string& call) {
        m_calls.push_back(call);
        if (const auto action = actions.extract(call))
            action.mapped()();
    }

    std::vector<std::string> m_calls;
};

class UIViewTest : public GameTest {
protected:
    UIViewTest() {
        WriteAsset("settings/ui_framework.json",
                   R"({"$type": "UIFrameworkSettings", "m_uiViewTemplates": ["@probed_view"]})");
        WriteAsset("templates/probed_view.json", R"({
            "Canvas": {}, "UIAnimationManager": {},
            "UIView": {"m_name": "Probed", "m_pauseWhenVisible": true,
                "m_showAnimationSequence": [{"Target": "Panel", "AnimationHandler": {"$type": "UIAnimationScaleHandler"}}],
                "m_hideAnimationSequence": [{"Target": "Panel", "AnimationHandler":
                    {"$type": "UIAnimationScaleHandler", "m_from": {"relative": 1}, "m_to": 0}}]},
            "children": [{"name": "Panel", "scale": 2, "size": 300, "ViewProbe": {}}]})");
        WriteAsset("scenes/EmptyMainScene.json", R"({"children": []})");
        CrashAndRestartGame();
        Scenes::Load("EmptyMainScene");
    }

    /// Makes the view with something more in its "Panel", and lets it start hidden.
    void Make(const std::string& panel = "{}") {
        view = Spawn(R"({"template": "probed_view", "overrides": {"Panel": )" + panel + "}}")->GetComponent<UIView>();
        probe = view->Owner().Find("Panel")->GetComponent<ViewProbe>();
        RunFrames(3);
    }
    float Scale() const { return probe->Owner().LocalScale().x; }

    void TapMiddle() {
        Input::PressFinger(0, {270, 480});
        Input::ReleaseFinger(0, {270, 480});
        RunFrames(2);
    }

    Ref<UIView> view;
    Ref<ViewProbe> probe;
};

} // namespace

REGISTER_COMPONENT(ViewProbe);

TEST_F(UIViewTest, AnAnimatedCyclePausesTheGameAndLeavesTheLayoutAsItWas) {
    Make();
    EXPECT_FALSE(view->Owner().IsActive());

    view->Show();
    view->Show();
    EXPECT_THAT(probe->TakeCalls(), ElementsAre("show"));
    EXPECT_LT(Scale(), 0.5f);
    EXPECT_EQ(Time::Scale(), 0);
    RunSeconds(0.4);
    EXPECT_EQ(Scale(), 2);

    view->Hide();
    EXPECT_EQ(Time::Scale(), 1);
    RunSeconds(0.4);
    EXPECT_THAT(probe->TakeCalls(), ElementsAre("shown", "hiding", "hidden"));
    EXPECT_EQ(Scale(), 2);
    EXPECT_FALSE(view->Owner().IsActive());
}

TEST_F(UIViewTest, TheOppositeCommandCutsAnAnimationShort) {
    Make();
    view->Show();
    RunFrames(5);
    view->Hide();
    RunFrames(5);
    view->Show();
    RunSeconds(1);
    EXPECT_THAT(probe->TakeCalls(), ElementsAre("show", "hiding", "show", "shown"));
    EXPECT_EQ(Scale(), 2);
}

TEST_F(UIViewTest, CommandsInOneFrameLeaveTheLayoutAsItWas) {
    Make();
    // In a frame that long, an animation is over as it begins.
    for (const double frame : {Engine::kFrameSeconds, 0.5}) {
        SCOPED_TRACE(frame);
        Engine::Get().Frame(frame);
        view->Show();
        view->Hide();
        view->Show();
        RunSeconds(1);
        EXPECT_EQ(Scale(), 2);
        view->Hide(true);
    }
}

TEST_F(UIViewTest, AChildMayHideOrShowItsViewInsideACallback) {
    Make();
    probe->actions["show"] = [this] { view->Hide(true); };
    view->Show();
    RunSeconds(1);
    EXPECT_THAT(probe->TakeCalls(), ElementsAre("show", "hiding", "hidden"));
    EXPECT_FALSE(view->IsVisible());
    EXPECT_EQ(Time::Scale(), 1);

    view->Show(true);
    probe->actions["hidden"] = [this] { view->Show(true); };
    view->Hide(true);
    EXPECT_TRUE(view->IsVisible() && view->Owner().IsActive());
}

TEST_F(UIViewTest, AThrowingChildDoesNotKeepTheOthersFromShowing) {
    Make(R"({"children": [{"name": "Other", "ViewProbe": {}}]})");
    probe->actions["show"] = [] { throw std::runtime_error("broken"); };
    view->Show(true);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken")));
    EXPECT_THAT(probe->Owner().Child(0)->GetComponent<ViewProbe>()->TakeCalls(), ElementsAre("show", "shown"));
}

TEST_F(UIViewTest, AnInnerViewFollowsItsParentUnlessItWasHiddenItself) {
    Make(R"({"children": [{"Canvas": {}, "UIAnimationManager": {}, "UIView": {"m_isNameless": true}}]})");
    const auto inner = probe->Owner().Child(0)->GetComponent<UIView>();
    inner->Show();
    EXPECT_FALSE(inner->IsVisible());
    for (const bool wanted : {true, true, false}) {
        if (!wanted)
            inner->Hide();
        view->Show(true);
        EXPECT_EQ(inner->IsVisible(), wanted);
        view->Hide(true);
        EXPECT_FALSE(inner->IsVisible());
    }
}

TEST_F(UIViewTest, TheManagerMakesAViewOnceAndOnlyToShowIt) {
    UIViewManager::HideView("Probed");
    EXPECT_FALSE(UIViewManager::GetGetAliveView("Probed"));
    view = UIViewManager::ShowView("Probed");
    RunSeconds(1);
    EXPECT_TRUE(view->IsVisible());
    EXPECT_EQ(UIViewManager::ShowView("Probed"), view);

    UIViewManager::ShowView("Nothing");
    EXPECT_THAT(TakeErrors(), ElementsAre("Trying to show a view which does not exists: Nothing!"));
}

TEST_F(UIViewTest, ADestroyedViewReleasesThePauseAndOnlyItsOwnName) {
    const auto first = UIViewManager::GetView("Probed");
    Make();
    EXPECT_THAT(TakeWarnings(), ElementsAre("Duplicate view name found: Probed!"));
    view->Show();
    view->Owner().Destroy();
    RunFrames();
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(UIViewManager::GetGetAliveView("Probed"), first);
}

TEST_F(UIViewTest, AnAnimationRaisesBothEventsWithinOneLongFrameAndMayHaveNoLength) {
    for (const char* duration : {"0.1", "0"}) {
        Make(fmt::format(R"json({{"UIAnimationPlayer": {{"m_loopAnimation": false, "m_animationSequence": [{{
            "Target": ".", "Delay": 0.2, "Duration": {}, "OnStartEvent": "ViewProbe.Note(start)",
            "OnEndEvent": "ViewProbe.Note(end)", "AnimationHandler": {{"$type": "UIAnimationScaleHandler", "m_to": 5}}
        }}]}}}})json",
                         duration));
        view->Show(true);
        Engine::Get().Frame(1);
        EXPECT_THAT(probe->TakeCalls(), ElementsAre("show", "shown", "start", "end"));
        EXPECT_EQ(Scale(), 5);
        view->Owner().Destroy();
    }
}

TEST_F(UIViewTest, AnAnimationMovesItsOwnPropertyAndEndsWhereThatWas) {
    const auto look = [this] {
        const Object& panel = probe->Owner();
        return std::map<std::string_view, Vec4>{{"position", {panel.LocalPosition(), 0}},
                                                {"angles", {panel.LocalEulerAngles(), 0}},
                                                {"scale", {panel.LocalScale(), 0}},
                                                {"alpha", Vec4(panel.GetComponent<CanvasGroup>()->Alpha())},
                                                {"graphic", panel.GetComponent<Graphic>()->GetColor().ToVec4()},
                                                {"renderer", panel.GetComponent<Renderer>()->GetColor().ToVec4()}};
    };
    const std::pair<const char*, const char*> cases[] = {
        {"Translate", "position"},      {"AnchorTranslate", "position"},
        {"PunchTranslate", "position"}, {"PunchAnchorTranslate", "position"},
        {"PunchRotation", "angles"},    {"Scale", "scale"},
        {"PunchScale", "scale"},        {"CanvasGroupAlpha", "alpha"},
        {"GraphicColor", "graphic"},    {"GraphicPunchColor", "graphic"},
        {"RendererColor", "renderer"},  {"RendererPunchColor", "renderer"}};
    for (const auto& [handler, property] : cases) {
        Make(fmt::format(R"({{"offset": 90, "CanvasGroup": {{}}, "ModelRenderer": {{}}, "Image": {{"color": "#406080"}},
            "UIAnimationPlayer": {{"m_loopAnimation": false, "m_animationSequence": [
                {{"Target": ".", "Duration": 1, "AnimationHandler": {{"$type": "UIAnimation{}Handler"}}}}]}}}})",
                         handler));
        const auto before = look();
        view->Show(true);
        RunSeconds(0.3);
        std::vector<std::string_view> moved;
        for (const auto& [name, value] : look()) {
            if (value != before.at(name))
                moved.push_back(name);
        }
        EXPECT_THAT(moved, ElementsAre(property)) << handler;
        RunSeconds(1);
        EXPECT_EQ(look(), before) << handler;
        view->Owner().Destroy();
    }
}

TEST_F(UIViewTest, AnAnimationsEventMayStopItsOwnSequence) {
    Make(R"json({"UIAnimationPlayer": {"m_animationSequence": [{"Target": ".",
        "OnEndEvent": "UIAnimationPlayer.Stop(false)", "AnimationHandler": {"$type": "UIAnimationScaleHandler", "m_to": 5}}]}})json");
    view->Show(true);
    RunSeconds(1);
    EXPECT_EQ(Scale(), 2);
    EXPECT_FALSE(probe->GetComponent<UIAnimationPlayer>()->Sequence().IsPlaying());
}

TEST_F(UIViewTest, AButtonPunchesAndThenIgnoresTapsForItsCooldown) {
    Make(R"json({"Button": {"onClick": "ViewProbe.Note(click)"}, "UIButton": {}})json");
    view->Show(true);
    probe->TakeCalls();
    TapMiddle();
    RunFrames(4);
    EXPECT_NEAR(Scale(), 2.2f, 0.01f);
    RunSeconds(0.5);
    EXPECT_EQ(Scale(), 2);
    TapMiddle();
    EXPECT_THAT(probe->TakeCalls(), ElementsAre("click"));

    RunSeconds(0.5);
    TapMiddle();
    EXPECT_THAT(probe->TakeCalls(), ElementsAre("click"));
    probe->GetComponent<UIButton>()->SetInteractable(false);
    RunSeconds(2);
    TapMiddle();
    EXPECT_THAT(probe->TakeCalls(), IsEmpty());
}

TEST_F(UIViewTest, TheShowAnimationSilencesAButtonsPunch) {
    Make(R"({"Button": {}, "UIButton": {}})");
    view->Show();
    RunFrames(5);
    probe->GetComponent<Button>()->Press();
    RunSeconds(1);
    EXPECT_EQ(Scale(), 2) << "the punch would have left it at the half size that it began from";
}

TEST_F(UIViewTest, AProviderPicksTheFeedback) {
    Make(R"({"Button": {}, "UIButton": {"m_hasMultipleFeedbacks": true, "m_feedbackProviderObject": "."}})");
    view->Show(true);
    RunFrames();
    TapMiddle();
    EXPECT_THAT(TakeWarnings(), ElementsAre("UIButton Panel is missing feedback FAILURE!"));
}

TEST_F(UIViewTest, AToggleSlidesItsKnobAndReportsOnlyThePlayersFlips) {
    Make(R"({"sprite": "plain", "MobileToggle": {"m_padding": 5, "m_onToggleEvent": "Lamp:Object.SetActive"},
             "children": [{"anchor": "left", "size": 40}, {"name": "Lamp"}]})");
    view->Show(true);
    const auto toggle = probe->GetComponent<MobileToggle>();
    const auto knob = probe->Owner().Child(0)->GetComponent<RectTransform>();
    std::vector<bool> flips;
    toggle->OnToggleEvent.Add([&flips](bool on) { flips.push_back(on); });

    toggle->UpdateToggleState(true);
    EXPECT_EQ(knob->AnchoredPosition().x, 255);
    TapMiddle();
    RunSeconds(0.2);
    EXPECT_EQ(knob->AnchoredPosition().x, 5);
    EXPECT_THAT(flips, ElementsAre(false));
    EXPECT_FALSE(probe->Owner().Find("Lamp")->IsActive());
    TapMiddle();
    EXPECT_TRUE(probe->Owner().Find("Lamp")->IsActive());
}

TEST_F(UIViewTest, ATypewriterAShineAndAnInnerCanvasFollowTheirView) {
    Make(R"({"text": "Hold the gate", "AutoTextAnimation": {},
             "UIShineEffect": {"m_shineHandler": {"m_elementsToShine": ["."]}},
             "children": [{"Canvas": {}, "UINestedCanvas": {}}]})");
    const auto text = probe->GetComponent<Text>();
    const auto canvas = probe->Owner().Child(0)->GetComponent<Canvas>();
    for (int show = 0; show < 2; ++show) {
        view->Show(true);
        EXPECT_EQ(text->VisibleCharacters(), 0);
        EXPECT_TRUE(text->GetMaterial());
        EXPECT_TRUE(canvas->IsEnabled());
        RunSeconds(4);
        EXPECT_GE(text->VisibleCharacters(), 13);
        view->Hide(true);
        EXPECT_FALSE(text->GetMaterial());
        EXPECT_FALSE(canvas->IsEnabled());
    }
}

/// The lobby as it is played in.
class LobbyViewTest : public GameTest {
protected:
    LobbyViewTest() { BootGame(); }
};

TEST_F(LobbyViewTest, AViewThatTurnsRoundGoesOnFromHowItLooks) {
    const Ref<UIView> start = UIViewManager::GetView("StartButton");
    const Ref<UIView> settings = UIViewManager::GetView("SettingScreen");
    RectTransform& holder = RectTransform::Of(*start->Owner().Find("Holder"));
    const struct {
        Ref<UIView> view;
        std::function<float()> visible; ///< Grows as the view comes in.
    } cases[] = {{start, [&] { return holder.AnchoredPosition().y; }},
                 {settings, [&] { return settings->GetCanvasGroup()->Alpha(); }}};

    for (const auto& [view, visible] : cases) {
        SCOPED_TRACE(view->Name());
        view->Show();
        RunSeconds(1);
        const float whole = visible();
        view->Hide();
        RunFrames(6);
        const float leaving = visible();
        EXPECT_LT(leaving, whole);
        view->Show();
        EXPECT_GE(visible(), leaving);
        RunSeconds(1);
        EXPECT_EQ(visible(), whole);

        view->Hide(true);
        view->Show();
        RunFrames(2);
        const float coming = visible();
        EXPECT_LT(coming, whole);
        view->Hide();
        while (view->IsVisible()) {
            EXPECT_LE(visible(), coming);
            RunFrames();
        }
        view->Show();
        RunSeconds(1);
        EXPECT_EQ(visible(), whole);
    }
}

TEST_F(LobbyViewTest, WhatAViewOnlyBringsInComesInAnewWhileTheViewStillLeaves) {
    const Ref<UIView> narrator = UIViewManager::ShowView("Narrator");
    RunSeconds(1);
    narrator->Hide();
    RunFrames(3);
    narrator->Show();
    EXPECT_LT(narrator->Owner().Find("Speech/Body")->LocalScale().x, 0.5f) << "he may speak from another place";
    RunSeconds(1);
    EXPECT_EQ(narrator->Owner().Find("Speech/Body")->LocalScale(), Vec3(1));
}
