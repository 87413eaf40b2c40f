#pragma once

#include "engine/animation/tween.h"
#include "ui_framework/views/ui_behaviour.h"

class Image;

/// Scales a button in from nothing and out again, on real time, so that the layout around it opens and closes the gap
/// smoothly (give that layout `honourScale`). It scales in by itself when it is first activated.
class UIVisibilityHelper : public UIBehaviour {
public:
    void Show();
    /// Deactivates the object once it has shrunk.
    void Hide();
    /// `Show` makes a button grow even if it is there already. This leaves such a button alone.
    void ShowIfAway();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    Tween m_spawnTween;
    Tween m_despawnTween;
};

/// Pulses its object's scale, evenly up and down, on game time.
class TweenScale : public Component {
public:
    float minScale = 0.5f;
    float maxScale = 1.5f;
    float speed = 1; ///< Of the factor, a second.

private:
    void Describe(Fields& fields) override;
    void OnStart() override { baseScale = Owner().LocalScale(); }
    void OnUpdate() override;

    Vec3 baseScale{1};
};

/// Gives its image a material of its own, whose "_UnscaledTime" counts the real seconds that the view has been visible.
class TranslateUIUV : public UIBehaviour {
private:
    void OnCreate() override;
    void OnStart() override;
    void VisibleUpdate() override;

    Ref<Image> m_image;
    float m_time = 0;
};
