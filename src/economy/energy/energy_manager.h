#pragma once

#include "economy/energy/refill_manager.h"

/// The energy that starting a level may cost. Play is not rationed, so the operations leave the stock as it is.
class EnergyManager : public RefillManager {
public:
    Event<int> OnEnergyChanged;

    static void SetEnergy(int /*amount*/) {}
    static void AddEnergy(int /*amount*/) {}
    static void ConsumeEnergy(int /*amount*/) {}

private:
    void OnCreate() override;
};
