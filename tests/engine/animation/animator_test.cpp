/*
 * Exercises the animator on a tiny rig with two joints, written as JSON by the fixture, where each
 * expected position can be worked out by hand. The tests set parameters, start or fade states,
 * step time and then read the joints and the list of calls received. They cover blending, layers
 * with masks, events, triggers, pausing and faulty assets. The last test samples a channel of keys
 * directly, without an animator.
 */
#include "engine/animation/animator.h"

#include "engine/animation/animator_controller.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "support/engine_test.h"

using testing::ElementsAre;

namespace {

// Both listeners are created by name from JSON, so they report into one shared list, which also
// keeps the order between them.
std::vector<std::string> g_calls;

class ClipListener : public Component {
    // Makes Note callable by name, which is how the events of the clip Wave reach it.
    void Describe(Fields& fields) override { fields.Operation("Note", this, &ClipListener::Note); }
    void Note(const std::string& text) { g_calls.push_back(text); }
};
REGISTER_COMPONENT(ClipListener);

class StateListener : public StateBehaviour {
    void OnStateEnter(Animator&, const AnimatorStateInfo&, int) override { g_calls.emplace_back("enter"); }
    void OnStateExit(Animator&, const AnimatorStateInfo&, int) override { g_calls.emplace_back("exit"); }
};
REGISTER_TYPE(StateListener);

class AnimatorTest : public EngineTest {
protected:
    AnimatorTest() {
        // The moves are offsets added to a joint's own position. The lower layer blends Stand and
        // Walk by Pace, and the upper one may touch only the Arm. Rest has an empty clip and lets
        // the lower layer show through. The events of Wave are written in the wrong order of time
        // on purpose of the ordering test, and its Leg track must be held back by the mask.
        WriteAsset("animations/rig.json", R"({
          "floats": {"Pace": 0, "Rate": 1}, "triggers": ["Fall"], "bools": ["Waving"],
          "clips": [
            {"name": "Stand", "loop": true},
            {"name": "Walk", "loop": true, "tracks": [{"joint": "Leg", "move": [0, 0, 4]}, {"joint": "Arm", "move": [0, 0, 4]}]},
            {"name": "Fall", "tracks": [{"joint": "Arm", "move": [[0, 0, 0, 0], [1, 0, -2, 0]], "ease": "linear"}]},
            {"name": "Wave", "length": 0.1, "loop": true, "tracks": [{"joint": "Arm", "move": [0, 8, 0]}, {"joint": "Leg", "move": 9}],
             "events": [{"time": 0.06, "call": "Note", "argument": "late"}, {"time": 0, "call": "Note", "argument": "start"}]}],
          "layers": [
            {"states": [
              {"name": "Move", "blendBy": ["Pace"], "blend": [{"clip": "Stand", "at": 0}, {"clip": "Walk", "at": 2}]},
              {"name": "Fall", "enterOn": "Fall", "fade": 0, "wholeBody": true, "behaviours": [{"$type": "StateListener"}],
               "transitions": [{"to": "Move", "after": 1, "when": "Pace > 1", "fade": 0.2}]}]},
            {"mask": ["Arm"], "states": [{"name": "Rest", "clip": ""}, {"name": "Wave", "speedBy": "Rate"}]}]})");
        // The Arm has a place and a scale of its own, so a pose that overwrote them instead of
        // adding to them would show.
        m_object = Spawn(R"({"animator": "rig", "ClipListener": {},
            "children": [{"name": "Arm", "position": [1, 0, 0], "scale": 3}, {"name": "Leg"}]})");
        m_animator = m_object->GetComponent<Animator>();
    }

    Vec3 At(std::string_view name) const { return m_object->Find(name)->LocalPosition(); }

    Ref<Object> m_object;
    Ref<Animator> m_animator;
};

TEST_F(AnimatorTest, AMaskedLayerFadesInOverABlend) {
    m_animator->SetFloat("Pace", 0.5f);
    RunFrames();
    // Pace 0.5 is a quarter of the way from Stand at 0 to Walk at 2, and a quarter of 4 is 1.
    EXPECT_EQ(At("Arm"), Vec3(1, 0, 1));

    m_animator->CrossFade("Wave", 1);
    m_animator->Update(0.5f);
    EXPECT_EQ(m_animator->CurrentState(1).name, "Rest");
    EXPECT_EQ(m_animator->NextState(1).name, "Wave");
    // Halfway between (1, 0, 1) from the blend and (1, 8, 0) from Wave.
    EXPECT_EQ(At("Arm"), Vec3(1, 4, 0.5f));
    EXPECT_EQ(At("Leg"), Vec3(0, 0, 1));
    EXPECT_EQ(m_object->Find("Arm")->LocalScale(), Vec3(3));

    // Turning back halfway starts from what is on screen.
    m_animator->CrossFade("Rest", 1);
    m_animator->Update(0);
    EXPECT_EQ(At("Arm"), Vec3(1, 4, 0.5f));
    m_animator->Update(1);
    EXPECT_EQ(At("Arm"), Vec3(1, 0, 1));
}

TEST_F(AnimatorTest, EventsComeInOrderOnEveryLoopAtAnySpeed) {
    m_animator->SetFloat("Rate", 10);
    m_animator->CrossFade("Wave", 0.1f);
    // At Rate 10 a frame covers a sixth of a second, or one and two thirds loops, so one step has
    // to deliver several events.
    RunFrames(59); // 98 and a third loops.
    // The 99th loop has begun but is only a third done, short of its late event at 0.06 of 0.1
    // seconds.
    ASSERT_EQ(g_calls.size(), 99u + 98u);
    for (size_t i = 0; i < g_calls.size(); ++i)
        ASSERT_EQ(g_calls[i], i % 2 == 0 ? "start" : "late");
}

