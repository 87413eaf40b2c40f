#include "engine/canvas/text.h"

#include "engine/assets/fields.h"
#include "engine/canvas/drawing/text_strokes.h"
#include "engine/canvas/rect_transform.h"

REGISTER_COMPONENT(Text, -20000);
REGISTER_SHORTHAND("text", Text, "text");

namespace {
constexpr float kOutlineInEms = 0.1f;
/// A colour whose brightest channel is below this counts as ink.
constexpr float kDarkLimit = 0.6f;
} // namespace

void Text::Describe(Fields& fields) {
    Graphic::Describe(fields);
    fields.Optional("text", m_text);
    fields.Optional("size", m_fontSize);
    fields.Optional("minSize", m_minFontSize);
    fields.Optional("align", m_alignment);
    fields.Optional("wrap", m_wrap);
    fields.Optional("lineSpacing", m_lineSpacing);
    fields.Optional("outline", m_outline);
    fields.Optional("drop", m_drop);
    fields.Optional("outlineColor", m_outlineColor);
    fields.Operation("SetText", this, &Text::SetText);
}

void Text::SetText(std::string text) {
    if (text == m_text)
        return;
    m_text = std::move(text);
    Forget();
}

void Text::Forget() {
    m_characters.reset();
    m_laidOutFor.reset();
    m_naturalSize.reset();
    Layouts::Invalidate(Owner());
}

const std::vector<StyledChar>& Text::Characters() const {
    if (!m_characters)
        m_characters = ParseRichText(m_text, m_fontSize);
    return *m_characters;
}

Vec2 Text::ContentSize(float width) const {
    const auto measure = [this](float limit) {
        return TextLayout(Characters(), {{limit, 0}, {}, m_fontSize, m_fontSize, m_lineSpacing, m_wrap}).size;
    };
    if (!m_naturalSize)
        m_naturalSize = measure(0);
    return width <= 0 || m_naturalSize->x <= width ? *m_naturalSize : measure(width);
}

const TextLayout& Text::Layout() const {
    const Vec2 size = Rectangle().Size();
    if (m_laidOutFor != size) {
        const float minSize = m_minFontSize.value_or(m_fontSize / 2);
        m_layout = TextLayout(Characters(), {size, m_alignment.at, m_fontSize, minSize, m_lineSpacing, m_wrap});
        m_laidOutFor = size;
    }
    return m_layout;
}

void Text::PaintIn(CanvasPainter& painter, const Rect& rect, Color color) const {
    const bool dark = std::max({color.r, color.g, color.b}) < kDarkLimit;
    const TextLook look{color, m_outlineColor, m_outline.value_or(dark ? 0 : kOutlineInEms), m_drop};
    const TextLayout& layout = Layout();
    const std::size_t count = std::min<std::size_t>(layout.characters.size(), m_visibleCharacters);
    PaintText(painter, std::span(Characters()).first(count), layout, rect.min, look);
}
