#include "engine/base/event.h"

#include <gtest/gtest.h>

namespace {

struct Tally : Referable {
    void Add(int amount) { total += amount; }
    void Tick() { ++total; }
    int total = 0;
};

} // namespace

TEST(EventTest, AListenerIsRemovedByItsOwnerAndFunction) {
    Event<int> event;
    Tally a, b;
    event.Add(&a, &Tally::Add);
    event.Add(&a, &Tally::Tick);
    event.Add(&b, &Tally::Add);
    event.Remove(&a, &Tally::Add);
    event(10);
    EXPECT_EQ(a.total, 1);
    EXPECT_EQ(b.total, 10);
}

TEST(EventTest, AListenerGoesWithItsOwner) {
    Event<> event;
    int calls = 0;
    auto owner = std::make_unique<Tally>();
    event.Add(owner.get(), [&calls] { ++calls; });
    owner.reset();
    event();
    EXPECT_EQ(calls, 0);
    EXPECT_FALSE(event.HasListeners());
}

TEST(EventTest, RaisingWalksASnapshot) {
    Event<> event;
    Tally removed, added;
    event.Add([&] {
        event.Clear();
        event.Add(&added, &Tally::Tick);
    });
    event.Add(&removed, &Tally::Tick);
    event();
    EXPECT_EQ(std::pair(removed.total, added.total), std::pair(1, 0));
    event();
    EXPECT_EQ(std::pair(removed.total, added.total), std::pair(1, 1));
}
