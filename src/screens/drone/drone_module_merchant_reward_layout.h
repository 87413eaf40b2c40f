#pragma once

#include "engine/scene/component.h"

class DroneModuleReward;

/// The drone merchant's counter: a small model of each offer that is still for sale, lying in a row along its x axis.
class DroneModuleMerchantRewardLayout : public Component {
public:
    /// Builds the row again from the saved offers.
    void RefreshLayout();
    /// That offer's model shrinks away.
    void OnModuleBought(int index);

private:
    void Describe(Fields& fields) override;

    Ref<Object> MakeModel(const Ref<DroneModuleReward>& reward, float x) const;

    float m_width = 2; ///< Metres between the middles of the outer two.

    // In the order of the offers.
    std::vector<Ref<DroneModuleReward>> m_droneModuleRewards;
    std::vector<Ref<Object>> m_droneModuleInstances;
};
