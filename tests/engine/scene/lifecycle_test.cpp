/*
 * Checks when the engine calls the hooks of a component, and what happens to objects, scenes and
 * references when hooks interfere. HookProbe writes each of its hooks into one shared trace, and a
 * test takes that trace after every step, so an expectation covers exactly the hooks since the
 * last take. The other components cause trouble from inside a hook: they create objects, unload a
 * scene, or add to the tree while it is being switched off. They are registered by name so that
 * the JSON given to Spawn and WriteAsset can ask for them.
 */
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "support/engine_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> g_trace;

// Hands over the trace and leaves it empty, so a call whose result is ignored simply drops what
// happened so far.
std::vector<std::string> TakeTrace() {
    return std::exchange(g_trace, {});
}

/// Notes its hooks, and can misbehave in one of them.
class HookProbe : public Component {
    void Describe(Fields& fields) override {
        fields.Optional("hideIn", m_hideIn);
        fields.Optional("throwIn", m_throwIn);
    }
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnPhysicsStep() override { Note("step"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
    void OnApplicationPause(bool) override { Note("pause"); }
    void OnApplicationQuit() override { Note("quit"); }

    // The hook is noted before the probe misbehaves, so the trace holds the hook that deactivated
    // or threw, ahead of any hook which that sets off. The two fields are compared with the words
    // the hooks pass, such as "create" or "update".
    void Note(const std::string& hook) {
        g_trace.push_back(Owner().Name() + " " + hook);
        if (hook == m_hideIn)
            Owner().SetActive(false);
        if (hook == m_throwIn)
            throw std::runtime_error("broken");
    }

    std::string m_hideIn;
    std::string m_throwIn;
};

class EarlyHookProbe : public HookProbe {};

class PoolFiller : public Component {
    void OnCreate() override { Object::Create("Pooled"); }
};

class Usurper : public Component {
    // Runs while its own scene is still loading, so the first scene in the list is the one that
    // was there before.
    void OnCreate() override { Scenes::Unload(Scenes::Loaded().front()); }
};

/// Its routine holds something that adds to the tree when it goes.
class Litterer : public Component {
    void OnCreate() override { StartRoutine(Wander()); }
    Routine Wander() {
        // The condition below stays false, so the routine ends only by being cut short. Its frame
        // is then destroyed, which runs this destructor in the middle of the deactivation that cut
        // it.
        const struct Litter {
            ~Litter() {
                for (int i = 0; i < 20; ++i) {
                    owner.AddComponent<HookProbe>();
                    Object::Create("Litter", owner);
                }
            }
            Object& owner;
        } litter{Owner()};
        co_await Until([] { return false; });
    }
};

using LifecycleTest = EngineTest;

} // namespace

REGISTER_COMPONENT(HookProbe);
REGISTER_COMPONENT(PoolFiller);
REGISTER_COMPONENT(Usurper);
REGISTER_COMPONENT(Litterer);
// The lower order value puts its hooks before those of the components registered without one.
REGISTER_COMPONENT(EarlyHookProbe, -10);

TEST_F(LifecycleTest, HooksRunByOrderValueAndThenInHierarchyOrder) {
    Spawn(R"({"name": "A", "HookProbe": {}, "children": [{"name": "B", "HookProbe": {}},
              {"name": "C", "EarlyHookProbe": {}}, {"name": "Off", "active": false, "HookProbe": {}}]})");
    // C comes first by its order value although it stands last in the tree. Create and enable
    // follow each other for each component, and an inactive object gets neither.
    EXPECT_THAT(TakeTrace(), ElementsAre("C create", "C enable", "A create", "A enable", "B create", "B enable"));

    Engine::Get().Frame(0.02);
    // Each kind of hook goes through all the components before the next kind begins.
    EXPECT_THAT(TakeTrace(), ElementsAre("C start", "A start", "B start", "C step", "A step", "B step", "C update",
                                         "A update", "B update", "C late", "A late", "B late"));
}

TEST_F(LifecycleTest, ACreateHookThatDeactivatesLeavesTheRestUncreated) {
    const auto root =
        Spawn(R"({"name": "A", "HookProbe": {"hideIn": "create"}, "children": [{"name": "B", "HookProbe": {}}]})");
    RunFrames(2);
    // A is not enabled and B not even created. So when A is destroyed below, there is no disable,
    // and B gets no hook at all.
    EXPECT_THAT(TakeTrace(), ElementsAre("A create"));

    root->Destroy();
    RunFrames();
    EXPECT_THAT(TakeTrace(), ElementsAre("A destroy"));
}

TEST_F(LifecycleTest, StartRunsOnceAndOnlyWhileEnabled) {
    const auto probe = Spawn(R"({"name": "A", "HookProbe": {"enabled": false}})")->GetComponent<HookProbe>();
    // With time standing still no physics step comes, but updates go on, which is why the trace
    // below has no "step".
    Time::SetScale(0);
    RunFrames();
    EXPECT_THAT(TakeTrace(), ElementsAre("A create"));

    probe->SetEnabled(true);
    RunFrames();
    probe->Owner().SetActive(false);
    probe->Owner().SetActive(true);
    RunFrames();
    EXPECT_THAT(TakeTrace(), ElementsAre("A enable", "A start", "A update", "A late", "A disable", "A enable",
                                         "A update", "A late"));
}

