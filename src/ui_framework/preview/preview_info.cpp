/*
 * Ties the preview settings of a model to their authored names. Each field of a PreviewInfo is
 * optional, so an entry need give only what differs from the declared defaults, but the
 * component's table itself is required.
 */
#include "ui_framework/preview/preview_info.h"

#include "engine/assets/fields.h"
#include "engine/render/texture.h"

REGISTER_COMPONENT(UI3DImagePreviewObject);

void PreviewInfo::Describe(Fields& fields) {
    fields.Optional("m_position", m_position);
    fields.Optional("m_startRotation", m_startRotation);
    fields.Optional("m_rotationAxis", m_rotationAxis);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
    fields.Optional("m_rotationSpace", m_rotationSpace);
    fields.Optional("m_rotateAroundPoint", m_rotateAroundPoint);
    fields.Optional("m_lightAngle", m_lightAngle);
    fields.Optional("m_lightColor", m_lightColor);
    fields.Optional("m_lightIntensity", m_lightIntensity);
    fields.Optional("m_textureSize", m_textureSize);
    fields.Optional("m_backgroundColor", m_backgroundColor);
    fields.Optional("m_hasAlpha", m_hasAlpha);
    fields.Optional("m_hasStencil", m_hasStencil);
    fields.Optional("m_animationName", m_animationName);
    // Counts only together with m_animationName: a baked picture without a name keeps the pose in
    // which the instance starts.
    fields.Optional("m_animationNormalizedTime", m_animationNormalizedTime);
    fields.Optional("m_outlineSize", m_outlineSize);
    fields.Optional("m_highQualityOutline", m_highQualityOutline);
    // An authored picture is used as it is, and BakedTexture renders nothing for it.
    fields.Optional("m_bakedTexture", m_bakedTexture);
}

void UI3DImagePreviewObject::Describe(Fields& fields) {
    fields.Required("m_previewInfos", m_previewInfos);
}
