/*
 * Eases a bar's fill towards the completion of the running level and moves a marker along with it.
 * The fill shown is itself the state that the easing starts from in the next frame, together with
 * the stored velocity.
 */
#include "ui_framework/level_map/level_progress_bar.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"

REGISTER_COMPONENT(LevelProgressBar);

namespace {
constexpr float kMarkerScaleSpeed = 10;
} // namespace

void LevelProgressBar::Describe(Fields& fields) {
    fields.Required("m_progressMask", m_progressMask);
    fields.Optional("m_smoothing", m_smoothing);
    fields.Optional("m_minBarProgress", m_minBarProgress);
    fields.Optional("m_maxBarProgress", m_maxBarProgress);
    fields.Required("m_marker", m_marker);
}

void LevelProgressBar::OnCreate() {
    // Emptied at once, so that a new level does not begin with the bar sliding back.
    Shortcuts::LevelManager().OnLevelLoad.Add(this, [this] { m_progressMask->SetFillAmount(0); });
}

void LevelProgressBar::VisibleUpdate() {
    const Ref<BaseLevel> level = Shortcuts::LevelManager().CurrentLevel();
    if (!level)
        return;
    m_progressMask->SetFillAmount(Math::SmoothDamp(m_progressMask->FillAmount(), level->GetCompletionPercent(),
                                                   m_currentVelocity, m_smoothing, Time::Delta()));
    const float fill = m_progressMask->FillAmount();

    Object& marker = m_marker->Owner();
    // The scale heads for this target by steps, so the marker grows and shrinks rather than
    // blinking.
    const Vec3 scale(fill > m_minBarProgress && fill < m_maxBarProgress ? 1.0f : 0.0f);
    marker.SetLocalScale(Math::MoveTowards(marker.LocalScale(), scale, kMarkerScaleSpeed * Time::Delta()));
    const float width = RectTransform::Of(m_progressMask->Owner()).Width();
    // The marker stops at the upper limit while the fill goes on: at a width of 400 and a fill of
    // 0.95, it stays at 400 * 0.85 = 340.
    m_marker->SetAnchoredPosition({width * std::min(fill, m_maxBarProgress), m_marker->AnchoredPosition().y});
    CheckWaveIndicators();
}
