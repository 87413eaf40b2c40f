#pragma once

#include "core/save/game_enums.h"
#include "economy/rewards/i_reward.h"
#include "engine/scene/component.h"

class ModelRenderer;

/// Dresses another body in one of the player's skins: a bot, a chest's prize, the player's copy in a menu.
class PlayerSkinReplicator : public Component {
public:
    void ApplySkin(EPlayerSkinType type);

private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;

    Ref<ModelRenderer> m_skinnedMeshRenderer;
};

/// A skin as the prize of a chest. It needs a `PlayerSkinReplicator` on the same object.
class PlayerSkinChestReward : public Component, public IReward {
public:
    void InitSkin(EPlayerSkinType type);

    void ClaimReward() override;
    std::string RewardName() const override { return "ui_skin"; }

private:
    EPlayerSkinType m_skinType = EPlayerSkinType::DEFAULT;
};
