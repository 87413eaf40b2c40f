#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

class Material;
class Renderer;

/// Shows the one of a weapon's three models that its saved level has earned.
class WeaponLevelVisualHandler : public Component {
public:
    virtual void RefreshWeaponVisuals();
    Ref<Object> GetCurrentWeaponTransform() const { return m_weaponLevelMeshes[Tier()]; }

protected:
    void Describe(Fields& fields) override;
    int Tier() const;

private:
    void OnLoaded() override;
    void OnEnable() override;
    void OnStart() override;
    void OnWeaponStarChanged();
    int Stars() const;

    WeaponType m_weaponType = WeaponType::RIFLE;
    std::vector<Ref<Object>> m_weaponLevelMeshes;
};

/// Each tier of the light saber also has a glow of its own colour around the blade.
class LightSaberLevelVisualHandler : public WeaponLevelVisualHandler {
public:
    Ref<Renderer> GetCurrentWeaponBlurRenderer() const { return m_bladeBlurRenderer.at(Tier()); }
    Ref<Material> GetCurrentWeaponBlurMaterial() const { return m_baseBladeBlurMaterial.at(Tier()); }

private:
    void Describe(Fields& fields) override;

    std::vector<Ref<Material>> m_baseBladeBlurMaterial;
    std::vector<Ref<Renderer>> m_bladeBlurRenderer;
};
