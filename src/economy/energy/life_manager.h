#pragma once

#include "economy/energy/refill_manager.h"

/// The lives that losing a level may cost. Play is not rationed, so the operations leave the stock as it is.
class LifeManager : public RefillManager {
public:
    Event<int> OnLifeChanged;

    static void SetLife(int /*amount*/) {}
    static void AddLife(int /*amount*/) {}
    static void ConsumeLife(int /*amount*/) {}

private:
    void OnCreate() override;
};
