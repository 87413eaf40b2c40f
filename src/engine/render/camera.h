#pragma once

#include "engine/math/color.h"
#include "engine/physics/layers.h"
#include "engine/scene/component.h"

#include <optional>

class RenderTexture;
class Texture;

/// Looks along its object's +Z. While enabled it draws every frame, to the screen or to its target texture.
///
/// A screen point is in pixels from the bottom left and a viewport point runs from 0 to 1; the z of both is the
/// distance in front of the camera, negative behind it.
class Camera : public Component {
public:
    /// The enabled camera tagged "MainCamera", or else the first that draws to the screen. May be empty.
    static Ref<Camera> Main();
    /// Those that are enabled.
    static std::vector<Ref<Camera>> All();

    /// Raised each time a camera is about to draw, for what has to face it.
    static Event<const Camera&>& OnBeforeDraw();

    /// Of its target, or of the screen.
    glm::ivec2 PixelSize() const;
    float Aspect() const;
    /// The height in metres of what it sees at that distance.
    float ViewHeightAt(float distance) const;
    Mat4 ViewMatrix() const;
    Mat4 ProjectionMatrix() const;

    Vec3 WorldToViewportPoint(Vec3 world) const;
    Vec3 WorldToScreenPoint(Vec3 world) const;
    Vec3 ViewportToWorldPoint(Vec3 viewport) const;
    Vec3 ScreenToWorldPoint(Vec3 screen) const;
    /// Rays start on the near plane.
    Ray ViewportPointToRay(Vec2 viewport) const;
    Ray ScreenPointToRay(Vec2 screen) const;

    /// Draws the scene as it is now into the target texture, also while disabled. The driver gets the work only when
    /// something is really shown, so this is cheap in a run that never draws.
    void Render();

    float fieldOfView = 60; ///< Vertical, in degrees.
    bool orthographic = false;
    float orthographicSize = 5; ///< Half the height.
    float nearClip = 0.3f;
    float farClip = 200;
    LayerMask cullingMask = LayerMask::All();
    float depth = 0; ///< Cameras draw from the lowest to the highest.
    /// False keeps what earlier cameras drew on the screen.
    bool clearsColor = true;
    /// When empty, the environment's sky or else the colour of its fog.
    std::optional<Color> background;
    Ref<RenderTexture> targetTexture;
    /// When set, it receives the depth of the opaque things, and what is drawn after them reads it as
    /// "_CameraDepthTexture". Its own size and pixels do not matter.
    Ref<Texture> depthTexture;

private:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
};
