#pragma once

#include "core/save/game_enums.h"
#include "economy/rewards/i_reward.h"
#include "engine/scene/component.h"

class Renderer;
class Texture;

/// One part of a drone module, as a chest or the merchant shows it: a chip in the colour of its rarity, with the
/// module's picture. A template can be claimed as well as a copy.
class DroneModuleReward : public Component, public IReward {
public:
    EDroneModuleType ModuleType() const { return m_moduleType; }

    void ClaimReward() override;
    std::string RewardName() const override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    EDroneModuleType m_moduleType = EDroneModuleType::RIFLE;
    Ref<Renderer> m_renderer;
    Ref<Texture> m_icon; ///< Unless it is authored, the module's still.
};

/// The drone itself, for a chest to hold.
class DroneReward : public Component, public IReward {
public:
    void ClaimReward() override;
    std::string RewardName() const override { return "ui_drone"; }
};
