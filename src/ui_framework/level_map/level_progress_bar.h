#pragma once

#include "ui_framework/views/ui_behaviour.h"

class Image;
class RectTransform;

inline namespace QuillLib {

/// A bar that follows the running level's completion, with a marker that rides on its fill.
class LevelProgressBar : public UIBehaviour {
protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void VisibleUpdate() override;
    /// Called in every visible frame of a level, once the bar has moved.
    virtual void CheckWaveIndicators() {}

    Ref<Image> m_progressMask;
    float m_smoothing = 0.1f; ///< Scaled seconds.
    /// The marker shows between these two fills.
    float m_minBarProgress = 0.16f;
    float m_maxBarProgress = 0.85f;
    Ref<RectTransform> m_marker; ///< Anchored to the bar's left end.
    float m_currentVelocity = 0;
};

} // namespace QuillLib