TEST_F(AnimatorTest, AStateKeepsItsEventsUntilItHasFadedOut) {
    m_animator->Play("Wave");
    m_animator->Update(0.01f);
    m_animator->CrossFade("Rest", 0.07f);
    // The step is far longer than the fade. Wave still lives only until 0.01 + 0.07 = 0.08, which
    // takes in the event at 0.06 but not the next start at 0.1.
    m_animator->Update(5);
    EXPECT_THAT(g_calls, ElementsAre("start", "late"));
}

TEST_F(AnimatorTest, AReceiverMaySwapTheControllerOrDestroyTheObject) {
    WriteAsset("animations/other.json", R"({"clips": [{"name": "Move", "tracks": [{"joint": "Leg", "move": 1}]}]})");
    m_animator->SetFloat("Rate", 2);
    m_animator->Play("Wave");
    m_animator->OnClipEvent.Add(this, [this] {
        m_animator->SetController(Assets::Load<AnimatorController>("other"));
        m_animator->Update(0);
    });
    // At Rate 2 this reaches 0.08 in the clip and so passes both events. The second must arrive
    // although the first has already swapped the controller.
    m_animator->Update(0.04f);
    EXPECT_THAT(g_calls, ElementsAre("start", "late"));
    EXPECT_EQ(At("Arm"), Vec3(1, 0, 0));
    EXPECT_EQ(At("Leg"), Vec3(1));
    // The other controller declares no Rate, yet the value outlives the swap.
    EXPECT_EQ(m_animator->GetFloat("Rate"), 2);

    m_animator->SetController(Assets::Load<AnimatorController>("rig"));
    m_animator->OnClipEvent.Add(this, [this] { m_object->Destroy(); });
    m_animator->Play("Wave");
    RunSeconds(0.2);
    EXPECT_FALSE(m_object);
    // One more start and nothing after it, because the object is gone.
    EXPECT_EQ(g_calls.size(), 3u);
}

TEST_F(AnimatorTest, ATriggerLeadsOnceToAStateThatSilencesTheLayerAbove) {
    m_animator->Play("Wave");
    m_animator->SetTrigger("Fall");
    RunSeconds(2);
    // Fall does not loop and holds its last key of -2. It takes the whole body, so neither the 8
    // of Wave nor its events come through. With Pace at 0 its transition has to wait.
    EXPECT_EQ(At("Arm"), Vec3(1, -2, 0));
    EXPECT_THAT(g_calls, ElementsAre("enter"));

    m_animator->Play("Rest");
    // Set while Fall is still running, the trigger must not be kept to bring Fall back after Move.
    m_animator->SetTrigger("Fall");
    m_animator->SetFloat("Pace", 2);
    RunSeconds(1);
    EXPECT_EQ(m_animator->CurrentState().name, "Move");
    EXPECT_THAT(g_calls, ElementsAre("enter", "exit"));

    m_animator->Rebind();
    m_animator->Update(0);
    // With Pace still at 2 the Arm would stand at z 4, so Rebind must also have reset the
    // parameters.
    EXPECT_EQ(At("Arm"), Vec3(1, 0, 0));
}

TEST_F(AnimatorTest, OnlyAnUnscaledAnimatorMovesWhilePaused) {
    Time::SetScale(0);
    m_animator->Play("Fall");
    RunFrames(30);
    EXPECT_EQ(At("Arm").y, 0);
    m_animator->SetUnscaled(true);
    RunFrames(30);
    // 30 frames are half a second, and half of the linear way to -2 is -1.
    EXPECT_NEAR(At("Arm").y, -1, 1e-3f);
}

TEST_F(AnimatorTest, MistakesAreReported) {
    m_animator->Play("Dance");
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Dance")));
    int count = 0;
    // In turn: a clip without length, an event after the clip's end, keys that run back in time, a
    // state without a clip of its name, and a trigger that was not declared.
    for (const char* json : {R"({"clips": [{"name": "A", "length": 0}]})",
                             R"({"clips": [{"name": "A", "events": [{"time": 2, "call": "Note"}]}]})",
                             R"({"clips": [{"name": "A", "tracks": [{"joint": "Arm", "turn": [[1, 0], [0, 1]]}]}]})",
                             R"({"layers": [{"states": [{"name": "Missing"}]}]})",
                             R"({"layers": [{"states": [{"name": "A", "clip": "", "enterOn": "Undeclared"}]}]})"}) {
        const std::string name = "broken" + std::to_string(count++);
        WriteAsset("animations/" + name + ".json", json);
        EXPECT_THROW(Assets::Load<AnimatorController>(name), AssetError) << json;
    }
}

TEST(ClipChannel, SmoothKeysAreMetAndNeverOvershot) {
    ClipChannel channel;
    // The steep rise followed by a nearly flat stretch is where a plain smooth curve would swing
    // past 11.
    channel.keys = {{0, Vec3(0)}, {0.1f, Vec3(10)}, {1, Vec3(11)}, {2, Vec3(0)}};
    float previous = 0;
    for (int i = 0; i <= 100; ++i) {
        const float value = channel.Sample(i / 100.0f, ClipChannel::Ease::smooth, {}).x;
        EXPECT_GE(value, previous);
        previous = value;
    }
    // Together with values that never fall, ending on exactly 11 rules out that any sample went
    // above it.
    EXPECT_EQ(previous, 11);
}

} // namespace
