/*
 * Turns the saved level of a weapon into one of three tiers and shows the model of that tier
 * alone. The level is read from the save data at each refresh and not kept here, so a change shows
 * only after the next refresh: on enabling, at the start, or on the star event of WeaponManager.
 * The light saber picks its blur renderer and material by the same tier.
 */
#include "combat/weapons/weapon_level_visual_handler.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(WeaponLevelVisualHandler);
REGISTER_COMPONENT(LightSaberLevelVisualHandler);

namespace {

constexpr int kTierCount = 3;

} // namespace

void WeaponLevelVisualHandler::RefreshWeaponVisuals() {
    if (Stars() > std::ssize(m_weaponLevelMeshes))
        Log::Error("INVALID WEAPON VISUAL INDEX FOR WEAPON TYPE: {}", EnumName(m_weaponType));
    const Ref<Object> shown = GetCurrentWeaponTransform();
    for (const Ref<Object>& mesh : m_weaponLevelMeshes)
        mesh->SetActive(mesh == shown);
}

void WeaponLevelVisualHandler::Describe(Fields& fields) {
    fields.Required("m_weaponType", m_weaponType);
    fields.Required("m_weaponLevelMeshes", m_weaponLevelMeshes);
}

// Keeps the index within 0 to 2: with 0, 2 and 5 stars the tiers are 0, 2 and 2.
int WeaponLevelVisualHandler::Tier() const {
    return std::clamp(Stars(), 0, kTierCount - 1);
}

void WeaponLevelVisualHandler::OnLoaded() {
    // GetCurrentWeaponTransform indexes the list without a check and relies on this one.
    if (std::ssize(m_weaponLevelMeshes) < kTierCount)
        throw std::invalid_argument("A weapon needs a model for each of its three tiers");
}

void WeaponLevelVisualHandler::OnEnable() {
    // Not left to the start alone: a picture of the weapon may be taken before its first frame.
    RefreshWeaponVisuals();
}

void WeaponLevelVisualHandler::OnStart() {
    RefreshWeaponVisuals();
    if (const Ref<WeaponManager> manager = Shortcuts::Get<WeaponManager>())
        manager->OnWeaponStarChanged.Add(this, &WeaponLevelVisualHandler::OnWeaponStarChanged);
}

void WeaponLevelVisualHandler::OnWeaponStarChanged() {
    // A disabled handler can ignore the event, because OnEnable refreshes it later.
    if (IsActiveAndEnabled())
        RefreshWeaponVisuals();
}

int WeaponLevelVisualHandler::Stars() const {
    return Shortcuts::SaveData().AllWeaponData[m_weaponType].Level / WeaponManager::kLevelsPerStar;
}

void LightSaberLevelVisualHandler::Describe(Fields& fields) {
    WeaponLevelVisualHandler::Describe(fields);
    fields.Required("m_baseBladeBlurMaterial", m_baseBladeBlurMaterial);
    fields.Required("m_bladeBlurRenderer", m_bladeBlurRenderer);
}
