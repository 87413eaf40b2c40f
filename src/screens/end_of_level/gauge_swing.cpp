#include "screens/end_of_level/gauge_swing.h"

#include "engine/base/time.h"
#include "engine/math/math.h"

namespace {

constexpr float kCrossingsPerSecond = 0.8f;
/// A border belongs to the sector before it.
constexpr std::array<float, GaugeSwing::kSectorCount - 1> kBorders{0.23f, 0.42f, 0.58f, 0.77f};

} // namespace

int GaugeSwing::SectorAt(float position) {
    return static_cast<int>(std::ranges::lower_bound(kBorders, position) - kBorders.begin());
}

void GaugeSwing::Restart() {
    m_cursorSpawnTime = Time::Now();
    m_position = 0;
    m_lastSector = -1;
}

bool GaugeSwing::Advance() {
    m_position = Math::PingPong((Time::Now() - m_cursorSpawnTime) * kCrossingsPerSecond, 1);
    const int sector = SectorAt(m_position);
    return std::exchange(m_lastSector, sector) != sector;
}