TEST_F(LifecycleTest, ADestroyedObjectStaysUsableUntilTheFrameEnds) {
    const auto root = Spawn(R"({"name": "A", "children": [{"name": "B", "HookProbe": {}}]})");
    const auto probe = root->GetComponentInChildren<HookProbe>();
    TakeTrace();

    root->Destroy();
    EXPECT_THAT(TakeTrace(), ElementsAre("B disable"));
    EXPECT_EQ(probe->Owner().Path(), "A/B");

    RunFrames();
    // A new object is made before the old references are tested, since they must stay empty even
    // if it takes over the place of a destroyed one.
    Object::Create("Successor");
    EXPECT_THAT(TakeTrace(), ElementsAre("B destroy"));
    EXPECT_FALSE(root || probe);
    EXPECT_THROW(probe->Owner(), std::logic_error);
    EXPECT_EQ(Scenes::ObjectCount(), 1);
}

TEST_F(LifecycleTest, ARoutineThatIsCutShortMayAddToTheTreeAsItGoes) {
    const auto root = Spawn(R"({"name": "A", "children": [{"name": "B", "Litterer": {}, "HookProbe": {}},
                                                          {"name": "C", "Litterer": {}, "HookProbe": {}}]})");
    TakeTrace();
    root->SetActive(false);
    EXPECT_THAT(TakeTrace(), ElementsAre("B disable", "C disable"));
    // The three objects, and twenty from each of the two routines. The probes added along with
    // them note nothing, as their owner is inactive by then.
    EXPECT_EQ(Scenes::ObjectCount(), 3 + 2 * 20);
}

TEST_F(LifecycleTest, AThrowingHookIsLoggedWithItsPathAndTheFrameGoesOn) {
    Spawn(R"({"name": "A", "children": [{"name": "B", "HookProbe": {"throwIn": "update"}},
                                        {"name": "C", "HookProbe": {}}]})");
    RunFrames();
    EXPECT_THAT(TakeErrors(), ElementsAre("A/B (HookProbe): broken"));
    EXPECT_THAT(TakeTrace(), testing::Contains("C update"));
}

TEST_F(LifecycleTest, QuittingSendsPauseThenQuitOnce) {
    Spawn(R"({"name": "A", "HookProbe": {}})");
    TakeTrace();
    Engine::Get().Quit();
    Engine::Get().Quit();
    EXPECT_THAT(TakeTrace(), ElementsAre("A pause", "A quit"));
}

TEST_F(LifecycleTest, AHeldSceneWaitsAtNinetyPerCent) {
    WriteAsset("scenes/Held.json", R"({"children": [{"name": "A", "HookProbe": {}}]})");
    const auto load = Scenes::LoadAsync("Held", false);
    RunFrames(5);
    EXPECT_EQ(load->progress, 0.9f);
    // Nothing of a held scene has been created yet, so none of its hooks has run.
    EXPECT_THAT(TakeTrace(), IsEmpty());

    load->allowActivation = true;
    RunFrames();
    EXPECT_TRUE(load->isDone);
    EXPECT_TRUE(Scenes::Find("A"));

    Scenes::Unload(load->scene);
    RunFrames();
    EXPECT_EQ(TakeTrace().back(), "A destroy");
    EXPECT_FALSE(load->scene);

    // A scene unloaded before it was activated must stay away, even though it had just been
    // allowed in: the load does not finish and no hook runs.
    const auto dropped = Scenes::LoadAsync("Held", false);
    RunFrames();
    dropped->allowActivation = true;
    Scenes::Unload(dropped->scene);
    RunFrames();
    EXPECT_FALSE(dropped->isDone);
    EXPECT_FALSE(dropped->scene);
    EXPECT_THAT(TakeTrace(), IsEmpty());
}

TEST_F(LifecycleTest, WhatACreateHookMakesBelongsToTheSceneThatIsLoading) {
    WriteAsset("scenes/Next.json", R"({"children": [{"PoolFiller": {}}]})");
    const Ref<Scene> first = Scenes::Active();
    const auto load = Scenes::LoadAsync("Next", true);
    RunFrames(3);
    // The new object has no parent to take its scene from, and the active scene is still the first
    // one.
    EXPECT_EQ(&Scenes::Find("Pooled")->GetScene(), load->scene.Get());
    EXPECT_EQ(Scenes::Active(), first);
}

TEST_F(LifecycleTest, ASceneThatIsUnloadedByTheNextOneTakesInNothingMore) {
    WriteAsset("scenes/Next.json", R"({"children": [{"Usurper": {}}]})");
    const Ref<Scene> next = Scenes::Load("Next");
    EXPECT_EQ(Scenes::Active(), next);
    const Ref<Object> late = Object::Create("Late");
    RunFrames();
    // The unloaded scene is cleared away in this frame, so the object survives only if it went
    // into the new scene.
    EXPECT_EQ(Scenes::Find("Late"), late);
}

TEST_F(LifecycleTest, TransformsFollowTheirParents) {
    const auto parent = Spawn(R"({"position": [1, 0, 0], "rotation": 90, "scale": 2,
                                  "children": [{"name": "Child", "position": [0, 0, 1]}]})");
    const auto child = parent->Find("Child");
    // The child's (0, 0, 1) is doubled, turned by 90 degrees to (2, 0, 0) and moved by the
    // parent's 1, which gives x = 3. Leaving the parent must then keep its place, turn and size in
    // the world.
    EXPECT_LT(glm::distance(child->Position(), Vec3(3, 0, 0)), 1e-5f);

    parent->SetPosition({0, 5, 0});
    child->SetParent(nullptr);
    EXPECT_LT(glm::distance(child->LocalPosition(), Vec3(2, 5, 0)), 1e-5f);
    EXPECT_NEAR(child->EulerAngles().y, 90, 1e-3f);
    EXPECT_EQ(child->LocalScale(), Vec3(2));
}
