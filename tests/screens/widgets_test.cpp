#include "core/pools/master_pool.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "engine/render/material.h"
#include "engine/render/render_settings.h"
#include "engine/render/renderer.h"
#include "engine/render/rendering.h"
#include "screens/settings/loading_screen_hdr.h"
#include "support/game_test.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/health_bar.h"
#include "ui_framework/widgets/i_health_entity.h"
#include "ui_framework/widgets/text_fx.h"
#include "ui_framework/widgets/widget_tweens.h"

namespace {

struct Patient : Referable, IHealthEntity {
    float health = 1;
    int segments = 5;
    Vec3 position{0};

    float GetHealthPercent() const override { return health; }
    Vec3 GetHealthBarPosition() const override { return position; }
    int GetHealthSegmentToDisplay() const override { return segments; }
};

class Widgets : public GameTest {
protected:
    static Ref<Object> Pooled(std::string_view name) {
        const Ref<Object> pooled = Assets::Template(name);
        MasterPool::RegisterObject(pooled, false, 1);
        return pooled;
    }

    static const MaterialValues& Drawn(const Ref<HealthBar>& bar) {
        return bar->GetComponentInChildren<Renderer>()->Values();
    }

    /// A visible view around that one child.
    Ref<Object> InView(std::string_view child) {
        const Ref<Object> view =
            Spawn(fmt::format(R"({{"template": "ui/view", "with": {{"nameless": true}}, "children": [{}]}})", child));
        RunFrames(2);
        view->GetComponent<UIView>()->Show(true);
        return view->Child(0);
    }

    Ref<Camera> AddCamera() {
        return Spawn(R"({"position": [0, 18, -12], "rotation": [55, 0, 0], "Camera": {}})")->GetComponent<Camera>();
    }

