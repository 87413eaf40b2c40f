/*
 * Places every character of a text in its box. The breaker measures all advances once in ems, and
 * the layout then tries font sizes by breaking the text again for each, until it has the largest
 * that fits. A last pass breaks at the chosen size and turns ems into box units while it sets the
 * pens from the top line down.
 */
#include "engine/canvas/text/text_layout.h"

#include "engine/canvas/text/font.h"

#include <algorithm>
#include <limits>

namespace {

constexpr float kLineHeight = 1.15f;
constexpr float kPictureAdvance = TextLayout::kPictureSize + 0.1f;
constexpr float kBoldAdvance = 0.03f;
/// The part of a line's height that is only air above the capitals and may stand outside the box.
constexpr float kAirInEms = 0.2f;
constexpr float kTolerance = 0.01f;
// Each step halves the range: between 20 and 48, seven steps come within about 0.22 of the limit.
constexpr int kShrinkSteps = 7;

bool IsUnbreakableSpace(char32_t code) {
    return code == 0xa0 || code == 0x202f;
}

/// French sets these off with a space, and no line may begin with one.
bool ClingsToPreviousWord(char32_t code) {
    return code == '!' || code == '?' || code == ':' || code == ';' || code == '%' || code == U'»';
}

bool IsDigit(char32_t code) {
    return code >= '0' && code <= '9';
}

struct Line {
    size_t begin = 0, end = 0;
    float width = 0;
    float scale = 0; ///< Of its largest character.
};

/// Breaks a text into lines. Everything here is in ems of the font size, so one measuring serves every size tried.
class LineBreaker {
public:
    // Writes the advances into the caller's vector, which must outlive the breaker and stay in ems
    // until the last Break.
    LineBreaker(std::span<const StyledChar> text, std::vector<TextLayout::Placed>& placed, float lineSpacing)
        : m_text(text), m_placed(placed), m_lineSpacing(lineSpacing) {
        m_placed.resize(text.size());
        for (size_t i = 0; i < text.size(); ++i) {
            const char32_t code = IsUnbreakableSpace(text[i].code) ? ' ' : text[i].code;
            // Codes up to 0xff become pictures only through a sprite tag, even if there is an icon
            // for them.
            const bool isPicture =
                text[i].sprite >= 0 || (code > 0xff && !Font::HasLetter(code) && Font::HasIcon(code));
            float advance = isPicture ? kPictureAdvance : code == '\n' ? 0 : Font::Advance(code);
            // The last character has no neighbour to be kerned or spaced against.
            if (!isPicture && i + 1 < text.size())
                advance += Font::Kerning(code, text[i + 1].code) + (text[i].bold ? kBoldAdvance : 0);
            m_placed[i].advance = advance * text[i].scale;
            m_placed[i].isPicture = isPicture;
        }
    }

    /// Returns the size of the block. A word longer than the limit sticks out unless `splitWords` is set.
    glm::vec2 Break(float limit, bool splitWords) {
        m_lines.clear();
        size_t begin = 0, lastBreak = 0;
        float width = 0;
        for (size_t i = 0; i < m_text.size(); ++i) {
            if (m_text[i].code == '\n') {
                // The newline belongs to the line that it ends, so that it too gets a place.
                AddLine(begin, i + 1);
                begin = i + 1;
                width = 0;
                continue;
            }
            if (MayBreakBefore(i))
                lastBreak = i;
            width += m_placed[i].advance;
            // A space may pass the limit because AddLine leaves it out of the width. The first
            // character of a line always stays, or the loop would add empty lines.
            if (width <= limit || m_text[i].code == ' ' || i == begin || (lastBreak <= begin && !splitWords))
                continue;
            // With advances of 1 and a limit of 3, "ab cd" overflows at the c. The break before it
            // ends the first line at index 3 with a width of 2, and the c starts the next with a
            // width of 1.
            const size_t end = lastBreak > begin ? lastBreak : i;
            AddLine(begin, end);
            begin = end;
            width = Width(begin, i + 1);
        }
        AddLine(begin, m_text.size());

        // There is one gap fewer than there are lines. At normal spacing the gap is 0.15, so two
        // lines of scale 1 are 2.15 high.
        glm::vec2 size(0, -Gap());
        for (const Line& line : m_lines)
            size = {std::max(size.x, line.width), size.y + line.scale + Gap()};
        return size;
    }

