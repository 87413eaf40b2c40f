#pragma once

#include "engine/animation/tween.h"
#include "engine/scene/component.h"

class Canvas;
class Text;

/// A pooled label in the world, such as an amount of coins, that pops in, drifts up, shrinks away and deactivates
/// itself. It stays at a fixed depth before the camera, so its size on screen is the same wherever it is.
class TextFX : public Component {
public:
    /// Starts where it stands and follows `owner`, if there is one. `layer` is its sorting order.
    void Setup(const Ref<Object>& owner, const std::string& text, int layer);
    /// Stays over a point of the world. It keeps its sorting order, and its text if that differs only in case.
    void Setup(Vec3 pos, const std::string& text, int layer);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    Canvas& GetCanvas() const;

    Ref<Text> m_text;
    float m_scrollSpeed = 1; ///< Metres a second.
    float m_delayBeforeDisappear = 1;
    float m_spawnDuration = 0.2f;
    Ease m_spawnEase = Ease::OutBack;

    Tween m_sequence;
    Ref<Object> m_followed;
    Vec3 m_anchor{0}; ///< In the space of what it follows, or else of the world.
};
