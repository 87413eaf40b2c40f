#pragma once

#include <string_view>

class Fields;

/// How chests open, from the parameter `RVChestConfiguration`. Times are in minutes.
struct RvChestConfiguration {
    /// An unusable text is logged and gives all zeros, which is chests without timers.
    static RvChestConfiguration Parse(std::string_view text);

    bool timerChestEnabled = false;
    int timerChestInitialTimer = 0;
    int timerChestRvMultiply = 0;      ///< What a video multiplies the prize by; below 2 it is not offered.
    int timerChestAdditionalTimer = 0; ///< For each timer that was started before.
    int timerChestRVThreshold = 0;     ///< The wait that one video replaces.

    void Describe(Fields& fields);
};