    const std::vector<Line>& Lines() const { return m_lines; }
    float Gap() const { return kLineHeight * m_lineSpacing - 1; }

private:
    bool MayBreakBefore(size_t i) const {
        if (i == 0 || m_text[i].code == ' ' || ClingsToPreviousWord(m_text[i].code))
            return false;
        if (m_text[i - 1].code == ' ')
            return !EndsWithNumber(i - 1) && !IsLastNumber(i);
        // A hyphen inside a word allows a break after it, but one that follows a space, as in
        // "-5", stays with what comes next.
        return m_text[i - 1].code == '-' && i > 1 && m_text[i - 2].code != ' ';
    }

    /// A number stays with what it counts: "10 coins".
    bool EndsWithNumber(size_t end) const {
        size_t begin = end;
        while (begin > 0 && IsDigit(m_text[begin - 1].code))
            --begin;
        // The digits must be a whole word: a line may break after "level2" but not after "2".
        return begin < end && (begin == 0 || m_text[begin - 1].code == ' ' || m_text[begin - 1].code == '\n');
    }

    /// At the end of a text it belongs to the word before: "world 6".
    bool IsLastNumber(size_t begin) const {
        size_t end = begin;
        while (end < m_text.size() && IsDigit(m_text[end].code))
            ++end;
        return end > begin && end == m_text.size();
    }

    float Width(size_t begin, size_t end) const {
        float width = 0;
        for (size_t i = begin; i < end; ++i)
            width += m_placed[i].advance;
        return width;
    }

    // Trailing spaces stay in the range, so that each character is placed, but do not count in the
    // width, which would push aligned text off its edge.
    void AddLine(size_t begin, size_t end) {
        size_t inked = end;
        while (inked > begin && (m_text[inked - 1].code == ' ' || m_text[inked - 1].code == '\n'))
            --inked;
        // A line without characters gets the scale 1 and so keeps its height.
        Line line{begin, end, Width(begin, inked), begin == end ? 1.f : 0.f};
        for (size_t i = begin; i < end; ++i)
            line.scale = std::max(line.scale, m_text[i].scale);
        m_lines.push_back(line);
    }

    std::span<const StyledChar> m_text;
    std::vector<TextLayout::Placed>& m_placed;
    float m_lineSpacing;
    std::vector<Line> m_lines;
};

float WrapLimit(const TextBox& box, float fontSize) {
    return box.wrap && box.size.x > 0 ? (box.size.x + kTolerance) / fontSize : std::numeric_limits<float>::max();
}

// Tries sizes with words unsplit, so a word that is too long shrinks the text first. The smallest
// size is returned untested when nothing larger fits. The breaker is left with the lines of the
// last size tried, not of the one returned.
float LargestSizeThatFits(LineBreaker& breaker, const TextBox& box) {
    const auto fits = [&](float fontSize) {
        const glm::vec2 size = (breaker.Break(WrapLimit(box, fontSize), false) - glm::vec2(0, kAirInEms)) * fontSize;
        return (box.size.x <= 0 || size.x <= box.size.x + kTolerance) && (box.size.y <= 0 || size.y <= box.size.y);
    };
    if (box.minFontSize >= box.fontSize || fits(box.fontSize))
        return box.fontSize;
    float small = box.minFontSize, large = box.fontSize;
    for (int step = 0; step < kShrinkSteps; ++step) {
        const float middle = (small + large) / 2;
        (fits(middle) ? small : large) = middle;
    }
    return small;
}

} // namespace

TextLayout::TextLayout(std::span<const StyledChar> text, const TextBox& box) {
    if (text.empty() || !(box.fontSize > 0))
        return;
    LineBreaker breaker(text, characters, box.lineSpacing);
    fontSize = LargestSizeThatFits(breaker, box);
    // Breaks anew at the final size, and only now may a word be split.
    size = breaker.Break(WrapLimit(box, fontSize), true) * fontSize;
    lineCount = int(breaker.Lines().size());

    // The top edge of the block: one 40 high in a box of 100, centred, starts at 30 + 40 = 70.
    float top = (box.size.y - size.y) * box.alignment.y + size.y;
    for (const Line& line : breaker.Lines()) {
        // Capitals sit in the middle of their line, so that a label looks centred on its button.
        const float height = line.scale * fontSize;
        // With capitals 0.7 em high the baseline lies 0.85 em below the top, leaving 0.15 em above
        // and below them.
        glm::vec2 pen((box.size.x - line.width * fontSize) * box.alignment.x,
                      top - height * (1 + Font::CapHeight()) / 2);
        for (size_t i = line.begin; i < line.end; ++i) {
            Placed& placed = characters[i];
            placed.pen = pen;
            placed.em = text[i].scale * fontSize;
            // The advance already holds the character's own scale, so only the font size is
            // missing.
            placed.advance *= fontSize;
            pen.x += placed.advance;
        }
        top -= height + breaker.Gap() * fontSize;
    }
}
