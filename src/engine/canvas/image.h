#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/sprite.h"

/// The way in which an image appears as its fill amount grows. A box keeps its round ends as it does.
enum class Fill { FromLeft, FromRight, FromBottom, FromTop, Clockwise, Anticlockwise };

/// Draws a sprite. Shorthand: `"sprite": "button:go"`.
class Image : public Graphic {
public:
    const Sprite& GetSprite() const { return m_sprite; }
    void SetSprite(Sprite sprite) { m_sprite = std::move(sprite); }
    /// Keeps the other settings of a sprite that is a texture already.
    void SetTexture(const Ref<Texture> texture);

    float FillAmount() const { return m_fillAmount; }
    void SetFillAmount(float amount) { m_fillAmount = amount > 0 ? std::min(amount, 1.0f) : 0; }
    Fill GetFill() const { return m_fill; }

protected:
    void Describe(Fields& fields) override;

private:
    bool IsSolid() const override;
    void PaintIn(CanvasPainter& painter, const Rect& rect, Color color) const override;
    Rect FilledPart(const Rect& rect) const;

    Sprite m_sprite;
    Fill m_fill = Fill::FromLeft;
    float m_fillAmount = 1;
    float m_fillStart = 0; ///< Where a radial fill begins, in degrees clockwise from the top.
};
