/*
 * Tests how a waterfall walks through its ad units, repeats the last one, starts over and finally
 * rests. The fixture supplies the loader, which writes each tried unit into a string and succeeds
 * on a chosen try, so the string is both the order and the count of tries. Settings reach the
 * waterfall through a config handle that can be given a new record at any time.
 */
#include "services/sdk_ads/ad_waterfall.h"

#include "engine/base/time.h"
#include "services/sdk_ads/game_clock.h"
#include "support/engine_test.h"

namespace {

using namespace Dasko::Sdk;
using namespace Dasko::Sdk::Ads;

class AdWaterfalls : public EngineTest {
protected:
    using Handle = Configuration::ConfigHandle<RewardedWaterfallConfig>;

    /// Each letter is a unit.
    void Configure(std::string_view units, int runs = 3, int extraTries = 2) {
        const auto config = std::make_shared<RewardedWaterfallConfig>();
        for (const char unit : units)
            config->Ads.push_back({std::string(1, unit)});
        config->MaxWaterfallAttempts = runs;
        config->ExtraLoadAttempts = extraTries;
        // The waterfall was built on this same handle, so it sees the new record without being
        // recreated.
        m_handle->NotifyConfigChange(config);
    }

    /// The unit that loaded, or nothing.
    std::string Request() {
        tried.clear();
        const auto load = waterfall.LoadAd(m_lifetime.Token());
        EXPECT_TRUE(RunUntil([load] { return load.IsDone(); }));
        EXPECT_FALSE(waterfall.IsInProgress());
        // An empty result becomes a default placement, whose unit id is empty. If the loader
        // threw, Result throws it again here, after the check that nothing is in progress.
        return load.Result().value_or(AdPlacementConfig()).AdUnitId;
    }

    // Takes the unit by value because a coroutine keeps its own copy of it while it runs.
    Task<bool> Load(std::string unit) {
        tried += unit;
        if (unit == "!")
            throw std::runtime_error("the loader broke");
        // Each unit is one letter, so the length of the string is the number of this try; 0 as the
        // succeeding try means that none succeeds.
        co_return std::ssize(tried) == succeedingTry;
    }

private:
    // Must be declared before the waterfall, whose initializer uses it.
    std::shared_ptr<Handle> m_handle = std::make_shared<Handle>(std::make_shared<RewardedWaterfallConfig>());
    Lifetime m_lifetime;

protected:
    std::string tried;
    int succeedingTry = 0;
    AdWaterfall waterfall{[this](const std::string& unit) { return Load(unit); },
                          Configuration::ConfigHandlePtr<RewardedWaterfallConfig>(m_handle)};
};

TEST_F(AdWaterfalls, TriesUnitsInOrderAndThenTheLastAfterGrowingPauses) {
    struct Case {
        const char* units;
        int runs, extraTries, succeedingTry;
        const char* tried;
        const char* loaded;
        double seconds;
    };
    // With AB and two extra tries a failed run is A, B, then B twice more after pauses of 1.25 s
    // in total. Success on the ninth try needs two such runs, 2.5 s, and the A of a third. Without
    // extra tries, runs follow each other with no pause. An empty list must end at once, not loop
    // INT_MAX times.
    const Case cases[] = {
        {"AB", 3, 2, 2, "AB", "B", 0},    {"AB", 3, 2, 4, "ABBB", "B", 1.25}, {"AB", 3, 2, 9, "ABBBABBBA", "A", 2.5},
        {"AB", 3, 0, 0, "ABABAB", "", 0}, {"A", 1, 2, 0, "AAA", "", 1.25},    {"AB", 0, 2, 1, "", "", 0},
        {"", INT_MAX, 2, 1, "", "", 0},
    };
    for (const Case& row : cases) {
        Configure(row.units, row.runs, row.extraTries);
        succeedingTry = row.succeedingTry;
        // The count outlives a request, so a failed row would otherwise use up the runs of the
        // next.
        waterfall.FailedWaterfallAttempts = 0;
        const double start = Time::RealNow();
        EXPECT_EQ(Request(), row.loaded);
        EXPECT_EQ(tried, row.tried);
        EXPECT_NEAR(Time::RealNow() - start, row.seconds, 0.1) << tried;
        // Success resets the count; failure leaves it at the allowed number of runs, even where no
        // unit was tried.
        EXPECT_EQ(waterfall.FailedWaterfallAttempts, *row.loaded ? 0 : row.runs) << tried;
    }
}

TEST_F(AdWaterfalls, RestsAfterItsLastRunUnlessANewerRecordAllowsMore) {
    for (const bool hasNewerRecord : {true, false}) {
        Configure("A", 2, 0);
        succeedingTry = 0;
        EXPECT_EQ(Request(), "");
        // The next try would succeed, so the empty result can only mean that no unit was tried:
        // both allowed runs are spent.
        succeedingTry = 1;
        EXPECT_EQ(Request(), "");
        EXPECT_EQ(tried, "");
        // Allowing three runs leaves one after the two failures, so the wait is not needed. The
        // success at the end clears the count for the second round.
        if (hasNewerRecord)
            Configure("A", 3, 0);
        else
            RunSeconds(AdWaterfall::kRestSeconds + 1);
        EXPECT_EQ(Request(), "A");
    }
}

TEST_F(AdWaterfalls, ACancelledOrBrokenLoadIsNoLongerInProgress) {
    Configure("A");
    CancellationSource cancellation;
    const auto cancelled = waterfall.LoadAd(cancellation.Token());
    EXPECT_TRUE(waterfall.IsInProgress());
    cancellation.Cancel();
    // The cancellation is noticed on a later frame, so a few must pass before the result is read.
    RunFrames(3);
    EXPECT_THROW(cancelled.Result(), Cancelled);
    EXPECT_FALSE(waterfall.IsInProgress());

    // This unit makes the loader throw. The exception has to reach the caller, and Request checks
    // first that the waterfall is no longer in progress.
    Configure("!");
    EXPECT_THROW(Request(), std::runtime_error);
}

} // namespace
