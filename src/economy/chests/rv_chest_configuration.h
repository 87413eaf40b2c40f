#pragma once

class Fields;

/// How chests open, from the parameter `RVChestConfiguration`. Times are in minutes.
struct RvChestConfiguration {
    bool timerChestEnabled = false;
    int timerChestInitialTimer = 0;
    int timerChestRvMultiply = 0;      ///< What a video multiplies the prize by; below 2 it is not offered.
    int timerChestAdditionalTimer = 0; ///< For each timer that was started before.
    int timerChestRVThreshold = 0;     ///< The wait that one video replaces.

    void Describe(Fields& fields);
};
