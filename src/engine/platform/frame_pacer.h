#pragma once

/// Holds the window's loop to a whole number of the display's refreshes, so that every picture stays equally long. The
/// display does the timing where presenting waits for it; the pacer sleeps only for what that leaves.
class FramePacer {
public:
    /// Real time, in seconds.
    class Clock {
    public:
        virtual ~Clock() = default;
        virtual double Now() const = 0;
        virtual void SleepUntil(double time) = 0;
    };

    explicit FramePacer(Clock& clock) : m_clock(clock), m_frameStart(clock.Now()), m_earliestStart(m_frameStart) {}

    /// In hertz. Without a target nothing is held back; a display that does not tell its rate has 0.
    void SetRates(int target, int refresh);
    /// Returns the seconds since the last frame began.
    double BeginFrame();
    /// Call it just before presenting, which waits for one refresh at most.
    void AwaitLastRefresh();
    /// Until the next frame may begin; below 0 when it is late.
    double SpareSeconds() const { return NextFrameDue() - m_clock.Now(); }
    /// How much of its time the frame has taken so far: 1 when the next is just due; 0 without a target.
    double Load() const;

private:
    double NextFrameDue() const;

    Clock& m_clock;
    double m_refreshSeconds = 0;
    int m_refreshesPerFrame = 1;
    double m_frameStart;
    double m_earliestStart;
};
