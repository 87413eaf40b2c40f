#include "engine/canvas/image.h"
#include "engine/render/environment.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "ui_framework/kit/kit_test.h"
#include "ui_framework/preview/ui_3d_camera.h"
#include "ui_framework/preview/ui_3d_image.h"
#include "ui_framework/views/ui_view.h"

namespace {

class Preview : public KitTest {
protected:
    Preview() {
        WriteAsset("templates/crate.json", R"({"model": "box", "UI3DImagePreviewObject": {"m_previewInfos": {
            "still": {"m_position": [0, 0, 8], "m_outlineSize": 2}, "turning": {"m_rotationSpeed": 45}}}})");
        m_camera = Place("ui/preview_camera")->GetComponent<UI3DCamera>();
        m_view = Spawn(R"({"template": "ui/view", "with": {"nameless": true, "startsHidden": false}})")
                     ->GetComponent<UIView>();
    }

    Ref<UI3DImage> Add(std::string_view key, std::string_view more = "") {
        const auto json = fmt::format(R"({{"size": 200, "sprite": "texture", "UI3DImage": {{
            "m_imagePreviewObject": "@crate", "m_previewInfoKey": "{}" {}}}}})",
                                      key, more);
        const Ref<UI3DImage> image = Spawn(json, m_view->Owner())->GetComponent<UI3DImage>();
        RunFrames();
        return image;
    }

    Ref<UI3DCamera> m_camera;
    Ref<UIView> m_view;
};

TEST_F(Preview, AStillModelIsRenderedOnlyWhenSomethingChanged) {
    Environment::Current().fog = true;
    const Ref<UI3DImage> image = Add("still", R"(, "m_overrideDynamicTextureSize": 256)");
    EXPECT_EQ(image->InstancedRenderTexture()->Size(), glm::ivec2(256));
    EXPECT_EQ(m_camera->OutlineMaterial(false)->GetFloat("_OutlineSize"), 4);
    EXPECT_TRUE(Environment::Current().fog);

    // A render puts the model back in its place.
    const auto renders = [&] {
        image->InstancedObject()->SetPosition(Vec3(0));
        RunFrames(2);
        return image->InstancedObject()->Position() != Vec3(0);
    };
    EXPECT_FALSE(renders());
    image->SetDirty();
    EXPECT_TRUE(renders());
    m_view->Hide(true);
    EXPECT_FALSE(image->InstancedRenderTexture());
    m_view->Show(true);
    EXPECT_TRUE(renders());
}

TEST_F(Preview, AModelTurnsOutOfSightAndGoesWithItsWidget) {
    const Ref<UI3DImage> image = Add("turning");
    RunSeconds(2);
    const Ref<Object> model = image->InstancedObject();
    EXPECT_NEAR(model->EulerAngles().y, 90, 1);
    EXPECT_EQ(model->Layer(), UI3DCamera::INVISIBLE_LAYER);
    image->Owner().Destroy();
    RunFrames(2);
    EXPECT_FALSE(model);
}

TEST_F(Preview, StaticWidgetsShareOneBakedPicture) {
    const Ref<Texture> first = Add("still", R"(, "m_isStatic": true)")->RawImage()->GetSprite().texture;
    EXPECT_EQ(Add("still", R"(, "m_isStatic": true)")->RawImage()->GetSprite().texture, first);
    const std::vector<std::uint8_t> pixels = dynamic_cast<RenderTexture&>(*first).ReadPixels();
    EXPECT_EQ(pixels[(64 * 128 + 64) * 4 + 3], 255);
    EXPECT_EQ(pixels[3], 0);
}

TEST_F(Preview, AnUnknownKeyIsReportedAndNothingIsRendered) {
    EXPECT_FALSE(Add("shop")->InstancedRenderTexture());
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Failed to find preview info with key: shop"));
}

} // namespace
