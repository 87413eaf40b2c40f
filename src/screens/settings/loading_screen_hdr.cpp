/*
 * Raises the global render quality for the loading scene, puts the earlier tier back when loading
 * finishes, and pulses the bloom on request.
 */
#include "screens/settings/loading_screen_hdr.h"

#include "app/loading_screen.h"
#include "core/shortcuts.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/render/environment.h"
#include "engine/render/render_settings.h"
#include "engine/render/rendering.h"

REGISTER_COMPONENT(LoadingScreenHDR);

void LoadingScreenHDR::StartGlowPulse(float delay) {
    constexpr float kStrength = 5;
    // The tween's lambdas hold this copy instead of the component, so they do not reach through
    // `this` while the pulse runs.
    const Ref<Bloom> bloom = m_ppVolume;
    Tween::To(
        bloom, [bloom] { return bloom->intensity; }, [bloom](float value) { bloom->intensity = value; }, kStrength,
        0.8f)
        .Punch(2, 1)
        .Delay(delay)
        .Unscaled();
}

void LoadingScreenHDR::Describe(Fields& fields) {
    fields.Required("m_ppVolume", m_ppVolume);
    fields.Operation("StartGlowPulse", this, &LoadingScreenHDR::StartGlowPulse);
}

void LoadingScreenHDR::OnCreate() {
    // Reads the old tier and sets the new one in a single step; the handler added in OnStart needs
    // that old value.
    m_originalTier = std::exchange(Rendering::Settings().qualityTier, RenderSettings::kHighestTier);
}

void LoadingScreenHDR::OnStart() {
    Shortcuts::Get<LoadingScreen>()->OnLoadingFinished.Add(
        this, [this] { Rendering::Settings().qualityTier = m_originalTier; });
}
