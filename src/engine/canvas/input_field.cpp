/*
 * Lets the user retype a text at its end. At most one field has the keyboard, the one in the
 * shared `s_focused`. `SetFocused` hands it over and updates the carets, and `OnUpdate` either
 * gives it up or lets `TakeKeys` edit the value, which is kept in the text component.
 */
#include "engine/canvas/input_field.h"

#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "engine/platform/input.h"

REGISTER_COMPONENT(InputField, -20000);

namespace {

/// Takes the first letter off UTF-8 text, and returns its bytes and its code.
std::pair<std::string_view, char32_t> TakeLetter(std::string_view& text) {
    const std::string_view whole = text;
    const char32_t code = TakeCodePoint(text);
    return {whole.substr(0, whole.size() - text.size()), code};
}

// The letters are views into `text`, so they hold only as long as its bytes do.
std::vector<std::string_view> LettersOf(std::string_view text) {
    std::vector<std::string_view> letters;
    while (!text.empty())
        letters.push_back(TakeLetter(text).first);
    return letters;
}

} // namespace

void InputField::Describe(Fields& fields) {
    Control::Describe(fields);
    fields.Required("text", m_text);
    fields.Optional("caret", m_caret);
    fields.Optional("maxLength", m_maxLength);
    fields.Optional("digitsOnly", m_digitsOnly);
}

const std::string& InputField::Value() const {
    return m_text->GetText();
}

void InputField::OnPointerClick(const PointerEvent&) {
    SetFocused(CanInteract());
}

void InputField::OnDisable() {
    Control::OnDisable();
    // The caret is put right when the field comes back.
    if (IsFocused())
        s_focused = nullptr;
}

void InputField::SetFocused(bool focused) {
    if (focused == IsFocused())
        return;
    // The focus changes before the carets are updated, because `ShowCaret` asks `IsFocused`. The
    // previous field then hides its own.
    if (const Ref<InputField> previous = std::exchange(s_focused, focused ? Ref(this) : nullptr))
        previous->ShowCaret();
    ShowCaret();
}

void InputField::ShowCaret() const {
    if (m_caret)
        m_caret->SetActive(IsFocused());
}

void InputField::OnUpdate() {
    if (!IsFocused())
        return;
    // A press on the field itself lets go too; the click on it takes the keyboard back.
    if (!CanInteract() || Input::PointerPressed() || Input::KeyPressed(Key::Enter) || Input::KeyPressed(Key::Escape))
        SetFocused(false);
    else
        TakeKeys();
}

void InputField::TakeKeys() {
    std::vector<std::string_view> letters = LettersOf(Value());
    // Backspace comes before the typed letters, so it makes room for one even in a full field.
    if (Input::KeyPressed(Key::Backspace) && !letters.empty())
        letters.pop_back();
    for (std::string_view typed = Input::Text(); !typed.empty();) {
        // The limit counts code points, not bytes. Letters that are refused are dropped, and the
        // rest are still tried.
        if (const auto [letter, code] = TakeLetter(typed); Accepts(code) && std::ssize(letters) < m_maxLength)
            letters.push_back(letter);
    }
    // The old letters still point into the text's own string, so the new value is put together
    // apart from it.
    std::string value;
    for (const std::string_view letter : letters)
        value += letter;
    m_text->SetText(std::move(value));
}

bool InputField::Accepts(char32_t letter) const {
    return m_digitsOnly ? letter >= '0' && letter <= '9' : letter >= ' ';
}
