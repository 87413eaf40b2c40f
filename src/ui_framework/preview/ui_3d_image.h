#pragma once

#include "ui_framework/preview/preview_info.h"
#include "ui_framework/views/ui_behaviour.h"

class Image;
class RenderTexture;

inline namespace QuillLib {

/// Shows a model's template in the `Image` beside it. A dynamic one keeps an instance, and renders it in every frame
/// while it turns; a static one shows the picture that all of them share.
class UI3DImage : public UIBehaviour {
public:
    /// The still of a template under one of its keys, rendered at its first use. Empty when it has no such key.
    static Ref<Texture> BakedTexture(const Ref<Object>& previewObject, const std::string& previewInfoKey);

    /// The template has a `UI3DImagePreviewObject` with that key. An empty one shows nothing new.
    void ChangePreviewObject(const Ref<Object>& previewObject, std::string previewInfoKey);
    /// Asks for one render in the next visible frame.
    void SetDirty() { m_isDirty = true; }
    void Render();

    Ref<Image> RawImage() const;
    const Ref<Object>& InstancedObject() const { return m_instancedObject; }
    const Ref<RenderTexture>& InstancedRenderTexture() const { return m_instancedRenderTexture; }

protected:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnDestroy() override;
    void OnHidden() override;
    void VisibleUpdate() override;

private:
    void RefreshSetup();
    void ReleaseTexture();

    Ref<Object> m_imagePreviewObject;
    std::string m_previewInfoKey = "default";
    Vec2 m_overrideDynamicTextureSize{0}; ///< Zero takes the size of the preview.
    bool m_isStatic = false;

    Ref<Object> m_instancedObject;
    Ref<RenderTexture> m_instancedRenderTexture;
    const PreviewInfo* m_previewInfo = nullptr; ///< The instance's.
    float m_time = 0;
    bool m_isDirty = false;
    bool m_isSetUp = false;
};

} // namespace QuillLib
