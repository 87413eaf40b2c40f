#pragma once

/// The energy that starting a level may cost.
// TODO: only what the start button calls is here.
class EnergyManager {
public:
    static void ConsumeEnergy(int /*amount*/) {}
};
