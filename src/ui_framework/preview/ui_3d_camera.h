#pragma once

#include "ui_framework/preview/preview_info.h"

class Camera;
class Material;
class RenderTexture;
class Sun;

inline namespace QuillLib {

/// Photographs models for the interface, one at a time, far from the world and on a layer of their own. Reached through
/// `Shortcuts::Get<UI3DCamera>()`.
class UI3DCamera : public Component {
public:
    static constexpr int INVISIBLE_LAYER = 8;
    static constexpr int VISIBLE_LAYER = 9;
    static inline const Vec3 CAMERA_WORLD_POSITION{3000};
    static inline const Vec3 OBJECT_WORLD_POSITION{3000};

    // For tools that bake pictures; the game uses none of these.
    static inline const Vec3 CAMERA_WORLD_POSITION_PREVIEW{5000};
    static inline const Vec3 OBJECT_WORLD_POSITION_PREVIEW{5000};
    struct UI3DPreviewParameters : PreviewInfo {
        Ref<Object> Target;
    };

    /// Puts a model where no camera sees it.
    static void InitObject(Object& model);
    static void SetLayerRecursively(Object& object, int layer) { object.SetLayerRecursively(layer); }

    /// `time` is the seconds for which the model has turned.
    void Render(Object& model, const Ref<RenderTexture>& target, const PreviewInfo& info, float time);
    const Ref<Material>& OutlineMaterial(bool highQuality) const {
        return highQuality ? m_outlineMaterialHighQuality : m_outlineMaterialLowQuality;
    }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Ref<Camera> m_camera;
    Ref<Sun> m_light;
    Ref<Material> m_outlineMaterialHighQuality;
    Ref<Material> m_outlineMaterialLowQuality;
};

/// For a camera that serves only while a scene is authored.
class DestroyCamera : public Component {
    void OnStart() override { Owner().Destroy(); }
};

} // namespace QuillLib
