/*
 * Turns marked-up UTF-8 into styled characters or into plain text. One reader serves both: it
 * takes a tag or a character off the front, updates its style and hands the visitor each styled
 * character with the bytes it stands for. Parsing keeps the former and stripping the latter.
 */
#include "engine/canvas/text/rich_text.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <utility>

namespace {

constexpr char32_t kReplacement = 0xfffd;
constexpr float kLargestScale = 20;

/// Characters that only choose between the forms of their neighbours.
bool IsInvisible(char32_t code) {
    return code == '\r' || code == 0x200b || code == 0x200d || code == 0xfe0e || code == 0xfe0f;
}

/// Walks a text, keeping the stack of each open tag, and hands out every character with its style and its bytes.
class MarkupReader {
public:
    explicit MarkupReader(float fontSize) : m_fontSize(fontSize) {}

    template <class Visitor>
    void Read(std::string_view text, Visitor visit) {
        while (!text.empty()) {
            const size_t end = text.front() == '<' ? text.find('>') : std::string_view::npos;
            // The tag stays empty without a '<' in front or a '>' after it. An empty tag matches
            // nothing below, so the character is read as text.
            const std::string_view tag = end == std::string_view::npos ? "" : text.substr(1, end - 1);
            if (const auto sprite = SpriteIndex(tag)) {
                visit(Styled(0, *sprite), "");
            } else if (tag == "br") {
                visit(Styled('\n'), "\n");
            } else if (!ApplyStyle(tag)) {
                const std::string_view before = text;
                if (const char32_t code = TakeCodePoint(text); !IsInvisible(code))
                    visit(Styled(code), before.substr(0, before.size() - text.size()));
                // TakeCodePoint has already moved the text on, and `end` may be npos here. Of an
                // unknown tag only the '<' is taken, so in "<3 <b>" the bold tag is still found.
                continue;
            }
            text.remove_prefix(end + 1);
        }
    }

private:
    StyledChar Styled(char32_t code, int sprite = -1) {
        const float scale = m_scales.empty() ? 1 : m_scales.back();
        const auto color = m_colors.empty() ? std::nullopt : std::optional(m_colors.back());
        // A wait marks just the next character handed out; invisible ones never get here and so
        // cannot use it up. Nested sizes do not multiply: the innermost counts.
        return {code, sprite, scale, m_bold, m_struck, std::exchange(m_waits, false), color};
    }

    static std::optional<std::string_view> ValueOf(std::string_view tag, std::string_view prefix) {
        if (!tag.starts_with(prefix))
            return {};
        tag.remove_prefix(prefix.size());
        // Quotes are optional, so "gold" in quotes and bare gold read alike.
        return tag.size() >= 2 && tag.front() == '"' && tag.back() == '"' ? tag.substr(1, tag.size() - 2) : tag;
    }

    static std::optional<int> SpriteIndex(std::string_view tag) {
        const auto value = ValueOf(tag, "sprite=");
        int index = -1;
        if (value)
            std::from_chars(value->data(), value->data() + value->size(), index);
        return index >= 0 ? std::optional(index) : std::nullopt;
    }

    // Returns false for a tag that is to appear as text. Bold and struck are flags, so one closing
    // tag ends them however often they were opened, while colours and sizes nest. A closing tag
    // with nothing open is swallowed.
    bool ApplyStyle(std::string_view tag) {
        if (tag == "b" || tag == "/b") {
            m_bold = tag == "b";
        } else if (tag == "s" || tag == "/s") {
            m_struck = tag == "s";
        } else if (tag == "wait") {
            m_waits = true;
        } else if (tag == "/color") {
            if (!m_colors.empty())
                m_colors.pop_back();
        } else if (tag == "/size") {
            if (!m_scales.empty())
                m_scales.pop_back();
        } else if (const auto name = ValueOf(tag, "color=")) {
            const std::optional<Color> color = Color::Parse(*name);
            if (color)
                m_colors.push_back(*color);
            return color.has_value();
        } else if (const auto value = ValueOf(tag, "size=")) {
            float size = 0;
            std::from_chars(value->data(), value->data() + value->size(), size);
            // With a font size of 48, "60" gives a scale of 1.25, and "70%" gives 0.7 whatever the
            // font size. Text that is no number leaves the size 0 and is refused.
            if (size > 0)
                m_scales.push_back(std::min(size / (value->ends_with('%') ? 100 : m_fontSize), kLargestScale));
            return size > 0;
        } else {
            return false;
        }
        return true;
    }

    float m_fontSize;
    bool m_bold = false, m_struck = false, m_waits = false;
    std::vector<float> m_scales;
    std::vector<Color> m_colors;
};

} // namespace

std::vector<StyledChar> ParseRichText(std::string_view text, float fontSize) {
    std::vector<StyledChar> characters;
    // Each character takes at least one byte of the text, so the vector never has to grow.
    characters.reserve(text.size());
    MarkupReader(fontSize).Read(text,
                                [&](const StyledChar& styled, std::string_view) { characters.push_back(styled); });
    return characters;
}

std::string StripRichText(std::string_view text) {
    std::string plain;
    MarkupReader(1).Read(text, [&](const StyledChar&, std::string_view bytes) { plain += bytes; });
    return plain;
}

char32_t TakeCodePoint(std::string_view& text) {
    const auto lead = uint8_t(text.front());
    text.remove_prefix(1);
    // The leading ones of the first byte give the length of the sequence. For C3 A9 that is 2: the
    // lead keeps 3, and 3 << 6 | 0x29 makes U+00E9.
    const int length = std::countl_one(lead);
    if (length == 0)
        return lead;
    if (length == 1 || length > 4)
        return kReplacement;
    char32_t code = lead & (0x7f >> length);
    for (int i = 1; i < length; ++i) {
        // The byte that breaks the sequence is left in the text, so a character that starts there
        // is not lost.
        if (text.empty() || (uint8_t(text.front()) & 0xc0) != 0x80)
            return kReplacement;
        code = code << 6 | (uint8_t(text.front()) & 0x3f);
        text.remove_prefix(1);
    }
    return code;
}
