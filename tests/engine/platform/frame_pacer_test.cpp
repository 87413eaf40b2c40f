/*
 * These tests run the pacer against a simulated clock, so thousands of frames pass without real
 * waiting. Each frame begins with the pacer, spends its work, lets the pacer wait, and then works
 * out which refresh shows the picture. From those numbers and the simulated time the tests judge
 * how even and how fast the pictures come.
 */
#include "engine/platform/frame_pacer.h"

#include <cmath>
#include <gtest/gtest.h>
#include <set>

namespace {

/// A display whose true rate is a little off the one that it tells, on a machine that oversleeps.
class SimulatedDisplay : public FramePacer::Clock {
public:
    SimulatedDisplay(double hertz, bool holdsBack) : m_hertz(hertz), m_holdsBack(holdsBack) {}

    double Now() const override { return m_now; }
    void SleepUntil(double time) override {
        m_now = time + 0.0003;
        ++sleeps;
    }

    /// Runs a frame, and returns the refresh that shows its picture.
    int Frame(FramePacer& pacer, double workSeconds) {
        pacer.BeginFrame();
        m_now += workSeconds;
        pacer.AwaitLastRefresh();
        // A picture shows at the first refresh after it is done: at 60 Hz, one that is ready at
        // 0.020 s is at 1.2 refreshes and shows at number 2.
        const int refresh = static_cast<int>(std::ceil(m_now * m_hertz));
        // A display that holds back blocks the caller until that refresh, so the next frame starts
        // right on it.
        if (m_holdsBack)
            m_now = refresh / m_hertz;
        return refresh;
    }

    int sleeps = 0;

private:
    double m_hertz;
    bool m_holdsBack;
    double m_now = 0;
};

double Work(int frame) {
    // As 7 and 9 share no factor, nine frames in a row take each time from 2 to 10 ms once, in a
    // jumbled order.
    return 0.002 + 0.001 * (frame * 7 % 9);
}

TEST(FramePacing, EveryPictureStaysForTheSameNumberOfRefreshes) {
    // Each row has the rate told, the true rate and the refreshes per picture for a wish of 60.
    // The count is the nearest whole one: 144 / 60 = 2.4 gives 2, and 165 / 60 = 2.75 gives 3.
    const std::tuple<int, double, int> displays[] = {{60, 59.94, 1},  {60, 60.3, 1},   {75, 74.97, 1}, {120, 120.2, 2},
                                                     {144, 143.9, 2}, {165, 165.3, 3}, {240, 240, 4},  {50, 50, 1}};
    for (const auto& [told, hertz, refreshes] : displays) {
        SimulatedDisplay display(hertz, true);
        FramePacer pacer(display);
        pacer.SetRates(60, told);
        int last = 0;
        // The pacer gets 100 frames to settle before anything is counted.
        for (int frame = 0; frame < 100; ++frame)
            last = display.Frame(pacer, Work(frame));

        display.sleeps = 0;
        std::set<int> stays;
        for (int frame = 0; frame < 3000; ++frame) {
            const int shown = display.Frame(pacer, Work(frame));
            stays.insert(shown - std::exchange(last, shown));
        }
        // A set of one value means that not a single picture stayed longer or shorter.
        EXPECT_EQ(stays, std::set{refreshes}) << hertz;
        // With one refresh per picture the display's own wait is enough, and a sleep could only
        // make a frame late.
        if (refreshes == 1)
            EXPECT_EQ(display.sleeps, 0) << hertz;
    }
}

TEST(FramePacing, ADisplayThatHoldsNothingBackIsMadeUpForBySleeping) {
    for (const auto& [told, rate] : {std::pair{0, 60}, {60, 60}, {144, 72}}) {
        SimulatedDisplay display(60, false);
        FramePacer pacer(display);
        pacer.SetRates(60, told);
        display.Frame(pacer, 3); // A stall, which must not be caught up with.
        for (int frame = 0; frame < 600; ++frame)
            display.Frame(pacer, Work(frame));
        // The three seconds of the stall are taken off. At a rate of 60 the 600 frames then last
        // about 10 s, and frames rushed out to catch up would push the result above the 3%
        // allowed.
        EXPECT_NEAR(600 / (display.Now() - 3), rate, rate * 0.03) << told;
    }
}

} // namespace
