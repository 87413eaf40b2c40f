#pragma once

#include "engine/math/color.h"
#include "engine/physics/layers.h"
#include "engine/scene/component.h"

class Material;

/// The air of the scene: its linear fog, the light that reaches the shade, and what lies behind everything.
struct Environment {
    /// The one in use. Change it freely.
    static Environment& Current();
    void Describe(Fields& fields);

    bool fog = false;
    Color fogColor{0.169f, 0.2f, 0.361f};
    float fogStart = 30; ///< Metres in front of the camera.
    float fogEnd = 100;
    Color ambientSky{0.6f, 0.62f, 0.82f};     ///< On faces that look up.
    Color ambientGround{0.58f, 0.55f, 0.64f}; ///< On faces that look down.
    Ref<Material> sky;                        ///< Drawn over the whole screen first; see `shaders/sky.glsl`.
};

/// Makes its authored environment the current one when it is created.
class EnvironmentSettings : public Component {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Environment m_environment;
};

/// Parallel light along its object's +Z. A camera uses one sun: of those whose mask holds all the layers it sees, the
/// one with the fewest layers, and the latest of equals. Without one it gets a sun like a new one at `kDefaultAngles`.
class Sun : public Component {
public:
    static inline const Vec3 kDefaultAngles{52, 58, 0};

    struct Light {
        Color color{1, 0.9f, 0.42f};
        float intensity = 1; ///< At 1, a face in full sun shows about its own colour.
        bool shadows = true;
        float shadowDistance = 60; ///< Metres in front of the camera.
    };

    Light light;
    LayerMask cullingMask = LayerMask::All();

private:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
};

/// While one is enabled, the brightest parts of the cameras' picture glow. Overlay canvases do not.
class Bloom : public Component {
public:
    float intensity = 0.6f;
    float threshold = 0.9f; ///< The brightness, from 0 to 1, at which a pixel begins to glow.

private:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
};
