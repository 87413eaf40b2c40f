#pragma once

#include "engine/scene/component.h"

class DroneModuleReward;

/// The drone merchant's counter: a small model of each offer that is still for sale, lying in a row along its x axis. A
/// shutter closes it when all are sold.
class DroneModuleMerchantRewardLayout : public Component {
public:
    /// Builds the row again from the saved offers.
    void RefreshLayout();
    /// That offer's model shrinks away.
    void OnModuleBought(int index);

private:
    void Describe(Fields& fields) override;

    Ref<Object> MakeModel(const Ref<DroneModuleReward>& reward, float x) const;
    void DrawShutter() const;

    float m_width = 2;     ///< Metres between the middles of the outer two.
    Ref<Object> m_shutter; ///< Closed at its full length.

    // In the order of the offers.
    std::vector<Ref<DroneModuleReward>> m_droneModuleRewards;
    std::vector<Ref<Object>> m_droneModuleInstances;
};
