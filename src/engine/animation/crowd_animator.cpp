/*
 * Plays baked clips on one model by handing its renderer two row numbers and a mixing share.
 * OnCreate finds the model and its baked clips, OnEnable starts the first clip, and each Animate
 * moves the time and the fade on before ShowPose passes the rows over. The state is two playbacks,
 * current and previous, with the previous one's share falling from 1 to 0 during a fade.
 */
#include "engine/animation/crowd_animator.h"

#include "engine/animation/animation_system.h"
#include "engine/animation/animator_controller.h"
#include "engine/animation/baked_clips.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/render/model_renderer.h"

// Before the renderer, which then makes no joint objects.
REGISTER_COMPONENT(CrowdAnimator, -21000);

namespace {

constexpr float kGlideSeconds = 0.1f;

} // namespace

void CrowdAnimator::Describe(Fields& fields) {
    fields.Required("clips", m_clips);
}

void CrowdAnimator::OnCreate() {
    m_renderer = GetComponentInChildren<ModelRenderer>(Inactive::Include);
    if (!m_renderer || !m_renderer->GetModel())
        throw AssetError("a CrowdAnimator needs a model on or below its object");
    m_baked = &BakedClips::Get(*m_renderer->GetModel(), *m_clips);
    ShowPose();
}

void CrowdAnimator::OnEnable() {
    if (!m_baked)
        return;
    m_playSpeed = 1;
    Play(0);
    AnimationSystem<CrowdAnimator>::Add(*this);
}

int CrowdAnimator::FindClip(std::string_view name) const {
    return m_clips->FindClip(name);
}

bool CrowdAnimator::HasClip(int clip) const {
    return clip >= 0 && clip < std::ssize(m_clips->Clips());
}

float CrowdAnimator::ClipLength(int clip) const {
    return HasClip(clip) ? m_clips->Clips()[clip].length : 0;
}

bool CrowdAnimator::IsPaused() const {
    const Clip& clip = m_clips->Clips()[m_current.clip];
    return !clip.loop && m_current.seconds >= clip.length;
}

void CrowdAnimator::CrossFade(int clip, float seconds) {
    const bool fades = seconds > 0;
    // A fade into the clip that is running is ignored, but a clip held at its end can fade into
    // its own start, and without a fade any valid clip restarts.
    if (!HasClip(clip) || (fades && clip == m_current.clip && !IsPaused()))
        return;
    FadeFromHere(seconds);
    m_current = {clip};
    ShowPose();
}

void CrowdAnimator::FadeFromHere(float seconds) {
    // Only two clips can be mixed, so a fade that is cut short starts from the one that showed more.
    if (m_previousShare < 0.5f)
        m_previous = m_current;
    // Without a fade the previous clip gets no share, and a length of 1 keeps the division in
    // Animate away from zero.
    m_previousShare = seconds > 0 ? 1 : 0;
    m_fadeSeconds = seconds > 0 ? seconds : 1;
}

void CrowdAnimator::SetCurrentFrame(float frame) {
    // Advance adds to the time, so it has to start from 0. Frame 45 is 1.5 seconds, which a 1
    // second loop wraps to 0.5.
    m_current.seconds = 0;
    Advance(m_current, frame / kFramesPerSecond);
}

void CrowdAnimator::GlideToFrame(float frame) {
    FadeFromHere(kGlideSeconds);
    SetCurrentFrame(frame);
}

void CrowdAnimator::SetTint(Color tint) {
    m_renderer->SetColor(tint);
}

void CrowdAnimator::Flash() {
    static const ShaderProperty kLastDamageTime("_LastDamageTime");
    m_renderer->Values().SetFloat(kLastDamageTime, Time::Now());
}

void CrowdAnimator::Advance(Playback& playback, float seconds) const {
    const Clip& clip = m_clips->Clips()[playback.clip];
    // Negative, infinite and NaN steps leave the time as it is.
    if (seconds > 0 && std::isfinite(seconds))
        playback.seconds += seconds;
    if (playback.seconds >= clip.length)
        playback.seconds = clip.loop ? std::fmod(playback.seconds, clip.length) : clip.length;
}

void CrowdAnimator::Animate() {
    const float delta = Time::Delta();
    Advance(m_current, delta * m_playSpeed);
    if (m_previousShare > 0) {
        Advance(m_previous, delta * m_playSpeed);
        m_previousShare = std::max(0.0f, m_previousShare - delta / m_fadeSeconds);
    }
    ShowPose();
}

void CrowdAnimator::ShowPose() const {
    if (!m_baked || !m_renderer)
        return;
    const int row = m_baked->Row(m_current.clip, m_current.seconds);
    // Outside a fade both rows are the same, and the previous playback, which may be long out of
    // date, is not looked up.
    const int previousRow = m_previousShare > 0 ? m_baked->Row(m_previous.clip, m_previous.seconds) : row;
    m_renderer->SetBakedPose({m_baked, row, previousRow, m_previousShare});
}
