#pragma once

/// The cursor of a multiplier gauge, which swings to and fro over five sectors on game time.
class GaugeSwing {
public:
    static constexpr int kSectorCount = 5;
    using Multipliers = std::array<float, kSectorCount>;

    static int SectorAt(float position);

    /// From the first end, in no sector yet.
    void Restart();
    /// Moves to where the time puts it. True when that is in another sector.
    bool Advance();

    /// From 0 to 1.
    float Position() const { return m_position; }
    int Sector() const { return m_lastSector; }

private:
    float m_cursorSpawnTime = 0;
    float m_position = 0;
    int m_lastSector = -1;
};
