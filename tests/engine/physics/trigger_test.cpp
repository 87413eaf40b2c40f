/*
 * These tests step the physics with a trigger box, the Pad, and compare the messages that
 * components receive. A TriggerLog notes each message as text and can run a hook on enter, which
 * lets a test change the scene in the middle of a report. Step hands over what the Pad's log has
 * gathered and clears it, so every call shows one step alone. Logs on other objects are not
 * cleared by Step and add up over a test.
 */
#include "engine/physics/physics_fixture.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct TriggerLog : Component {
    void OnTriggerEnter(Collider& other) override {
        events.push_back("enter " + other.Owner().Name());
        // The event is noted before the hook runs, so a hook that destroys the other object cannot
        // spoil the entry.
        if (onEnter)
            onEnter(other);
    }
    void OnTriggerStay(Collider& other) override { events.push_back("stay " + other.Owner().Name()); }
    void OnTriggerExit(Collider& other) override { events.push_back("exit " + other.Owner().Name()); }

    std::vector<std::string> events;
    std::function<void(Collider&)> onEnter;
};

class TriggerTest : public PhysicsFixture {
protected:
    std::vector<std::string> Step() {
        RunSteps();
        return std::exchange(log->events, {});
    }

    Ref<Object> pad = Spawn(R"({"name": "Pad", "layer": "Trigger", "BoxCollider": {"size": 4, "isTrigger": true}})");
    // Members are initialised in the order of their declaration, so pad has to stand above log.
    Ref<TriggerLog> log = pad->AddComponent<TriggerLog>();
};

TEST_F(TriggerTest, BothSidesHearEnterStayAndExitOfAWalkThrough) {
    const auto walker = SpawnWalker({0, 0, -2.5f});
    const auto heard = walker->Owner().AddComponent<TriggerLog>();
    walker->SetVelocity({0, 0, 100});
    RunSteps(4);
    // The box reaches from -2 to 2 on z. The walker starts outside at -2.5 and is through after
    // four steps, with one message of each kind for either side.
    EXPECT_THAT(log->events, ElementsAre("enter Walker", "stay Walker", "exit Walker"));
    EXPECT_THAT(heard->events, ElementsAre("enter Pad", "stay Pad", "exit Pad"));
}

TEST_F(TriggerTest, WhatEachChangeRaisesForAWalkerInside) {
    Ref<Rigidbody> walker;
    // The sphere is looked up at the time of the change, because walker is given a new object in
    // every case.
    const auto sphere = [&] { return walker->GetComponent<SphereCollider>(); };
    const auto box = pad->GetComponent<Collider>();
    // The cases fall into three groups. While the two still overlap and may collide, the pair goes
    // on with a stay. Disabling, deactivating or destroying a side ends the pair without an exit,
    // so a collider that is off and on again enters anew. An exit comes only when both sides
    // remain but no longer touch, or their layers no longer collide.
    const struct {
        std::string name;
        std::function<void()> change;
        std::vector<std::string> expected;
    } cases[] = {
        {"radius", [&] { sphere()->SetRadius(0.1f); }, {"stay Walker"}},
        {"lock", [&] { walker->SetLock(BodyLock::All); }, {"stay Walker"}},
        {"kinematic", [&] { walker->SetKinematic(true); }, {"stay Walker"}},
        {"sleep", [&] { walker->Sleep(); }, {"stay Walker"}},
        {"other colliding layer", [&] { walker->Owner().SetLayer(7); }, {"stay Walker"}},
        {"disable", [&] { sphere()->SetEnabled(false); }, {}},
        {"disable the trigger", [&] { box->SetEnabled(false); }, {}},
        {"stop detecting", [&] { walker->SetDetectCollisions(false); }, {}},
        {"deactivate", [&] { walker->Owner().SetActive(false); }, {}},
        {"destroy", [&] { walker->Owner().Destroy(); }, {}},
        {"off and on", [&] { box->SetEnabled(false), box->SetEnabled(true); }, {"enter Walker"}},
        {"teleport", [&] { walker->Owner().SetPosition({9, 0, 0}); }, {"exit Walker"}},
        {"layer that does not collide", [&] { walker->Owner().SetLayer(5); }, {"exit Walker"}},
        {"scale to zero", [&] { pad->SetLocalScale(0); }, {"exit Walker"}},
    };
    for (const auto& [name, change, expected] : cases) {
        SCOPED_TRACE(name);
        // Undoes what an earlier case did to the pad, which all cases share.
        box->SetEnabled(true);
        pad->SetLocalScale(1);
        walker = SpawnWalker(Vec3(0));
        // The pair has to be known before the change, or a later stay or exit would have nothing
        // to follow.
        EXPECT_THAT(Step(), ElementsAre("enter Walker"));
        change();
        EXPECT_EQ(Step(), expected);
        // The destroy case has removed its walker already. In the others it has to go, or the next
        // case would hear of two.
        if (walker)
            walker->Owner().Destroy();
    }
}

TEST_F(TriggerTest, SceneryIsNotReportedButACharacterAndItsOwnTriggerAre) {
    // The Statue lies in the pad but has neither a body nor a mover.
    Spawn(R"({"name": "Statue", "layer": "Player", "BoxCollider": {}})");
    EXPECT_THAT(Step(), IsEmpty());
    const auto hero = Spawn(R"({"name": "Hero", "layer": "Player", "CharacterMover": {}, "children": [
        {"name": "Aura", "layer": "Zombie", "SphereCollider": {"isTrigger": true}}]})");
    const auto heard = hero->AddComponent<TriggerLog>();
    EXPECT_THAT(Step(), ElementsAre("enter Hero", "enter Aura"));
    // The hero hears of the pad once. Its own Aura, a trigger on a child, sends it nothing, and
    // the Aura's meeting with the pad is not passed up to it.
    EXPECT_THAT(heard->events, ElementsAre("enter Pad"));
}

TEST_F(TriggerTest, AHookMayRemoveCollidersThatAreStillToBeReported) {
    const std::array walkers{SpawnWalker({-1, 0, 0}), SpawnWalker({1, 0, 0})};
    // Both walkers are inside, at -1 and 1, and the first report destroys both. The second must
    // then be skipped, and the next step has neither a stay nor an exit for them.
    log->onEnter = [&](Collider&) {
        for (const auto& walker : walkers)
            walker->Owner().Destroy();
    };
    EXPECT_THAT(Step(), ElementsAre("enter Walker"));
    EXPECT_THAT(Step(), IsEmpty());
}

TEST_F(TriggerTest, WhenTheFirstToldSwitchesAColliderOffNobodyElseHearsOfIt) {
    const auto walker = SpawnWalker(Vec3(0));
    const auto neighbour = pad->AddComponent<TriggerLog>();
    const auto heard = walker->Owner().AddComponent<TriggerLog>();
    // The log on the pad is told first, before its neighbour and before the walker. One round
    // switches off the pad's own collider and the other the walker's, and either must silence the
    // rest.
    for (const auto& collider : {pad->GetComponent<Collider>(), walker->GetComponent<Collider>()}) {
        log->onEnter = [&](Collider&) { collider->SetEnabled(false); };
        EXPECT_THAT(Step(), ElementsAre("enter Walker"));
        EXPECT_THAT(heard->events, IsEmpty());
        EXPECT_THAT(neighbour->events, IsEmpty());
        // Switching it on again makes the pair new, so the next round starts with an enter as
        // well.
        collider->SetEnabled(true);
    }
}

} // namespace
