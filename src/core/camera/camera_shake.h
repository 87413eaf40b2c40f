#pragma once

#include "engine/assets/asset.h"
#include "engine/math/noise.h"
#include "engine/scene/component.h"

inline namespace QuillLib {

/// How one kind of impact shakes the camera, as a file in `assets/shakes/`.
class CameraShakeProfile : public Asset {
public:
    static constexpr std::string_view kFolder = "shakes";

    float TraumaDecreaseSpeed = 1; ///< Per scaled second.
    float TraumaPower = 2;
    float Frequency = 0.3f;
    float MaxPitch = 1; ///< The three angles are degrees at full trauma.
    float MaxYaw = 1;
    float MaxRoll = 1;
    float MaxTrauma = 1;

    /// Shakes the scene's camera.
    void AddTrauma(float trauma);

private:
    void Describe(Fields& fields) override;
};

struct CameraShakeProfileData {
    FractalNoise Noise;
    float Trauma = 0;
};

/// Turns the trauma that impacts add into a rotation, which the camera manager puts on top of the camera's pose.
class CameraShake : public Component {
public:
    /// In the order of first use.
    std::vector<std::pair<Ref<CameraShakeProfile>, CameraShakeProfileData>> CameraShakeProfiles;

    Quat ShakeRotation() const { return m_shakeRotation; }
    /// A negative amount calms the camera.
    void AddTrauma(const Ref<CameraShakeProfile>& profile, float trauma);

private:
    void OnStart() override;
    void OnLateUpdate() override;

    Quat m_shakeRotation;
};

} // namespace QuillLib
