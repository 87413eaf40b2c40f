/*
 * These tests run the governor on a simulated machine whose frame time depends on the scale that
 * the governor chose, so the two form a closed loop. Each test sets a load, lets simulated seconds
 * pass and checks the scale, the number of changes and the time spent in late frames. All run with
 * and without waiting for the display, as waiting hides how long the work really took.
 */
#include "engine/platform/resolution_governor.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

constexpr double kFrame = 1.0 / 60;
constexpr int kPixels = 1080 * 1920;

/// A machine on which a frame takes some time whatever the picture's size, and the rest by its pixels.
class Machine {
public:
    explicit Machine(bool waitsForDisplay) : m_waitsForDisplay(waitsForDisplay) {}

    void Run(double seconds, double fixedWork, double pixelWork) {
        for (double end = m_time + seconds; m_time < end;) {
            // Pixels go with the square of the scale: at 0.7 only 49% of the pixel work is left.
            const double work = fixedWork + pixelWork * m_pixels / kPixels * m_scale * m_scale;
            // With waiting, a frame lasts a whole number of refreshes, so 19 ms of work takes 33.3
            // ms. Without it the frame takes 19 ms, but never less than one refresh.
            const double length = std::max(m_waitsForDisplay ? std::ceil(work / kFrame) * kFrame : work, kFrame);
            m_time += length;
            // A machine that waits can only tell the full length as its load, so 5 ms and 15 ms of
            // work look the same to the governor.
            const float scale = m_governor.NoteFrame(m_pixels, length, (m_waitsForDisplay ? length : work) / kFrame);
            m_changes += std::exchange(m_scale, scale) != scale;
            // The 1% keeps rounding from counting as late.
            m_lateSeconds += length > kFrame * 1.01 ? length : 0;
            m_reducedSeconds += m_scale < 1 ? length : 0;
        }
    }

    void Resize(double area) { m_pixels = static_cast<int>(kPixels * area); }
    float Scale() const { return m_scale; }
    int TakeChanges() { return std::exchange(m_changes, 0); }
    double TakeLateSeconds() { return std::exchange(m_lateSeconds, 0); }
    double ReducedSeconds() const { return m_reducedSeconds; }

private:
    ResolutionGovernor m_governor;
    bool m_waitsForDisplay;
    int m_pixels = kPixels;
    double m_time = 0;
    float m_scale = 1;
    int m_changes = 0;
    double m_lateSeconds = 0;
    double m_reducedSeconds = 0;
};

TEST(Resolution, FollowsTheLoadDownAndUpAgainButIsNeverBelowSixTenths) {
    for (const bool waits : {false, true}) {
        Machine machine(waits);
        machine.Run(60, 0.004, 0.010);
        EXPECT_EQ(machine.Scale(), 1) << "a machine that keeps up";
        for (const double hitch : {0.2, 3.0}) {
            // The hitch is longer than the 0.1 s of the run, so exactly one slow frame is drawn.
            machine.Run(0.1, hitch, 0);
            machine.Run(5, 0.004, 0.010);
            EXPECT_EQ(machine.TakeChanges(), 0) << "for one hitch";
            machine.TakeLateSeconds();
        }

        machine.Run(6, 0.004, 0.020);
        // At 0.7 a frame takes 4 + 20 * 0.49 = 13.8 ms and fits into 16.7 ms. At 0.85 it would
        // take 18.5 ms.
        EXPECT_FLOAT_EQ(machine.Scale(), 0.7f);
        EXPECT_LT(machine.TakeLateSeconds(), 4);
        machine.Run(10, 0.004, 0.200);
        // Even at 0.6 this load takes 76 ms, so only the lower limit stops the scale here.
        EXPECT_FLOAT_EQ(machine.Scale(), 0.6f);
        machine.Run(120, 0.004, 0.004);
        EXPECT_EQ(machine.Scale(), 1) << waits;
    }
}

TEST(Resolution, StaysCalmWhereTheNextLargerPictureIsTooMuch) {
    for (const bool waits : {false, true}) {
        Machine machine(waits);
        machine.Run(10, 0.004, 0.015);
        // The full picture needs 19 ms, which is late, and 0.85 needs 14.8 ms.
        EXPECT_FLOAT_EQ(machine.Scale(), 0.85f);
        machine.TakeChanges();
        machine.TakeLateSeconds();
        machine.Run(600, 0.004, 0.015);
        // The governor may try the full picture now and then, but twelve changes in ten minutes
        // allow six tries and returns at most.
        EXPECT_LE(machine.TakeChanges(), 12) << waits;
        EXPECT_LT(machine.TakeLateSeconds(), 10) << waits;
    }
}

TEST(Resolution, ForgetsALargeWindowsTroublesInASmallOne) {
    for (const bool waits : {false, true}) {
        Machine machine(waits);
        machine.Run(600, 0.004, 0.015);
        EXPECT_LT(machine.Scale(), 1);
        machine.Resize(1.2);
        machine.Run(0.1, 0.004, 0.015);
        EXPECT_LT(machine.Scale(), 1);
        machine.Resize(0.25);
        machine.Run(0.1, 0.004, 0.015);
        // A quarter of the area needs 4 + 15 / 4 = 7.75 ms at full scale. The failures of the
        // larger window must not delay the step up, for which there is only 0.1 s.
        EXPECT_EQ(machine.Scale(), 1) << waits;
    }
}

TEST(Resolution, KeepsTheFullPictureWhereASmallerOneSavesNothing) {
    for (const bool waits : {false, true}) {
        Machine busy(waits);
        busy.Run(600, 0.030, 0.0005);
        // The 30 ms of fixed work are late at any scale, so a smaller picture may only be tried
        // briefly, for under 5% of the time.
        EXPECT_LT(busy.ReducedSeconds(), 30) << waits;

        Machine weak(waits);
        weak.Run(600, 0.010, 0.060);
        // This one is late at any scale too, but 0.6 brings 70 ms down to 31.6 ms, which is worth
        // keeping.
        EXPECT_GT(weak.ReducedSeconds(), 570) << waits;
    }
}

} // namespace
