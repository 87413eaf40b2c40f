/*
 * Shows a model as a picture in the interface, in one of two ways. A dynamic widget owns an
 * instance and borrows a render texture, and VisibleUpdate renders when the widget is dirty or the
 * model turns. A static widget has no instance and shows a picture that BakedTexture renders once
 * and keeps in the template's own PreviewInfo. RefreshSetup starts either way afresh, and both
 * draw through the one UI3DCamera.
 */
#include "ui_framework/preview/ui_3d_image.h"

#include "core/shortcuts.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/render/texture.h"
#include "ui_framework/preview/ui_3d_camera.h"

REGISTER_COMPONENT(UI3DImage);

namespace {

// The pointer leads into the model's own component, so it is valid only as long as that model is.
PreviewInfo* FindInfo(const Object& model, const std::string& key) {
    if (const auto preview = model.GetComponent<UI3DImagePreviewObject>();
        preview && preview->PreviewInfos().contains(key))
        return &preview->PreviewInfos().at(key);
    Log::Error("Failed to find preview info with key: {}", key);
    return nullptr;
}

/// Posed already, since it may be photographed before the frame's animation.
Ref<Object> InstantiateModel(const Ref<Object>& model) {
    const Ref<Object> instance = Instantiate(model, UI3DCamera::OBJECT_WORLD_POSITION);
    instance->KeepAcrossScenes();
    UI3DCamera::InitObject(*instance);
    for (const Ref<Animator>& animator : instance->GetComponentsInChildren<Animator>())
        animator->Update(0);
    return instance;
}

Ref<Texture> Bake(const Ref<Object>& model, const PreviewInfo& info) {
    const Ref<Object> instance = InstantiateModel(model);
    if (const auto animator = instance->GetComponentInChildren<Animator>(); animator && !info.m_animationName.empty()) {
        animator->Play(info.m_animationName, Animator::kAnyLayer, info.m_animationNormalizedTime);
        // A step of zero, so that the chosen pose is in place for the picture.
        animator->Update(0);
    }
    const Ref<RenderTexture> picture = RenderTexture::Create(info.m_textureSize, model.Get());
    // Time 0 gives the start rotation, whatever the rotation speed.
    QuillLibCoreShortcuts::Get<UI3DCamera>()->Render(*instance, picture, info, 0);
    instance->Destroy();
    return picture;
}

} // namespace

Ref<Texture> UI3DImage::BakedTexture(const Ref<Object>& previewObject, const std::string& previewInfoKey) {
    PreviewInfo* info = FindInfo(*previewObject, previewInfoKey);
    // The picture is stored in the template, so later callers with the same key share it, and an
    // authored one is left in place.
    if (info && !info->m_bakedTexture)
        info->m_bakedTexture = Bake(previewObject, *info);
    return info ? info->m_bakedTexture : nullptr;
}

void UI3DImage::Describe(Fields& fields) {
    fields.Optional("m_imagePreviewObject", m_imagePreviewObject);
    fields.Optional("m_previewInfoKey", m_previewInfoKey);
    fields.Optional("m_overrideDynamicTextureSize", m_overrideDynamicTextureSize);
    fields.Optional("m_isStatic", m_isStatic);
}

void UI3DImage::OnStart() {
    // A screen may already have chosen a model, and dressed its instance.
    if (!m_isSetUp)
        RefreshSetup();
}

void UI3DImage::OnDestroy() {
    if (m_instancedObject)
        m_instancedObject->Destroy();
    ReleaseTexture();
}

void UI3DImage::OnHidden() {
    // Only the texture goes back. The instance and m_time stay, so the model goes on from the same
    // angle when it is shown again.
    ReleaseTexture();
}

Ref<Image> UI3DImage::RawImage() const {
    return GetComponent<Image>();
}

void UI3DImage::ChangePreviewObject(const Ref<Object>& previewObject, std::string previewInfoKey) {
    m_imagePreviewObject = previewObject;
    m_previewInfoKey = std::move(previewInfoKey);
    RefreshSetup();
}

void UI3DImage::RefreshSetup() {
    m_isSetUp = true;
    // Cleared before the old instance goes, because it points into that instance.
    m_previewInfo = nullptr;
    m_time = 0;
    m_isDirty = true;
    if (const Ref<Object> old = std::exchange(m_instancedObject, nullptr))
        old->Destroy();
    if (!m_imagePreviewObject)
        return;

    if (!m_isStatic) {
        m_instancedObject = InstantiateModel(m_imagePreviewObject);
        // With an unknown key the instance exists but has no preview, and Render leaves it
        // undrawn.
        m_previewInfo = FindInfo(*m_instancedObject, m_previewInfoKey);
    } else if (const Ref<Texture> picture = BakedTexture(m_imagePreviewObject, m_previewInfoKey)) {
        RawImage()->SetTexture(picture);
    }
}

void UI3DImage::VisibleUpdate() {
    if (m_instancedObject && m_previewInfo && (m_isDirty || m_previewInfo->m_rotationSpeed != 0))
        Render();
}

void UI3DImage::Render() {
    if (m_isStatic)
        return Log::Warning("Can't render static UI 3D Image");
    if (!m_instancedObject || !m_previewInfo)
        return;
    // Borrowed at the first render, and again at the first one after ReleaseTexture.
    if (!m_instancedRenderTexture) {
        const bool overridden = m_overrideDynamicTextureSize != Vec2(0);
        m_instancedRenderTexture =
            RenderTexture::GetTemporary(overridden ? m_overrideDynamicTextureSize : m_previewInfo->m_textureSize);
        RawImage()->SetTexture(m_instancedRenderTexture);
    }
    QuillLibCoreShortcuts::Get<UI3DCamera>()->Render(*m_instancedObject, m_instancedRenderTexture, *m_previewInfo,
                                                     m_time);
    m_isDirty = false;
    // Advanced after the render, so the first picture shows the start rotation. Unscaled time
    // keeps the model turning while the game is slowed or paused.
    m_time += Time::UnscaledDelta();
}

void UI3DImage::ReleaseTexture() {
    // A texture borrowed later does not hold this picture, so it needs a render even when the
    // model stands still.
    m_isDirty = true;
    // A static widget never borrows a texture, so its baked picture stays in the Image.
    if (const Ref<RenderTexture> texture = std::exchange(m_instancedRenderTexture, nullptr)) {
        RenderTexture::ReleaseTemporary(texture);
        // Somebody else will draw into it.
        RawImage()->SetTexture(nullptr);
    }
}
