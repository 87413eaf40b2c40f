/*
 * Passes skin changes and each update's shader time for one renderer on to `PlayerSkin`, and lets
 * a chest's prize keep the type it was dressed in, so that claiming it unlocks that same skin.
 */
#include "economy/skins/player_skin_replicator.h"

#include "core/shortcuts.h"
#include "economy/skins/player_skin.h"
#include "engine/assets/fields.h"
#include "engine/render/model_renderer.h"

REGISTER_COMPONENT(PlayerSkinReplicator);
REGISTER_COMPONENT(PlayerSkinChestReward);

void PlayerSkinReplicator::Describe(Fields& fields) {
    fields.Required("m_skinnedMeshRenderer", m_skinnedMeshRenderer);
}

void PlayerSkinReplicator::ApplySkin(EPlayerSkinType type) {
    PlayerSkin::ApplySkinToRenderer(*m_skinnedMeshRenderer, type);
}

void PlayerSkinReplicator::OnUpdate() {
    PlayerSkin::AdvanceShaderTime(*m_skinnedMeshRenderer);
}

// Has to run before `ClaimReward`, which would otherwise unlock the initial
// `EPlayerSkinType::DEFAULT`.
void PlayerSkinChestReward::InitSkin(EPlayerSkinType type) {
    m_skinType = type;
    GetComponent<PlayerSkinReplicator>()->ApplySkin(type);
}

void PlayerSkinChestReward::ClaimReward() {
    Shortcuts::Get<PlayerSkin>()->UnlockSkin(m_skinType);
}
