#pragma once

/// The crowd that every crowd benchmark steps, so that their times can be compared: spheres that start on a grid and
/// all press toward the origin.
namespace CrowdLayout {

inline constexpr float kRadius = 0.4f;
inline constexpr float kSpeed = 3;
inline constexpr float kStepSeconds = 0.02f;
inline constexpr int kSettleSteps = 400; ///< Enough for the crowd to be packed before timing starts.
inline constexpr int kColumns = 18;
inline constexpr int kMiddle = kColumns / 2;

constexpr int Row(int index) {
    return index / kColumns;
}

/// The grid is slightly sheared, since perfect rows would hold each other up instead of packing.
constexpr float StartX(int index) {
    return float(index % kColumns - kMiddle) + 0.013f * float(Row(index));
}
constexpr float StartZ(int index) {
    return float(Row(index) - kMiddle) + 0.017f * float(index % kColumns);
}

} // namespace CrowdLayout
