/*
 * Shows a translated text and keeps it right when the language changes. The component holds either
 * a bare key or a text with elements in it, m_isComplexText tells which, and Refresh rebuilds the
 * display from that stored source. While enabled it refreshes as soon as the language changes;
 * while disabled it only marks itself dirty. ReplaceElements walks over the elements both for the
 * display and for the check of keys at load.
 */
#include "ui_framework/localisation/translate_tmp.h"

#include "engine/assets/csv.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/canvas/text.h"

REGISTER_COMPONENT(TranslateTMP, -4000);
REGISTER_SHORTHAND("i18n", TranslateTMP, "m_text");

namespace {

constexpr std::string_view kOpening = "<i18n=\"";
constexpr std::string_view kArguments = "args=\"";
constexpr std::string_view kClosing = "\">";

struct Element {
    std::string_view key;
    std::optional<std::string_view> arguments;
    std::size_t length = 0;
};

/// `text` starts with an element's opening.
std::optional<Element> MatchElement(std::string_view text) {
    const auto keyEnd = text.find('"', kOpening.size());
    if (keyEnd == text.npos || keyEnd == kOpening.size())
        return std::nullopt;
    const std::string_view key = text.substr(kOpening.size(), keyEnd - kOpening.size());
    const auto next = std::min(text.find_first_not_of(" \t\r\n", keyEnd + 1), text.size());
    if (text.substr(next).starts_with('>'))
        return Element{key, std::nullopt, next + 1};
    const auto start = next + kArguments.size();
    // The arguments end at a quote followed by the closing bracket, not at the first quote, so a
    // quoted cell such as "4,520" stays whole.
    const auto end = text.find(kClosing, start);
    if (!text.substr(next).starts_with(kArguments) || end == text.npos)
        return std::nullopt;
    return Element{key, text.substr(start, end - start), end + kClosing.size()};
}

template <class Replace>
std::string ReplaceElements(std::string_view text, Replace replace) {
    std::string result;
    for (auto at = text.find(kOpening); at != text.npos; at = text.find(kOpening)) {
        result.append(text.substr(0, at));
        const std::optional<Element> element = MatchElement(text.substr(at));
        // A malformed element stays visible: only its opening is copied and skipped, so the search
        // moves on and can still find an element after it.
        result.append(element ? replace(*element) : std::string(kOpening));
        text.remove_prefix(at + (element ? element->length : kOpening.size()));
    }
    return result.append(text);
}

// The strings become TextArguments without a number, and for those FormatText ignores a number
// format.
std::string Translate(std::string_view key, const std::vector<std::string>& arguments) {
    return I18n::Translate(key, std::vector<TextArgument>(arguments.begin(), arguments.end()));
}

std::string TranslateElement(const Element& element) {
    if (element.arguments) {
        try {
            const std::vector<CsvRow> rows = ParseCsv(*element.arguments);
            // An empty list that gives no row still counts as one empty argument, which is how
            // SetTextWith writes a single empty string.
            return Translate(element.key, rows.empty() ? CsvRow{""} : rows.front());
        } catch (const CsvError&) {
            // Bad arguments do not stop the display: the key is then looked up without them.
            Log::Warning("Parameter count is invalid!");
        }
    }
    return I18n::GetString(element.key);
}

/// So that "4,520" is still one argument when the language changes.
std::string AsCell(const std::string& argument) {
    // Outer spaces call for quotes too. An inner quote is doubled, so a"b is stored as "a""b".
    const bool isPlain = argument.find_first_of(",\"\n") == argument.npos && Strings::Trim(argument) == argument;
    return isPlain ? argument : '"' + Strings::Replace(argument, "\"", "\"\"") + '"';
}

// Returns an empty string only so that it can serve as the replacement in ReplaceElements.
std::string RequireKey(std::string_view key) {
    if (!I18n::HasKey(key))
        throw AssetError(fmt::format("there is no translation key \"{}\"", key));
    return {};
}

} // namespace

void TranslateTMP::Describe(Fields& fields) {
    fields.Optional("m_text", m_text);
    fields.Optional("m_isComplexText", m_isComplexText);
    fields.Operation("SetKey", this, &TranslateTMP::SetKey);
}

void TranslateTMP::OnLoaded() {
    if (!TextComponent())
        throw AssetError("a TranslateTMP needs a Text");
    if (m_isComplexText)
        ReplaceElements(m_text, [](const Element& element) { return RequireKey(element.key); });
    else if (!m_text.empty())
        RequireKey(m_text);
}

void TranslateTMP::OnEnable() {
    // Takes away the handler that OnDisable left, which would otherwise run beside Refresh.
    I18n::OnLanguageChanged.RemoveAll(this);
    I18n::OnLanguageChanged.Add(this, &TranslateTMP::Refresh);
    if (m_isDirty)
        Refresh();
}

void TranslateTMP::OnDisable() {
    I18n::OnLanguageChanged.RemoveAll(this);
    // A closed screen catches up with the language when it opens again.
    I18n::OnLanguageChanged.Add(this, [this] { m_isDirty = true; });
}

Ref<Text> TranslateTMP::TextComponent() const {
    return GetComponent<Text>();
}

void TranslateTMP::SetKey(const std::string& key) {
    m_text = key;
    m_isComplexText = false;
    // An empty key clears the text here, whereas Refresh leaves it alone.
    Display(key.empty() ? "" : I18n::GetString(key));
}

void TranslateTMP::SetTextWith(std::string_view key, const std::vector<std::string>& arguments) {
    std::vector<std::string> cells(arguments.size());
    std::ranges::transform(arguments, cells.begin(), AsCell);
    // The tail begins with the quote that ends the key, and kClosing then ends the arguments.
    // Without arguments kClosing ends the key itself.
    const std::string tail = cells.empty() ? "" : fmt::format("\" {}{}", kArguments, Strings::Join(cells, ","));
    m_text = fmt::format("{}{}{}{}", kOpening, key, tail, kClosing);
    m_isComplexText = true;
    Display(Translate(key, arguments));
}

void TranslateTMP::SetTextComplex(const std::string& text) {
    m_text = text;
    m_isComplexText = true;
    Refresh();
}

void TranslateTMP::Refresh() {
    if (m_isComplexText)
        Display(ReplaceElements(m_text, TranslateElement));
    else if (!m_text.empty())
        Display(I18n::GetString(m_text));
}

void TranslateTMP::Display(std::string text) {
    TextComponent()->SetText(std::move(text));
    m_isDirty = false;
}
