#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

#include <map>

class Texture;

inline namespace QuillLib {

/// How a model is framed, lit, turned and outlined for one use. The camera looks along +Z from the origin.
struct PreviewInfo {
    enum class Space { World, Self };

    Vec3 m_position{0, 0, 2};
    Vec3 m_startRotation{0};
    Vec3 m_rotationAxis{0, 1, 0};
    float m_rotationSpeed = 0; ///< Degrees a second; at 0 the picture is rendered only when something changes.
    Space m_rotationSpace = Space::World;
    Vec3 m_rotateAroundPoint{0}; ///< In the model's own space.
    Vec3 m_lightAngle{90, 0, 0};
    Color m_lightColor = Color::White();
    float m_lightIntensity = 1;
    Vec2 m_textureSize{128, 128};
    Color m_backgroundColor{0, 0, 0, 0};
    bool m_hasAlpha = true;
    bool m_hasStencil = false;   ///< Changes nothing: render textures have one format.
    std::string m_animationName; ///< The pose of a baked picture.
    float m_animationNormalizedTime = 0;
    float m_outlineSize = 0; ///< Texels of a texture 128 wide.
    bool m_highQualityOutline = false;
    Ref<Texture> m_bakedTexture; ///< For static widgets. Unless it is authored, it is rendered at its first use.

    void Describe(Fields& fields);
};

using StringPreviewInfoDictionary = std::map<std::string, PreviewInfo>;

/// Makes a template fit for a `UI3DImage`, by giving it a `PreviewInfo` for each use.
class UI3DImagePreviewObject : public Component {
public:
    StringPreviewInfoDictionary& PreviewInfos() { return m_previewInfos; }

private:
    void Describe(Fields& fields) override;

    StringPreviewInfoDictionary m_previewInfos;
};

} // namespace QuillLib
