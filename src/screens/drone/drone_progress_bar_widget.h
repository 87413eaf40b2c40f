#pragma once

#include "ui_framework/views/ui_behaviour.h"

#include <functional>

class DroneModuleReward;

/// The gauge of one drone module, which credits parts one by one.
// TODO: it neither shows nor credits anything yet.
class DroneProgressBarWidget : public UIBehaviour {
public:
    void Setup(const Ref<DroneModuleReward>& /*droneModuleReward*/, int /*rewardsQuantity*/) {}
    void Play(int /*quantity*/, float /*delay*/, std::function<void()> callback) {
        if (callback)
            callback();
    }
};
