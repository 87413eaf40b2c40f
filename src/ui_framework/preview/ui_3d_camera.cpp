/*
 * Renders one model at a time into a texture for the interface. Render poses the model, sets the
 * shared light and camera from the PreviewInfo, brings the model onto the visible layer for a
 * single render, and adds any outline in a second pass. Models go through InitObject first, and
 * between renders they wait on INVISIBLE_LAYER.
 */
#include "ui_framework/preview/ui_3d_camera.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "engine/render/material.h"
#include "engine/render/rendering.h"
#include "engine/render/texture.h"
#include "ui_framework/preview/preview_info.h"

// Before the widgets, which may want a picture as soon as they are created.
REGISTER_COMPONENT(UI3DCamera, -7000);
REGISTER_COMPONENT(DestroyCamera);

namespace {

constexpr float kOutlineReferenceWidth = 128;

// The pose follows from the whole time and not from the last pose, so errors do not build up.
void Pose(Object& model, const PreviewInfo& info, float time) {
    const Quat start = Math::Euler(info.m_startRotation);
    const Vec3 axis =
        info.m_rotationSpace == PreviewInfo::Space::Self ? start * info.m_rotationAxis : info.m_rotationAxis;
    const Quat turn = Math::AngleAxis(info.m_rotationSpeed * time, axis);
    const Vec3 toPivot = start * (info.m_rotateAroundPoint * model.LocalScale());
    // Shifting by toPivot minus its turned self holds the pivot still. With no start rotation,
    // unit scale, a pivot at (0, 0, 1) and half a turn about Y, the shift is (0, 0, 2).
    model.SetPositionAndRotation(UI3DCamera::OBJECT_WORLD_POSITION + (info.m_position + toPivot - turn * toPivot),
                                 turn * start);
}

} // namespace

void UI3DCamera::Describe(Fields& fields) {
    fields.Required("m_light", m_light);
}

void UI3DCamera::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
    m_camera = GetComponent<Camera>();
    Owner().SetPosition(CAMERA_WORLD_POSITION);
    m_outlineMaterialHighQuality = Material::Create("Hidden/UI_3D_Outline_High", BlendMode::Opaque, this);
    m_outlineMaterialLowQuality = Material::Create("Hidden/UI_3D_Outline_Low", BlendMode::Opaque, this);
}

void UI3DCamera::InitObject(Object& model) {
    SetLayerRecursively(model, INVISIBLE_LAYER);
    model.SetPosition(OBJECT_WORLD_POSITION);
}

void UI3DCamera::Render(Object& model, const Ref<RenderTexture>& target, const PreviewInfo& info, float time) {
    const bool outlined = info.m_outlineSize > 0;
    // The outline pass reads one texture while it writes another, so the model is first drawn into
    // a temporary one of the same size.
    const Ref<RenderTexture> picture = outlined ? RenderTexture::GetTemporary(target->Size()) : target;

    Pose(model, info, time);
    m_light->light.color = info.m_lightColor;
    m_light->light.intensity = info.m_lightIntensity;
    m_light->Owner().SetEulerAngles(info.m_lightAngle);
    m_camera->targetTexture = picture;
    m_camera->background = info.m_hasAlpha ? info.m_backgroundColor : info.m_backgroundColor.WithAlpha(1);

    const bool fog = std::exchange(Environment::Current().fog, false);
    // Other instances are parked at the same spot, so only the layer tells this one apart during
    // the render.
    SetLayerRecursively(model, VISIBLE_LAYER);
    m_camera->Render();
    SetLayerRecursively(model, INVISIBLE_LAYER);
    Environment::Current().fog = fog;

    if (outlined) {
        Material& outline = *OutlineMaterial(info.m_highQualityOutline);
        // Scaled with the width, so the outline keeps its proportion: size 2 becomes 4 texels at
        // 256 wide.
        outline.SetFloat("_OutlineSize",
                         info.m_outlineSize * static_cast<float>(target->Width()) / kOutlineReferenceWidth);
        Rendering::Blit(picture, target, outline);
        RenderTexture::ReleaseTemporary(picture);
    }
}
