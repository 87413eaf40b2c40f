#pragma once

#include "engine/base/time.h"

/// The wait between two shots of whoever fires by himself. It runs on scaled time, starts out ready, and stays ready
/// for as long as there is nothing to fire at.
///
///     if (m_shootCooldown.Tick() && Shoot())
///         m_shootCooldown.Restart(1 / m_fireRate);
class FireCooldown {
public:
    bool IsReady() const { return m_secondsLeft <= 0; }
    /// Once a frame. A frame goes either to waiting or, when this returns true, to an attempt to fire.
    bool Tick() {
        if (IsReady())
            return true;
        m_secondsLeft -= Time::Delta();
        return false;
    }

    void Restart(float seconds) { m_secondsLeft = seconds; }
    /// As `Restart`, but what the last wait overshot comes off this one.
    void Extend(float seconds) { m_secondsLeft += seconds; }

private:
    float m_secondsLeft = 0;
};
