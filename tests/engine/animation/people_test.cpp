// What the game relies on in the shipped people and their clips.

#include "engine/animation/animator.h"
#include "engine/animation/animator_controller.h"
#include "engine/render/model.h"
#include "engine/render/model_renderer.h"
#include "support/engine_test.h"

namespace {

class PeopleTest : public EngineTest {
protected:
    // The tail appended after the controller's name closes the JSON. The counts start again from
    // zero, because a test may dress several figures in turn.
    void Dress(const std::string& controller) {
        m_figure = Spawn(R"({"model": "people/base", "animator": "people/)" + controller + "\"}");
        m_animator = m_figure->GetComponent<Animator>();
        m_calls.clear();
        m_animator->OnClipEvent.Add(m_animator, [this](const ClipEvent& event) { ++m_calls[event.call]; });
    }

    Ref<Object> m_figure;
    Ref<Animator> m_animator;
    std::map<std::string, int> m_calls;
};

// Checks every frame, so the changes from one direction to the next count as much as the steady
// run. The figure is not reset in between.
TEST_F(PeopleTest, AGunStaysLevelAtChestHeightWhicheverWayItsHolderRuns) {
    for (const char* controller : {"two_handed_gun", "one_handed_gun"}) {
        Dress(controller);
        const auto hand = m_figure->FindDescendant("HandR");
        for (const Vec2& strafe : {Vec2(0, 0), Vec2(0, 6), Vec2(-6, 0), Vec2(4, -4)}) {
            m_animator->SetFloat("StrafeX", strafe.x);
            m_animator->SetFloat("StrafeY", strafe.y);
            for (int frame = 0; frame < 30; ++frame) {
                RunFrames();
                // A point one unit ahead of the hand, about where the gun points. It shows a tilt
                // far more clearly than the hand itself would.
                ASSERT_NEAR(hand->TransformPoint({0, 0.1f, 1}).y, 1, 0.2f) << controller;
                ASSERT_LT(Math::Angle(hand->Forward(), Math::kForward), 6) << controller;
            }
        }
    }
}

TEST_F(PeopleTest, MeleeAndThrowsStrikeAtTheWeaponsRateUntilDeath) {
    const struct {
        const char* controller;
        const char* state;
        float secondsPerStrike;
    } cases[] = {{"melee", "Melee_Slash", 0.6f}, {"throwable", "Throw", 0.83f}};
    for (const auto& [controller, state, secondsPerStrike] : cases) {
        Dress(controller);
        // A strike takes secondsPerStrike at normal speed, so this factor makes it 15 strikes a
        // second. For the slash it is 15 * 0.6 = 9.
        m_animator->SetFloat("AttackSpeedMult", 15 * secondsPerStrike);
        m_animator->CrossFade(state, 0.1f);
        RunFrames(120);
        // 120 frames are 2 seconds, and 2 * 15 = 30.
        EXPECT_EQ(m_calls["WeaponAnimHit"], 30) << controller;

        m_animator->SetTrigger("Die");
        // Strikes may still come while the state fades out. Only what follows after that must be
        // silent, and then no event of any name is allowed.
        RunSeconds(0.2);
        m_calls.clear();
        RunSeconds(1);
        EXPECT_THAT(m_calls, testing::IsEmpty());
    }
}

TEST_F(PeopleTest, TheHelicopterStandsStillWhileThePassengerBoardsAndLeaves) {
    Dress("two_handed_gun");
    const auto helicopter = Instantiate(Assets::Template("vehicles/helicopter"));
    // Waits until the figure's clip makes the call and then measures how far the helicopter's
    // first child is from the origin, where the helicopter was placed.
    const auto seatOffsetAt = [&](const char* call) {
        EXPECT_TRUE(RunUntil([&] { return m_calls[call] > 0; })) << call;
        return glm::length(helicopter->Child(0)->Position());
    };
    m_animator->Play("HelicoJump");
    EXPECT_EQ(seatOffsetAt("OnHelicopterAttached"), 0);
    // By now it must have flown off, which also shows that the zero before was not a helicopter
    // that never moves.
    EXPECT_GT(seatOffsetAt("OnHelicopterDeparted"), 5);

    m_animator->Play("HelicoExit");
    // Started in the same frame as the exit, so that the two clips keep step.
    helicopter->GetComponent<Animator>()->Play("HelicopterDeposit");
    EXPECT_EQ(seatOffsetAt("OnHelicopterDetached"), 0);
    RunSeconds(1);
    EXPECT_EQ(m_animator->CurrentState().name, "Move");
}

TEST_F(PeopleTest, AChangeOfSkinKeepsTheHandAndWhatItHolds) {
    Dress("melee");
    // Puts the hand into its pose before the weapon is hung on it and its position noted.
    RunFrames();
    const auto weapon = Object::Create("Weapon", m_figure->FindDescendant("HandR"));
    const Vec3 position = weapon->Position();
    const int objects = Scenes::ObjectCount();
    // Goes through the folder, so a new skin is tested without being named here.
    for (const std::string& skin : Assets::List("models/people/skins")) {
        m_figure->GetComponent<ModelRenderer>()->SetModel(Assets::Load<Model>("people/skins/" + skin));
        // No frame runs after the change, so the hand must be right at once.
        EXPECT_LT(glm::distance(weapon->Position(), position), 1e-4f) << skin;
        // An equal count shows that the joints were kept and not built a second time beside the
        // old ones.
        EXPECT_EQ(Scenes::ObjectCount(), objects) << skin;
    }
}

} // namespace
