#pragma once

#include "core/util/weighted_pool.h"
#include "ui_framework/themes/base_theme.h"
#include "ui_framework/themes/theme_handler.h"

class Material;

/// A piece of scenery that infinite mode scatters.
struct ThemeDecoration {
    Ref<Object> Template;
    Vec2 Scale{1};   ///< The range of its size.
    float Solid = 0; ///< The radius, at scale 1, of what nobody walks or falls into.

    void Describe(Fields& fields);
};

/// A world's colours, as a file in `assets/themes/`.
class WorldTheme : public BaseTheme {
public:
    Color InsideGroundColor;
    Color OutsideGroundColor;
    Color WallColor;
    Color FenceColor;
    Color InteractableColor;
    Color DecorationColor;
    Color FogColor;

    // Only in infinite mode's own themes, whose inside is the trails.
    Ref<Material> WildsMaterial;
    WeightedPool<ThemeDecoration> DecorationTemplates;
    std::vector<Ref<Object>> LandmarkTemplates;

private:
    void Describe(Fields& fields) override;
};

/// Hands the current theme's colours to the `GameColorManager`.
class WorldThemeHandler : public ThemeHandler {
public:
    void OnThemeUpdate(BaseTheme& theme) override;

private:
    void Describe(Fields& fields) override;

    ThemeProperty m_insideGroundColor{"InsideGroundColor"};
    ThemeProperty m_outsideGroundColor{"OutsideGroundColor"};
    ThemeProperty m_wallColor{"WallColor"};
    ThemeProperty m_fenceColor{"FenceColor"};
    ThemeProperty m_interactableColor{"InteractableColor"};
    ThemeProperty m_decorationColor{"DecorationColor"};
    ThemeProperty m_fogColor{"FogColor"};
};