    Patient m_patient;
};

TEST_F(Widgets, AHealthBarEasesToItsOwnersHealthAndFollowsPlaceAndSegments) {
    m_patient.health = 0.5f;
    const Ref<HealthBar> bar = HealthBar::AttachTo(&m_patient, Pooled("hud/health_bar"));
    EXPECT_GT(Drawn(bar).GetFloat("_Progress"), 0.95f);
    RunSeconds(2);
    EXPECT_NEAR(Drawn(bar).GetFloat("_Progress"), 0.5f, 1e-3f);

    m_patient.segments = 8;
    m_patient.position = {1, 2, 3};
    RunFrames();
    EXPECT_EQ(Drawn(bar).GetFloat("_TickCount"), 8);
    EXPECT_EQ(bar->Position(), m_patient.position);
    EXPECT_FALSE(Drawn(HealthBar::AttachTo(&m_patient, Pooled("hud/barricade_health_bar"))).Has("_TickCount"));
}

TEST_F(Widgets, AHealthBarFlashesOnEveryHitAndComesToRest) {
    const Ref<HealthBar> bar = HealthBar::AttachTo(&m_patient, Pooled("hud/health_bar"));
    for (const double gap : {0.05, 1.0}) {
        bar->OnDamageTaken();
        RunSeconds(gap);
        bar->OnDamageTaken();
        RunSeconds(0.2);
        ASSERT_TRUE(Drawn(bar).Has("_HighLifeColor"));
        EXPECT_GT(Drawn(bar).GetColor("_HighLifeColor").b, 0.99f);
        RunSeconds(0.5);
        EXPECT_FALSE(Drawn(bar).Has("_HighLifeColor"));
        EXPECT_NEAR(bar->Owner().LocalScale().x, 1, 1e-4f);
    }
}

TEST_F(Widgets, AHealthBarTakenFromThePoolKeepsNothingOfItsLastOwner) {
    const Ref<Object> pooled = Pooled("hud/health_bar");
    // Returned in the middle of the flash, of the shrink, and after both.
    for (const double seconds : {0.15, 0.45, 1.0}) {
        const Ref<HealthBar> bar = HealthBar::AttachTo(&m_patient, pooled);
        m_patient.health = 0;
        bar->OnDamageTaken();
        bar->OnKilled();
        RunSeconds(seconds);
        bar->ReturnToPool(pooled);

        m_patient.health = 1;
        ASSERT_EQ(HealthBar::AttachTo(&m_patient, pooled), bar);
        for (int look = 0; look < 2; ++look) {
            EXPECT_EQ(bar->Owner().LocalScale(), Vec3(1)) << seconds;
            EXPECT_EQ(Drawn(bar).GetFloat("_Progress"), 1) << seconds;
            EXPECT_FALSE(Drawn(bar).Has("_LowLifeColor")) << seconds;
            RunSeconds(1);
        }
        bar->ReturnToPool(pooled);
    }
}

TEST_F(Widgets, FloatingTextRisesOverItsOwnerAtAFixedDepthAndPutsItselfAway) {
    const Ref<Camera> camera = AddCamera();
    const Ref<Object> walker = Object::Create("Walker");
    const auto label = MasterPool::SpawnObject<TextFX>(Pooled("hud/floating_text"), Vec3(0));
    label->Setup(walker, "Max", 3);
    walker->SetPosition({4, 0, 0});
    RunSeconds(0.5);
    const Vec3 seen = camera->WorldToScreenPoint(label->Position());
    EXPECT_LT(glm::distance(Vec2(seen), Vec2(camera->WorldToScreenPoint({4, 0.8f, 0}))), 2);
    EXPECT_NEAR(seen.z, 7, 1e-3f);

    label->Setup(Vec3(0), "MAX", 0);
    EXPECT_EQ(label->GetComponentInChildren<Text>()->GetText(), "Max");
    RunSeconds(0.9);
    EXPECT_TRUE(label->Owner().IsActive());
    RunSeconds(0.2);
    EXPECT_FALSE(label->Owner().IsActive());
}

TEST_F(Widgets, AVisibilityHelperScalesOnRealTimeAndCanBeCalledBack) {
    const Ref<Object> button = InView(R"({"size": 100, "scale": 2, "UIVisibilityHelper": {}})");
    UIVisibilityHelper& helper = *button->GetComponent<UIVisibilityHelper>();
    Time::SetScale(0);
    helper.Hide();
    RunSeconds(0.2);
    helper.Show();
    RunSeconds(0.4);
    EXPECT_TRUE(button->IsActive());
    EXPECT_EQ(button->LocalScale(), Vec3(2));
    helper.Hide();
    RunSeconds(0.4);
    EXPECT_FALSE(button->IsActiveSelf());
}

TEST_F(Widgets, APulseGoesUpAndDownOnGameTime) {
    const Ref<Object> heart = Spawn(R"({"scale": 2, "TweenScale": {}})");
    RunSeconds(1);
    EXPECT_NEAR(heart->LocalScale().x, 3, 0.05f);
    RunSeconds(1);
    EXPECT_NEAR(heart->LocalScale().x, 1, 0.05f);
}

TEST_F(Widgets, AWidgetsClockIsItsOwnAndStopsWhileHidden) {
    WriteAsset("materials/scrolling.json", R"({"shader": "UI/Shine"})");
    const Ref<Object> widget = InView(R"({"Image": {"material": "scrolling"}, "TranslateUIUV": {}})");
    UIView& view = *widget->GetComponentInParent<UIView>();
    RunSeconds(1);
    view.Hide(true);
    RunSeconds(5);
    view.Show(true);
    RunSeconds(1);
    EXPECT_NEAR(widget->GetComponent<Image>()->GetMaterial()->GetFloat("_UnscaledTime"), 2, 0.05f);
    EXPECT_FALSE(Assets::Load<Material>("scrolling")->Has("_UnscaledTime"));
}

TEST_F(Widgets, AColourEffectWithoutLoopStopsAtItsEnd) {
    const Ref<Object> arrow = InView(R"({"Image": {}, "ThreatDetectionArrowColorEffect": {"loop": false}})");
    RunSeconds(1.6);
    EXPECT_EQ(arrow->GetComponent<Image>()->GetColor(), Color::Black());
}

TEST_F(Widgets, AFullScreenViewHidesTheWorldUntilItBeginsToLeave) {
    const Ref<Camera> camera = AddCamera();
    const Ref<Object> cover = InView(R"({"HideGame": {"m_layerMask": ["UI"]}})");
    EXPECT_FALSE(camera->cullingMask.Contains(0));
    cover->GetComponentInParent<UIView>()->Hide();
    EXPECT_TRUE(camera->cullingMask.Contains(0));
}

TEST_F(Widgets, ABackdropShowsOnlyBehindSomething) {
    const Ref<Object> row =
        InView(R"({"Image": {}, "HideImageIfEmpty": {"m_imageToHide": "."}, "children": [{"active": false}]})");
    RunFrames();
    EXPECT_FALSE(row->GetComponent<Image>()->IsEnabled());
    row->Child(0)->SetActive(true);
    RunFrames();
    EXPECT_TRUE(row->GetComponent<Image>()->IsEnabled());
}

TEST_F(Widgets, ARowOfFiveShowsAnotherThreeEachTime) {
    const Ref<Object> row = Spawn(R"({"ChildOrderRandomizer": {}, "children": [{"repeat": 5, "name": "Choice${n}"}]})");
    std::set<std::string> leaders;
    for (int round = 0; round < 40; ++round) {
        for (int i = 0; i < 5; ++i)
            ASSERT_EQ(row->Child(i)->IsActive(), i < 3);
        leaders.insert(row->Child(0)->Name());
        row->SetActive(false);
        row->SetActive(true);
    }
    EXPECT_EQ(leaders.size(), 5U);
}

TEST_F(Widgets, LoadingBorrowsTheHighestQualityAndItsGlowPulseSettles) {
    const int tier = Rendering::Settings().qualityTier;
    BootGame();
    EXPECT_EQ(Rendering::Settings().qualityTier, tier);

    const Ref<Object> glow =
        Spawn(R"({"Bloom": {"intensity": 1}, "LoadingScreenHDR": {"m_ppVolume": ".", "enabled": false}})");
    EXPECT_EQ(Rendering::Settings().qualityTier, RenderSettings::kHighestTier);
    glow->GetComponent<LoadingScreenHDR>()->StartGlowPulse(0.5f);
    RunSeconds(0.7);
    EXPECT_GT(glow->GetComponent<Bloom>()->intensity, 3);
    RunSeconds(0.7);
    EXPECT_NEAR(glow->GetComponent<Bloom>()->intensity, 1, 1e-4f);
}

} // namespace
