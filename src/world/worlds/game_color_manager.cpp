/*
 * Keeps the base's colours in step with the materials that show them. On creation it notes the
 * colours the materials and the fog came with, setters then paint over them, and OnDisable puts
 * them back. The ground and the outside decoration are passed on to their own components.
 */
#include "world/worlds/game_color_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/render/environment.h"
#include "engine/render/material.h"
#include "world/worlds/base_dressing.h"

REGISTER_COMPONENT(GameColorManager, -1000);

void GameColorManager::Paint::Set(Color color) {
    current = color;
    // The getters return the remembered colour, so painting the material elsewhere would leave
    // them out of date.
    material->SetMainColor(color);
}

void GameColorManager::Describe(Fields& fields) {
    fields.Required("m_groundInsideMaterial", m_groundInside.material);
    fields.Required("m_interactableMaterial", m_interactable.material);
    fields.Required("m_hybridMaterial", m_hybridMaterial);
    fields.Required("m_wallMaterial", m_wall.material);
    fields.Required("m_fenceMaterial", m_fence.material);
    fields.Required("m_decorationsMaterial", m_decorations.material);
    fields.Required("m_rockMaterial", m_rock.material);
}

// OnCreate and OnDisable both go through this list, so a paint left out would be neither noted nor
// restored.
std::array<GameColorManager::Paint*, 6> GameColorManager::Paints() {
    return {&m_groundInside, &m_interactable, &m_wall, &m_fence, &m_decorations, &m_rock};
}

void GameColorManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    for (Paint* paint : Paints())
        paint->authored = paint->current = paint->material->MainColor();
    m_defaultFogColor = m_fogColor = Environment::Current().fogColor;
}

void GameColorManager::OnDisable() {
    for (Paint* paint : Paints())
        paint->Set(paint->authored);
    // The loop has restored the interactable material already; this call also brings the hybrid's
    // wood to that same colour.
    SetInteractableColor(m_interactable.authored);
    SetFogColor(m_defaultFogColor);
}

void GameColorManager::SetInteractableColor(Color color) {
    m_interactable.Set(color);
    m_hybridMaterial->SetColor(WoodColor, color);
}

void GameColorManager::SetFogColor(Color color) {
    m_fogColor = color;
    Environment::Current().fogColor = color;
}

Color GameColorManager::GroundColor() const {
    return Shortcuts::Get<MainGround>()->GroundColor();
}

void GameColorManager::SetGroundColor(Color color) {
    // A world without a ground is passed over here, while the other ground methods expect one.
    if (const Ref<MainGround> ground = Shortcuts::Get<MainGround>())
        ground->SetGroundColor(color);
}

bool GameColorManager::GroundEnabled() const {
    return Shortcuts::Get<MainGround>()->GroundEnabled();
}

void GameColorManager::SetGroundEnabled(bool enabled) {
    Shortcuts::Get<MainGround>()->SetGroundEnabled(enabled);
}

bool GameColorManager::OutsideDecorationEnabled() const {
    return Shortcuts::Get<MainOutsideDecoration>()->Enabled();
}

void GameColorManager::SetOutsideDecorationEnabled(bool enabled) {
    Shortcuts::Get<MainOutsideDecoration>()->SetEnabled(enabled);
}
