/*
 * Turns impacts into one shake rotation per frame. A profile passes its trauma to the scene's
 * CameraShake, which keeps a running amount and a noise source for each profile; every late update
 * then sums up their rotations and lets the trauma fade in a straight line.
 */
#include "core/camera/camera_shake.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/math/random.h"

REGISTER_ASSET(CameraShakeProfile);
REGISTER_COMPONENT(CameraShake);

namespace {

constexpr int kSeedCount = 10'000;
constexpr float kNoiseUnitsPerSecond = 100;
constexpr float kAxisSpacing = 100; ///< Far enough apart in the noise for the axes to move independently.

} // namespace

void CameraShakeProfile::AddTrauma(float trauma) {
    QuillLibCoreShortcuts::Get<CameraShake>()->AddTrauma(this, trauma);
}

void CameraShakeProfile::Describe(Fields& fields) {
    fields.Optional("TraumaDecreaseSpeed", TraumaDecreaseSpeed);
    fields.Optional("TraumaPower", TraumaPower);
    fields.Optional("Frequency", Frequency);
    fields.Optional("MaxPitch", MaxPitch);
    fields.Optional("MaxYaw", MaxYaw);
    fields.Optional("MaxRoll", MaxRoll);
    fields.Optional("MaxTrauma", MaxTrauma);
}

void CameraShake::AddTrauma(const Ref<CameraShakeProfile>& profile, float trauma) {
    auto state = std::ranges::find_if(CameraShakeProfiles, [&](const auto& entry) { return entry.first == profile; });
    if (state == CameraShakeProfiles.end()) {
        // The frequency is read only here, on the first use of a profile, so a later change to it
        // does not reach this noise.
        const FractalNoise noise{.seed = Random::Range(0, kSeedCount), .frequency = profile->Frequency};
        state = CameraShakeProfiles.insert(state, {profile, {noise}});
    }
    // The sum is clamped, not the amount added, so repeated hits cannot pass MaxTrauma and calming
    // cannot go below zero.
    state->second.Trauma = Math::Clamp(state->second.Trauma + trauma, 0, profile->MaxTrauma);
}

void CameraShake::OnStart() {
    QuillLibCoreShortcuts::InitSingleton(this);
}

void CameraShake::OnLateUpdate() {
    // Built afresh each frame, or the shakes would pile up and leave the camera turned.
    m_shakeRotation = Quat();
    for (auto& [profile, state] : CameraShakeProfiles) {
        // The power makes small trauma gentle: with a power of 2, a trauma of 0.5 gives a quarter
        // of the full angle.
        Vec3 angles =
            Vec3(profile->MaxPitch, profile->MaxYaw, profile->MaxRoll) * std::pow(state.Trauma, profile->TraumaPower);
        for (int axis = 0; axis < 3; ++axis)
            angles[axis] *=
                state.Noise.Sample(static_cast<float>(axis) * kAxisSpacing, Time::Now() * kNoiseUnitsPerSecond);
        m_shakeRotation *= Math::Euler(angles);
        // Stops at zero, because a negative base with a fractional power would give NaN.
        state.Trauma = std::max(state.Trauma - Time::Delta() * profile->TraumaDecreaseSpeed, 0.0f);
    }
}
