#pragma once

#include <string_view>

/// Counters for a profiling build to fill in. The game itself leaves them at 0.
namespace GameProfilerStats {

struct Counter {
    std::string_view category;
    std::string_view name;
    int value = 0;
};

inline constexpr std::string_view ZombieCategory = "Scripts";
inline constexpr std::string_view ZombieCountName = "Active Zombie";
inline constexpr std::string_view VisibleZombieCountName = "Visible Zombie";

inline Counter ZombieCount{ZombieCategory, ZombieCountName};
inline Counter VisibleZombieCount{ZombieCategory, VisibleZombieCountName};

} // namespace GameProfilerStats
