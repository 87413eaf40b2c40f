/*
 * Keeps the default skin in the chosen body and outline colours. It listens to both colour
 * parameters and to a change of skin, and each of these ends in the two refresh methods, which do
 * nothing while another skin is worn.
 */
#include "economy/skins/player_color_handler.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/skins/player_skin.h"
#include "engine/assets/fields.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(PlayerColorHandler);

namespace {

bool IsDefaultSkinWorn() {
    return Shortcuts::SaveData().CurrentPlayerSkin == EPlayerSkinType::DEFAULT;
}

} // namespace

void PlayerColorHandler::Describe(Fields& fields) {
    fields.Required("m_skinnedMeshRenderer", m_skinnedMeshRenderer);
}

void PlayerColorHandler::OnStart() {
    GameParameterList& parameters = Shortcuts::GameParameters();
    parameters.PlayerColor.OnChangedWithCall(this, &PlayerColorHandler::RefreshBodyColor);
    parameters.PlayerOutlineColor.OnChangedWithCall(this, &PlayerColorHandler::RefreshOutlineColor);
    // A change of skin gives the renderer another material, and the colours painted on the old one
    // go with it. Without this listener the default skin would come back unpainted.
    Shortcuts::Get<PlayerSkin>()->OnPlayerSkinChanged.Add(this, &PlayerColorHandler::OnPlayerSkinChanged);
}

// The save already names the new skin here, because `PlayerSkin::ApplySkin` writes it before
// raising the event. `IsDefaultSkinWorn` relies on that order.
void PlayerColorHandler::OnPlayerSkinChanged() {
    RefreshBodyColor(Shortcuts::GameParameters().PlayerColor);
    RefreshOutlineColor(Shortcuts::GameParameters().PlayerOutlineColor);
}

// The colours go on a copy of the material, which the next skin replaces.

void PlayerColorHandler::RefreshBodyColor(Color color) {
    if (IsDefaultSkinWorn())
        m_skinnedMeshRenderer->OwnMaterial()->SetMainColor(color);
}

void PlayerColorHandler::RefreshOutlineColor(Color color) {
    if (IsDefaultSkinWorn())
        m_skinnedMeshRenderer->OwnMaterial()->SetColor("_OutlineColor", color);
}
