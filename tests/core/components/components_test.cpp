/*
 * Spawns small components from JSON and checks their visible effect: billboards, the depth
 * texture, rotation and device settings. Results are read from transforms, a captured pixel, or
 * the audio, haptics and screen services. The components act when a frame runs or a camera
 * renders, so each check follows one of these.
 */
#include "core/components/depth_texture.h"
#include "core/save/game_save_data.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/platform/haptics.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/render/rendering.h"
#include "engine/render/texture.h"
#include "support/game_test.h"

namespace {

using CoreComponentsTest = GameTest;

TEST_F(CoreComponentsTest, BillboardsTurnToTheCamera) {
    const Ref<Camera> camera = Spawn(R"({"rotation": [55, 0, 0], "Camera": {}})")->GetComponent<Camera>();
    // The flat kind copies the camera's direction, while the facing kind looks along the line from
    // the camera to itself, here the x axis. The last one sits in the camera, where that line has
    // no length, and must keep its rotation.
    const Ref<Object> flat = Spawn(R"({"position": [4, 0, 0], "BillboardUI": {}})");
    const Ref<Object> facing = Spawn(R"({"position": [4, 0, 0], "Billboard": {"m_faceCameraPosition": true}})");
    const Ref<Object> inside = Spawn(R"({"Billboard": {"m_faceCameraPosition": true}})");
    RunFrames();
    camera->targetTexture = RenderTexture::Create({8, 8});
    camera->Render();
    EXPECT_LT(Math::Angle(flat->Forward(), camera->Owner().Forward()), 0.1f);
    EXPECT_LT(Math::Angle(facing->Forward(), Math::kRight), 0.1f);
    EXPECT_EQ(inside->Rotation(), Quat());
}

TEST_F(CoreComponentsTest, ADepthTextureLetsShadersSeeWhatLiesBehindThem) {
    WriteAsset("shaders/depth_probe.glsl", R"(
#ifdef VERTEX
void main() { gl_Position = ToClip(ReadVertex().world); }
#else
uniform sampler2D _CameraDepthTexture;
void main() { o_color = vec4(vec3(texture(_CameraDepthTexture, vec2(0.5)).r), 1.0); }
#endif
)");
    WriteAsset("materials/depth_probe.json", R"({"shader": "depth_probe", "blend": "Alpha"})");
    // Makes pixel 16, 32 the middle of the picture, where both boxes lie.
    Screen::SetWindowSize({32, 64});
    const Ref<Object> camera =
        Spawn(R"({"Camera": {"orthographic": true, "nearClip": 0, "farClip": 20}, "DepthTexture": {}})");
    Spawn(R"({"position": [0, 0, 5.5], "model": "box"})");
    Spawn(R"({"position": [0, 0, 2], "model": "box", "material": "depth_probe"})");
    // The far box's near face is at 5, and 5 / 20 of the clip range gives 0.25. The blended probe
    // in front must stay out of the depth texture, or it would read its own smaller depth.
    EXPECT_NEAR(Rendering::CaptureFrame().At(16, 32).r, 0.25f, 0.01f);

    camera->GetComponent<DepthTexture>()->SetEnabled(false);
    // Without the component the shader reads 1, the far end of the range.
    EXPECT_EQ(Rendering::CaptureFrame().At(16, 32).r, 1);
}

TEST_F(CoreComponentsTest, OnlyAnUnscaledRotateTurnsDuringAPause) {
    const Ref<Object> scaled = Spawn(R"({"Rotate": {"m_speed": 90}})");
    const Ref<Object> unscaled = Spawn(R"({"Rotate": {"m_speed": 90, "m_unscaledTime": true}})");
    // One real second at 90 per second gives 90, but only for the object that ignores the time
    // scale.
    Time::SetScale(0);
    RunSeconds(1);
    EXPECT_EQ(scaled->Rotation(), Quat());
    EXPECT_NEAR(unscaled->EulerAngles().y, 90, 0.1f);
}

TEST_F(CoreComponentsTest, DeviceSettingsApplyThemselves) {
    Screen::SetWindowSize({1080, 2400});
    // Set before the spawn, so the components find both switches off when they start.
    Shortcuts::SaveData().SoundEnabled = Shortcuts::SaveData().HapticEnabled = false;
    Spawn(R"({"SettingsManager": {}, "ScreenResolutionManager": {}})");
    RunFrames();
    EXPECT_EQ(Audio::MasterVolume(), 0);
    EXPECT_FALSE(Haptics::Enabled());
    // Both sides shrink by the same 0.3: 2400 becomes 720 and 1080 becomes 324.
    EXPECT_EQ(Screen::RenderSize(), glm::ivec2(324, 720));
}

} // namespace
