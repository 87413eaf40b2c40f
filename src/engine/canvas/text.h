#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/insets.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/text/text_layout.h"

/// Rich text in the game's typeface (see `ParseRichText` for the tags). It wraps, and shrinks to fit its rectangle; an
/// axis of the rectangle that is zero sets no limit. Light text gets an ink outline and drop, and dark text none,
/// unless they are given. Shorthand: `"text": "Hello"`.
class Text : public Graphic, public Measurable {
public:
    static constexpr int kAllCharacters = std::numeric_limits<int>::max();

    const std::string& GetText() const { return m_text; }
    void SetText(std::string text);
    /// What shows of it, without tags.
    std::string PlainText() const { return StripRichText(m_text); }

    float FontSize() const { return m_fontSize; }

    /// On one line, or as many as it has breaks.
    float PreferredWidth() const { return ContentSize(0).x; }
    Vec2 ContentSize(float width) const override;

    /// Its letters and inline pictures.
    const std::vector<StyledChar>& Characters() const;
    int VisibleCharacters() const { return m_visibleCharacters; }
    /// Hides the rest without moving any.
    void SetVisibleCharacters(int count) { m_visibleCharacters = std::max(count, 0); }
    /// As it is drawn in its present rectangle.
    const TextLayout& Layout() const;

protected:
    void Describe(Fields& fields) override;

private:
    void PaintIn(CanvasPainter& painter, const Rect& rect, Color color) const override;
    void Forget();

    std::string m_text;
    float m_fontSize = 48;
    std::optional<float> m_minFontSize; ///< Half the font size unless it is given.
    Alignment m_alignment;
    bool m_wrap = true;
    float m_lineSpacing = 1;
    std::optional<float> m_outline; ///< In ems.
    float m_drop = 0.07f;           ///< How far the outline is repeated below, in ems.
    Color m_outlineColor{0.106f, 0.122f, 0.231f, 1};
    int m_visibleCharacters = kAllCharacters;

    // Worked out when first needed.
    mutable std::optional<std::vector<StyledChar>> m_characters;
    mutable TextLayout m_layout;
    mutable std::optional<Vec2> m_laidOutFor;
    mutable std::optional<Vec2> m_naturalSize;
};
