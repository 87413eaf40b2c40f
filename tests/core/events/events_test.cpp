/*
 * Tests three event helpers: a prioritised action list, a chain of steps that can be held, and a
 * set of tokens with a change event. Callbacks append to a shared trace or list, so one comparison
 * covers who was called, how often and in what order. Most cases alter the helper between or
 * during calls, because keeping its place then is what it must get right.
 */
#include "core/events/blocker_action.h"
#include "core/events/ordered_action.h"
#include "core/events/token_stack.h"
#include "support/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class OrderedActionTest : public EngineTest {
protected:
    /// Appends its letter to the trace, then does whatever else it was given.
    struct Listener : Referable {
        Listener(std::string& trace, char letter) : trace(trace), letter(letter) {}
        void Call() {
            trace += letter;
            if (then)
                then();
        }

        std::string& trace;
        char letter;
        std::function<void()> then;
    };

    // The returned reference stays valid as more are added, because the vector holds pointers and
    // the listeners themselves never move.
    Listener& Add(char letter, int priority = 0) {
        Listener& listener = *listeners.emplace_back(std::make_unique<Listener>(trace, letter));
        action.Add(&listener, &Listener::Call, priority);
        return listener;
    }
    void Remove(Listener& listener) { action.Remove(&listener, &Listener::Call); }
    // Returns the trace and empties it, so each call shows only its own letters. The 7 goes
    // unused, as Call takes no argument.
    std::string Invoke() {
        action.Invoke(7);
        return std::exchange(trace, {});
    }

    OrderedAction<int> action;
    // Declared before the listeners and so destroyed after them, as they hold a reference to it.
    std::string trace;
    std::vector<std::unique_ptr<Listener>> listeners;
};

TEST_F(OrderedActionTest, EqualPrioritiesKeepTheirOddButFixedOrder) {
    // Higher priorities go first. In these cases equals come out reversed while nothing higher has
    // been added, and in order of adding afterwards: with C at 100, A and B give BA but D and E
    // stay DE.
    const std::pair<std::vector<int>, std::string> cases[] = {
        {{0, 0, 0}, "CBA"},
        {{0, 0, 100, 0, 0}, "CBADE"},
        {{-1, 100, 0, 0, 0}, "BCDEA"},
    };
    for (const auto& [priorities, order] : cases) {
        // Drops the entries of the previous case; its listeners live on but are no longer called.
        action = {};
        for (char letter = 'A'; const int priority : priorities)
            Add(letter++, priority);
        EXPECT_EQ(Invoke(), order);
    }
}

TEST_F(OrderedActionTest, OneRemovalTakesOneOfTwoEqualEntries) {
    Listener& a = Add('A');
    action.Add(&a, &Listener::Call);
    EXPECT_EQ(Invoke(), "AA");
    Remove(a);
    EXPECT_EQ(Invoke(), "A");
    // One entry is still registered when its listener is destroyed, and invoking must pass over
    // it.
    listeners.clear();
    EXPECT_EQ(Invoke(), "");
}

TEST_F(OrderedActionTest, TheWalkSurvivesListenersThatThrowOrLeave) {
    Add('A', 1);
    Listener& b = Add('B', 2);
    // B leaves during its own call, and A behind it must still get its turn. C throws before
    // either of them, which is logged and does not end the walk.
    b.then = [&] { Remove(b); };
    Add('C', 3).then = [] { throw std::runtime_error("jammed"); };
    EXPECT_EQ(Invoke(), "CBA");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("jammed")));

    // Only C and A are still registered now. C runs and removes both, so A is gone when its turn
    // comes and accounts for the single error.
    listeners.back()->then = [&] {
        for (const auto& listener : listeners)
            Remove(*listener);
    };
    EXPECT_EQ(Invoke(), "C");
    EXPECT_EQ(TakeErrors().size(), 1u) << "One for each entry that had gone when its turn came";
}

using enum EBlockerActionStepResult;

struct Step : Referable, IBlockerActionStep<int> {
    Step(std::string& trace, char letter, EBlockerActionStepResult answer)
        : trace(trace), letter(letter), answer(answer) {}
    EBlockerActionStepResult OnBlockerState(BlockerAction<int>& chain, int value) override {
        trace += fmt::format("{}{} ", letter, value);
        // Resumes the chain from inside the step, before the chain has even seen the BLOCK that is
        // returned afterwards.
        if (resumesAtOnce)
            chain.NextStep();
        return answer;
    }

    std::string& trace;
    char letter;
    EBlockerActionStepResult answer;
    bool resumesAtOnce = false;
};

TEST(BlockerActionTest, AHeldRunGoesOnFromWhereItStoodAndCompletesOnce) {
    std::string trace;
    BlockerAction<int> chain([&](int value) { trace += fmt::format("done{} ", value); });
    // With no steps registered the run completes at once.
    chain.Invoke(0);
    EXPECT_EQ(std::exchange(trace, {}), "done0 ");

    // Runs from the highest priority down, whatever the order of registration: H has the default,
    // M -9999 and L -10000.
    Step low(trace, 'L', PASS), middle(trace, 'M', BLOCK), high(trace, 'H', PASS);
    chain.RegisterStep(low, -10000);
    chain.RegisterStep(high);
    chain.RegisterStep(middle, -9999);
    chain.Invoke(1);
    EXPECT_EQ(trace, "H1 M1 ");
    // Starts afresh while run 1 is still held at M. NextStep then carries on with value 2 only,
    // and done1 never appears.
    chain.Invoke(2);
    chain.NextStep();
    EXPECT_EQ(std::exchange(trace, {}), "H1 M1 H2 M2 L2 done2 ");

    // M still answers BLOCK, yet the run goes on to L and completes exactly once.
    middle.resumesAtOnce = true;
    chain.UnregisterStep(high);
    chain.Invoke(3);
    EXPECT_EQ(trace, "M3 L3 done3 ");
}

using TokenStackTest = EngineTest;

TEST_F(TokenStackTest, OnlyTheFirstAndLastOwnersFlipIt) {
    const Ref<Object> tank = Object::Create("Tank"), scene = Object::Create("Scene");
    TokenStack stack;
    std::vector<std::pair<bool, bool>> seen;
    // Notes the announced value together with what the stack itself says at that moment. The first
    // pair shows the event firing before the first token is stored, the last that it fires after
    // the final one is gone.
    stack.OnChanged.Add([&](bool on) { seen.emplace_back(on, stack.HasToken()); });

    stack.AddToken(tank);
    // Refused with an error and not counted, so a single removal frees the tank and the second
    // removal is an error too.
    stack.AddToken(tank);
    stack.AddToken(scene);
    stack.RemoveToken(tank);
    stack.RemoveToken(tank);
    EXPECT_TRUE(stack.HasToken());
    stack.RemoveToken(scene);

    EXPECT_THAT(seen, ElementsAre(std::pair(true, false), std::pair(false, false)));
    EXPECT_THAT(TakeErrors(), ElementsAre("Stack: Trying to add the same token multiple timeTank",
                                          "Stack: Trying to remove a token which is not stored Tank"));
}

} // namespace
