#include "world/worlds/world_theme.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/render/material.h"
#include "world/worlds/game_color_manager.h"

REGISTER_ASSET(WorldTheme);
REGISTER_COMPONENT(WorldThemeHandler);

void ThemeDecoration::Describe(Fields& fields) {
    fields.Required("Template", Template);
    fields.Optional("Scale", Scale);
    fields.Optional("Solid", Solid);
}

void WorldTheme::Describe(Fields& fields) {
    fields.Required("InsideGroundColor", InsideGroundColor);
    fields.Required("OutsideGroundColor", OutsideGroundColor);
    fields.Required("WallColor", WallColor);
    fields.Required("FenceColor", FenceColor);
    fields.Required("InteractableColor", InteractableColor);
    fields.Required("DecorationColor", DecorationColor);
    fields.Required("FogColor", FogColor);
    fields.Optional("WildsMaterial", WildsMaterial);
    fields.Optional("DecorationTemplates", DecorationTemplates);
    fields.Optional("LandmarkTemplates", LandmarkTemplates);
}

void WorldThemeHandler::Describe(Fields& fields) {
    ThemeHandler::Describe(fields);
    fields.Optional("m_insideGroundColor", m_insideGroundColor);
    fields.Optional("m_outsideGroundColor", m_outsideGroundColor);
    fields.Optional("m_wallColor", m_wallColor);
    fields.Optional("m_fenceColor", m_fenceColor);
    fields.Optional("m_interactableColor", m_interactableColor);
    fields.Optional("m_decorationColor", m_decorationColor);
    fields.Optional("m_fogColor", m_fogColor);
}

void WorldThemeHandler::OnThemeUpdate(BaseTheme& theme) {
    GameColorManager& colors = *Shortcuts::Get<GameColorManager>();
    colors.SetGroundInsideColor(m_insideGroundColor.GetValue<Color>(theme));
    colors.SetGroundColor(m_outsideGroundColor.GetValue<Color>(theme));
    colors.SetWallColor(m_wallColor.GetValue<Color>(theme));
    colors.SetFenceColor(m_fenceColor.GetValue<Color>(theme));
    colors.SetInteractableColor(m_interactableColor.GetValue<Color>(theme));
    colors.SetDecorationColor(m_decorationColor.GetValue<Color>(theme));
    colors.SetFogColor(m_fogColor.GetValue<Color>(theme));
}
